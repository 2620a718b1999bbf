/*
 * Fills a row of the race's list from one player's entry. UpdateData is the way in and passes the
 * rank on to the methods for the medal, the prize and the background, which look it up in the
 * row's lists through EntryOfRank. Rows are reused for other players, so each method also resets
 * what an earlier entry may have left behind.
 */
#include "lobby/race/slot_view_item.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "race/leader_board_manager.h"
#include "race/race_theme.h"
#include "services/util/util.h"

namespace ludo {

namespace {

// Ranks count from 1: rank 1 gives the first entry, while rank 0 or one past the end gives null.
// The pointer leads into the list itself and is valid until the list changes.
template <class T>
const T* EntryOfRank(const std::vector<T>& byRank, int rank) {
  return rank >= 1 && rank <= std::ssize(byRank) ? &byRank[static_cast<size_t>(rank) - 1] : nullptr;
}

}  // namespace

void SlotViewItem::UpdateData(const SlotViewData& data) {
  const LeaderBoardPlayerData& entry = *data.LeaderBoardPlayerData;
  if (!isMovingSlot) Object().SetActive(data.IsShowSlotView);
  // A reused row may still have the effect on from its last entry.
  rankUpEffect->SetActive(false);
  SetRank(entry.Rank);
  SetReward(entry.Rank);
  SetBgView(entry);
  playerName->SetText(entry.IsUser ? LocalizationService::You : Util::ShownName(entry.PlayerName));
  score->SetText(std::to_string(entry.Point));
  SetImage(entry.IsUser ? DataManager::Instance()->Profile().userAvatarUrl : entry.AvatarUrl, *avatarImg);
}

void SlotViewItem::SetRank(int rank) {
  rankDefaultObject->SetActive(rank > std::ssize(ranksObjects));
  rankText->SetText(std::to_string(rank));
  // Compares addresses, so `medal` has to stay a reference; a copy would never match. With three
  // medals, rank 4 matches none and gets the plain disc instead.
  for (const auto& medal : ranksObjects) medal->SetActive(&medal == EntryOfRank(ranksObjects, rank));
}

void SlotViewItem::SetReward(int rank) {
  // Both chests go off first, so that the early returns below leave a row without a prize empty.
  chestSkeletonGraphic->Object().SetActive(false);
  chestImage->Object().SetActive(false);
  SetItemImage(LeaderBoardData::GetELeaderBoardType());
  const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  if (!race) return;
  const DataList<RewardData> prize = race->LeaderBoardConfig->GetRewardUserByRank(rank);
  if (prize.empty()) return;
  // The tier is found by its rewards, because its `Rank` may be a percentage.
  const auto& tiers = race->LeaderBoardConfig->GetChestRewardList(race->objectiveType);
  const auto tier = std::ranges::find(tiers, prize, &ChestRewardByRankData::Rewards);
  if (tier != tiers.end() && !tier->ImageChest.empty()) {
    chestImage->Object().SetActive(true);
    // Clears the chest of the row's previous entry, which would otherwise stay in view while the
    // new picture loads.
    chestImage->SetSprite(nullptr);
    Util::ShowPicture(*chestImage, tier->ImageChest, false);
  } else {
    const std::string* skin = EntryOfRank(rankedChestSkinNames, rank);
    chestSkeletonGraphic->Object().SetActive(true);
    // With four names, rank 6 has no entry and takes the fourth. The list must not be empty here.
    SetSkeletonSkin(skin ? *skin : rankedChestSkinNames.back());
  }
}

void SlotViewItem::SetBgView(const LeaderBoardPlayerData& entry) {
  const Background* background = EntryOfRank(bgViews, entry.Rank);
  // A top rank's background wins over the player's own, so a player on rank 2 is told apart by
  // `userMark` alone.
  if (!background) background = entry.IsUser ? &bgUserView : &bgDefaultView;
  bgView->SetSprite(background->sprite);
  bgView->color = background->tint;
  userMark->SetActive(entry.IsUser);
}

void SlotViewItem::SetImage(const std::string& url, Image& image) {
  image.SetSprite(DataManager::Instance()->configData->defaultAvatarForBot);
  Util::ShowPicture(image, url, false);
}

void SlotViewItem::SetItemImage(ELeaderBoardType type) { itemImage->SetSprite(RaceTheme::Of(type).Item()); }

void SlotViewItem::SetSkeletonSkin(const std::string& skin) {
  // The skin and animation are starting values, so they have to be set before Initialize.
  chestSkeletonGraphic->initialSkin = skin;
  chestSkeletonGraphic->startingAnimation = idleAnimatorParameter;
  chestSkeletonGraphic->Initialize();
}

}  // namespace ludo
