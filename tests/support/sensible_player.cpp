#include "support/sensible_player.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// How many entry fees they want to own before they play in a city, and before they raise the stake.
constexpr int FeesForACity = 3, FeesForAStake = 6;
constexpr int DaysOfPatience = 7;

int NumberOf(const std::shared_ptr<RoomData>& city) {
  const DataList<RoomData>& cities = GameStage::Config().roomsData;
  return static_cast<int>(std::ranges::find(cities, city) - cities.begin());
}

int FeeOf(int city) { return GameStage::Config().roomsData[static_cast<size_t>(city)]->minEntryFee; }

int AffordableCity() {
  int city = SensiblePlayer::Cities() - 1;
  while (city > 0 && GameStage::User().coins < FeesForACity * FeeOf(city)) city--;
  return city;
}

bool IsGiftDue() {
  return DataManager::Instance()->userData->DailyGiftRemainingTime() <= 0 &&
         DataManager::Instance()->IsFeatureUnlocked(*GameStage::Config().shopFeatureData);
}

}  // namespace

int SensiblePlayer::Cities() { return NumberOf(GameStage::User().lastUnlockedRoom) + 1; }

bool SensiblePlayer::PlayToResult() {
  const auto isOver = [this] { return game.IsShown("GameFinishDialog/Container"); };
  const auto isOnTheirOwn = [] { return !GameStage::IsInLobby() && !TutorialManager::Instance()->IsTutorialActive(); };
  matches++;
  return onScreens.PlayUntil([&] { return isOnTheirOwn() || isOver(); }) && (isOver() || inMatches.PlayUntil(isOver));
}

bool SensiblePlayer::GoToSetUp() {
  return onScreens.PlayUntil([this] { return GameStage::IsInLobby() && game.IsShown("SelectModeView/Start"); });
}

bool SensiblePlayer::ChooseMatch() {
  if (TutorialManager::Instance()->IsTutorialActive()) return true;  // it leaves no choice
  if (IsGiftDue() && !TakeGift()) return false;
  if (!WaitForCoins() || !TravelTo(AffordableCity())) return false;
  ChooseStake();
  return true;
}

bool SensiblePlayer::GoToLobby() {
  game.Wait(1);
  game.Tap("SelectModeView/Close");
  game.Wait(1);
  return game.WaitFor("LobbyMainView/Play");
}

bool SensiblePlayer::TakeGift() {
  if (!GoToLobby()) return false;
  for (const char* widget : {"ShopTab", "TakeGift", "ClaimGift", "HomeTab"}) {
    game.Tap(widget);
    game.Wait(5);
  }
  return GoToSetUp();
}

bool SensiblePlayer::WaitForCoins() {
  for (int days = 0; GameStage::User().coins < FeeOf(0); days++) {
    if (days == DaysOfPatience) {
      ADD_FAILURE() << "there is no way to play on at level " << GameStage::User().level;
      return false;
    }
    daysWithoutCoins++;
    game.Restart(24 * 3600);
    if (!GoToSetUp() || !TakeGift()) return false;
  }
  return true;
}

bool SensiblePlayer::TravelTo(int city) {
  const auto way = [city] { return city - NumberOf(GameData::CurrentRoom()); };
  if (way() == 0) return true;
  if (!GoToLobby()) return false;
  for (int pulls = std::abs(way()); pulls > 0; pulls--) {
    game.Drag("RoomSelection/Scroll", {0, way() > 0 ? -420.0F : 420.0F}, 1);
    game.Wait(1);
  }
  EXPECT_EQ(way(), 0) << "the carousel doesn't follow the finger";
  return GoToSetUp();
}

void SensiblePlayer::ChooseStake() {
  const DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  const auto stakes = data.GetFeeMultiplierData(user.playerMode, user.gameModeId);
  const int64_t fee = GameData::CurrentRoom()->minEntryFee;
  size_t wanted = 0;
  for (size_t i = 1; i < stakes.size(); i++)
    if (data.IsFeatureUnlocked(*stakes[i]) && user.coins >= FeesForAStake * fee * stakes[i]->multiplierCoef) wanted = i;

  game.Wait(1);
  for (size_t taps = 0; taps < stakes.size() && user.feeMultiplierId != stakes[wanted]->id; taps++) {
    const auto shown = std::ranges::find_if(stakes, [&](const auto& stake) { return stake->id == user.feeMultiplierId; });
    game.Tap(static_cast<size_t>(shown - stakes.begin()) < wanted ? "Stakes/Plus" : "Stakes/Minus");
    game.Wait(0.5);
  }
  EXPECT_TRUE(user.feeMultiplierId == stakes[wanted]->id) << "the stake can't be chosen";
}

}  // namespace ludo
