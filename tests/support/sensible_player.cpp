#include "support/sensible_player.h"

#include <algorithm>

#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "match_ui/wait/room_code_dialog.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// How many entry fees the player wants to own before playing in a city, and before raising the stake.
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

// How many stakes the player wants to go up from the chosen one; below 0: down.
int StepsToStake() {
  const DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  const auto stakes = data.GetFeeMultiplierData(user.playerMode, user.gameModeId);
  const int64_t fee = GameData::CurrentRoom()->minEntryFee;
  int wanted = 0, chosen = -1;
  for (int i = 0; i < std::ssize(stakes); i++) {
    const FeeMultiplierData& stake = *stakes[static_cast<size_t>(i)];
    if (stake.id == user.feeMultiplierId) chosen = i;
    if (data.IsFeatureUnlocked(stake) && user.coins >= FeesForAStake * fee * stake.multiplierCoef) wanted = i;
  }
  return wanted - chosen;
}

// Without the backend there is no gift.
bool IsGiftDue() {
  return !GameData::IsOffline() && DataManager::Instance()->userData->DailyGiftRemainingTime() <= 0 &&
         DataManager::Instance()->IsFeatureUnlocked(*GameStage::Config().shopFeatureData);
}

}  // namespace

int SensiblePlayer::Cities() { return NumberOf(GameStage::User().lastUnlockedRoom) + 1; }

bool SensiblePlayer::PlayToResult() {
  const auto isOver = [this] { return game.IsShown("GameFinishDialog/Container"); };
  const auto isOnTheirOwn = [] { return Scenes::ActiveName() == "Ludo" && !TutorialManager::Instance()->IsTutorialActive(); };
  matches++;
  return onScreens.PlayUntil([&] { return !ReadProblem() && (isOnTheirOwn() || isOver()); }) && (isOver() || PlayUntil(isOver));
}

bool SensiblePlayer::PlayUntil(const std::function<bool()>& condition) {
  const auto isDone = [&] { return !ReadProblem() && condition(); };
  const auto isTaught = [] { return TutorialManager::InstanceIfAny() && TutorialManager::Instance()->IsTutorialActive(); };
  if (!inMatches.PlayUntil([&] { return isTaught() || isDone(); })) return false;
  // A device that was logged out goes on with a new guest, who is taught the game first.
  return !isTaught() || onScreens.PlayUntil(isDone);
}

bool SensiblePlayer::GoToSetUp() {
  return onScreens.PlayUntil([this] { return !ReadProblem() && GameStage::IsInLobby() && game.IsShown("SelectModeView/Start"); });
}

bool SensiblePlayer::ChooseMatch() {
  if (TutorialManager::Instance()->IsTutorialActive()) return true;  // the tutorial chooses the match
  if (!TakeGift() || !WaitForCoins() || !TravelTo(AffordableCity())) return false;
  ChooseStake();
  return true;
}

bool SensiblePlayer::GoToLobby() {
  // During the tutorial, the way to the lobby is a different one.
  if (TutorialManager::Instance()->IsTutorialActive() ? !GoToSetUp() : !PlayUntil(GameStage::IsInLobby)) return false;
  constexpr double rest = 3;
  bool tapsBeside = true;
  const double begin = Time::UnscaledNow();
  for (double movedAt = begin;; game.Wait(0.5)) {
    if (game.IsShown("LobbyMainView/Play") && GameStage::IsIdle()) {
      if (Time::UnscaledNow() >= movedAt + rest) return true;
      continue;
    }
    if (!GameStage::IsInLobby()) return GoToLobby();  // the game has started anew, perhaps into a match that is still going on
    movedAt = Time::UnscaledNow();
    if (movedAt > begin + 120) {
      ADD_FAILURE() << "the lobby never comes to rest";
      return false;
    }
    if (ReadProblem() || ReadNews() || onScreens.TapIfOffered("SelectModeView/Close")) continue;
    // Some dialogs close by a tap beside them, others by the Back key.
    const bool isBeside = std::exchange(tapsBeside, !tapsBeside) && DialogManager::Instance()->IsAnyDialogOpen();
    if (isBeside)
      game.TapAt({12, 900});
    else if (DialogManager::Instance()->IsAnyDialogOpen() || !game.IsShown("LobbyMainView/Play"))
      game.Press(Key::Escape);
  }
}

