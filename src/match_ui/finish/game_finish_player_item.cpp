/*
 * Fills one seat's item and switches on the parts that suit its place. OnCreate hides everything
 * that depends on the place, and Init then only switches parts on, so an item is meant for a
 * single Init. Init also stores place, owner and prize, because the effects start later, when the
 * seat may have changed.
 */
#include "match_ui/finish/game_finish_player_item.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "services/util/util.h"

namespace ludo {
namespace {

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool on) {
  for (const Ref<SceneObject>& one : objects) one->SetActive(on);
}

}  // namespace

void GameFinishPlayerItem::OnCreate() {
  for (const auto* effects : {&burstEffects, &idleEffects})
    for (const GameFinishEffect& one : *effects) one.effect->SetActive(false);
  SetAllActive(placeContainers, false);
  SetAllActive(placeIndicators, false);
  defaultContainer->SetActive(false);
  defaultPlaceIndicator->SetActive(false);
}

void GameFinishPlayerItem::Init(IPlayerInfoProvider& player, IGameInfoProvider& gameInfo, bool isTutorialItem) {
  place = player.GetPlace();
  isOwner = player.GetIsOwner();
  playerName->SetText(Util::ShownName(player.GetPlayerName()));
  if (!isTutorialItem) InitPictures(player);

  const auto& rewards = gameInfo.GetPrizedPlaceRewards();
  hasRewardedPlace = place > 0 && rewards.Get(place) != nullptr && place - 1 < static_cast<int>(rewards.size());
  placeIndicatorsContainer->SetActive(place > 0);
  crownContainer->SetActive(hasRewardedPlace);

  auto choose = [&](const auto& ofPlaces, const auto& otherwise) {
    // Place 0 wraps around to a huge index, but hasRewardedPlace is false then, so the default is
    // taken. A prize for place 4 with only three looks also gets the default.
    const auto index = static_cast<size_t>(place - 1);
    return hasRewardedPlace && index < ofPlaces.size() ? ofPlaces[index] : otherwise;
  };
  choose(placeContainers, defaultContainer)->SetActive(true);
  choose(placeIndicators, defaultPlaceIndicator)->SetActive(true);
  choose(placeTexts, defaultPlaceText)->SetText(std::to_string(place));
}

void GameFinishPlayerItem::InitPictures(IPlayerInfoProvider& player) {
  // Set first, so that the avatar isn't empty before the player's own picture is there.
  avatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  avatarFrame->SetSprite(player.GetColoredAvatarFrame());
  Util::ShowPicture(*avatar, player.GetAvatarUrl(), player.GetIsAvatarEmbedded());
}

void GameFinishPlayerItem::ShowEffects(const std::vector<GameFinishEffect>& effects) const {
  // Place 0 means no prize here, unlike in the dialog's own effects: a user who is third without a
  // prize gets the effects for 0.
  const int wanted = hasRewardedPlace ? place : 0;
  for (const GameFinishEffect& one : effects) one.effect->SetActive(isOwner && one.place == wanted);
}

}  // namespace ludo