bool SensiblePlayer::ReadProblem() {
  const DialogManager& dialogs = *DialogManager::Instance();
  const auto* problem = dialogs.Get<ProblemExplanationDialog>();
  const auto* message = dialogs.Get<InfoDialog>();
  // When the app ended while the player was waiting for friends, its next start leads back to their room. Nobody comes there any more.
  if (!problem && dialogs.Get<RoomCodeDialog>()) return onScreens.TapIfOffered(message ? "InfoDialog/Buttons/Cancel" : "Bar/Exit");
  if (!problem && !message) return false;
  const std::string text = (problem ? problem->description : message->description)->Text();
  // Without a network, trying again can't help, so the player taps "Later".
  const bool isLater = Device::Network() == Reachability::NotReachable && onScreens.TapIfOffered("ProblemExplanationDialog/AlterOk");
  if (!isLater && !onScreens.TapIfOffered(problem ? "ProblemExplanationDialog/Ok" : "InfoDialog/Buttons/Ok")) return false;
  problems[text]++;
  return true;
}

bool SensiblePlayer::ReadNews() {
  // The button that claims a race's prize is tapped here, too.
  constexpr const char* news[] = {"ChestRewardOpenDialog/ContinueCTA", "RacePlay", "JoinRace"};
  return std::ranges::any_of(news, [this](const char* button) { return onScreens.TapIfOffered(button); });
}

bool SensiblePlayer::Touch(const std::string& widget) {
  for (const double end = Time::UnscaledNow() + 10; Time::UnscaledNow() < end; game.Wait(0.5)) {
    if (onScreens.TapIfOffered(widget)) return true;
    if (!ReadProblem()) ReadNews();
  }
  return false;
}

bool SensiblePlayer::GoBy(const std::vector<std::string>& way, const std::function<bool()>& isWanted) {
  for (const double end = Time::UnscaledNow() + 300; isWanted();) {
    if (!GoToLobby()) return false;
    if (!game.IsShown(way.front())) return false;
    const auto touch = [this](const std::string& widget) {
      const bool isTouched = Touch(widget);
      game.Wait(0.7);
      return isTouched;
    };
    if (std::ranges::all_of(way, touch)) return true;
    if (Time::UnscaledNow() < end) continue;
    ADD_FAILURE() << "there is no way to \"" << way.back() << "\"";
    return false;
  }
  return true;
}

bool SensiblePlayer::TakeGift() {
  if (!IsGiftDue()) return true;
  if (!GoBy({"ShopTab", "TakeGift", "ClaimGift"}, IsGiftDue)) return false;
  game.Wait(5);
  return GoToLobby() && GoToSetUp();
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
  // A message that comes up can spoil a pull.
  for (int pulls = 2 * std::abs(way()); pulls > 0 && way() != 0; pulls--) {
    if (!GoToLobby()) return false;
    game.Drag("RoomSelection/Scroll", {0, way() > 0 ? -420.0F : 420.0F}, 1);
    game.Wait(1);
  }
  EXPECT_EQ(way(), 0) << "the carousel doesn't follow the finger";
  return GoToSetUp();
}

void SensiblePlayer::ChooseStake() {
  game.Wait(1);
  // A message that comes up can lead away from the set-up, and change how many coins the player has.
  for (int taps = 10; taps > 0 && StepsToStake() != 0 && GoToSetUp(); taps--) {
    Touch(StepsToStake() > 0 ? "Stakes/Plus" : "Stakes/Minus");
    game.Wait(0.5);
  }
  EXPECT_EQ(StepsToStake(), 0) << "the stake can't be chosen";
}

}  // namespace ludo
