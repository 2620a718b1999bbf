/*
 * Presents what has changed since the lobby was last seen, step by step: rewards fly in, the key
 * bar fills, a city may open, new levels are celebrated and the race is offered. Control passes
 * through completion callbacks, so a step that returns without calling its callback ends that run.
 * The steps share the pending rewards in `UserData` and flags such as `isUnlockingRoom` and
 * `levelupFlowCompleted`. Claiming a level's rewards leads back to the key bar. Changes from
 * elsewhere wait in `hasNewsToPresent` until `OnUpdate` finds the view idle.
 */
#include <algorithm>
#include <cmath>

#include "core/localisation/format_text.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_unlock_tool_tip.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/navigation/navigation_bar.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

// The steps in this file form a chain, which runs each time the view is shown, mostly with nothing to present. Several of its steps show
// the view again or restart the chain. So each step first checks whether another step is being presented. If so, it returns, and the other
// step continues the chain.

namespace ludo {

// Passes false to `onComplete` at once if nothing has to fly in, and true after the dialog has
// finished. If the dialog is already open, the earlier call's callback will continue the chain.
void LobbyMainView::ShowRewardDistributeDialog(Callback<void(bool)> onComplete) {
  DialogManager& dialogs = *DialogManager::Instance();
  if (dialogs.Get<RewardDistributeDialog>()) return;
  UserData& user = *DataManager::Instance()->userData;
  DataList<RewardData> rewards = user.GetUserRewardsFromLastGame();
  if (rewards.empty()) {
    user.ClearLastRoomRewards();  // only items of a race that the player hasn't joined are left
    return onComplete(false);
  }
  const auto distributed = [this, onComplete] {
    // Clears the pending rewards before `onComplete` runs. Otherwise the key bar would still
    // subtract the new keys, and `MayUnlockRoom` would refuse to open a city.
    HideRewardDistributeDialog();
    onComplete(true);
  };
  dialogs.Show<RewardDistributeDialog>(RewardDistributeDialog::ConstructParameters(
      std::move(rewards), {this, &LobbyMainView::OpenCityUnlockKeyPopupFromRewardDistributeDialog}, {this, distributed}, *this));
}

// With the key popup open, keys fly to its cells instead of the navigation bar. The key bar is
// hidden when no city is locked, and then no popup is needed.
void LobbyMainView::OpenCityUnlockKeyPopupFromRewardDistributeDialog() {
  if (nextRoomUnlockContainer->IsActive()) OpenCityUnlockKeyPopup(false);
}

void LobbyMainView::HideRewardDistributeDialog() {
  DataManager::Instance()->userData->ClearLastRoomRewards();
  // Runs after `rewardKeysPopupHideDelay`. The chain doesn't wait for it, so the key bar can start
  // to fill while the popup is still open.
  const auto settle = [this] {
    HideCityUnlockKeyPopup();
    UpdateBalances();  // the balance may have changed since the rewards landed
  };
  StartRoutine(WaitForSeconds(rewardKeysPopupHideDelay, {this, settle}));
  DialogManager::Instance()->Hide<RewardDistributeDialog>();
}

void LobbyMainView::HideCityUnlockKeyPopup() {
  if (auto* popup = PopupManager::Instance()->Get<CityUnlockKeyPopup>(0); popup->IsOpen()) popup->Hide();
}

void LobbyMainView::InitNextRoomContainer(bool withAnimation) {
  if (keyBarFill.IsRunning()) return;
  const auto next = Controller().GetNextLockedRoom();
  nextRoomUnlockContainer->SetActive(next != nullptr);
  if (!next) {
    nextRoomClaimable = false;
    return NextRoomProgressComplete(false);
  }
  Util::ShowPicture(*nextRoomIcon, next->iconSmallUrl, next->isImageEmbedded);
  if (!next->unlockKeys.empty()) {
    const CollectionItemData& key = *next->unlockKeys.begin()->first;
    Util::ShowPicture(*nextRoomKeyIcon, key.ImageUrl, key.IsEmbedded);
  }
  SetNextRoomProgress(*next, withAnimation);
}

// Keys from the last match count only after they have flown in. Of each key, no more are counted than the city costs.
void LobbyMainView::SetNextRoomProgress(const RoomData& nextRoomData, bool withAnimation) {
  const UserData& user = *DataManager::Instance()->userData;
  int userKeysCount = 0, countToUnlock = 0;
  // If a city costs 3 of one key and 5 of another, a player with 7 of the first, 2 of them new,
  // and 4 of the second has 3 + 4 = 7 of 8. Spare keys of one kind don't replace another.
  for (const auto& [key, needed] : nextRoomData.unlockKeys) {
    countToUnlock += needed;
    userKeysCount +=
        std::clamp(user.GetUserCollectionKeyItemsCount(*key) - user.GetUserKeysCountFromLastGame(*key), 0, std::max(needed, 0));
  }
  keyBarFill = SceneCoroutineRunner::Instance()->StartRoutine(AnimateNextRoomProgress(userKeysCount, countToUnlock, withAnimation));
}

// Shows the count as a share and as a rounded number: 2.4 of 8 keys fill 0.3 of the bar and read
// "2/8". A city without a cost gets a full bar, not a division by zero.
void LobbyMainView::ShowKeyCount(float keys, int countToUnlock) {
  roomUnlockProgressBar->SetValue(countToUnlock > 0 ? keys / static_cast<float>(countToUnlock) : 1);
  roomUnlockProgressBarText->Object().SetActive(true);
  roomUnlockProgressBarText->SetText(std::to_string(std::lrint(keys)) + "/" + std::to_string(countToUnlock));
}

Routine LobbyMainView::AnimateNextRoomProgress(int userKeysCount, int countToUnlock, bool withAnimation) {
  if (withAnimation && lastUserKeysCount < userKeysCount) {
    Controller().BlockUiTouches();
    SoundManager::Instance()->Play(SoundManager::CityProgressBarSoundID, false);
    const double start = Time::Now();
    // Time sets the share, not the number of frames: from 2 to 6 keys, the bar shows 4 after 0.4
    // of the 0.8 seconds. The clamp makes the last share exactly 1.
    for (float share = 0; share < 1;) {
      co_yield NextFrame();
      share = Clamp01(static_cast<float>(Time::Now() - start) / nextRoomProgressAnimationDuration);
      ShowKeyCount(Lerp(static_cast<float>(lastUserKeysCount), static_cast<float>(userKeysCount), share), countToUnlock);
    }
    nextRoomBounce->SetTrigger("Bounce1");
    Controller().AllowUiTouches();
  }
  // Cleared before the chain goes on, because later steps can lead back to
  // `InitNextRoomContainer`, which returns while this handle is running.
  keyBarFill = {};
  lastUserKeysCount = userKeysCount;
  ShowKeyCount(static_cast<float>(userKeysCount), countToUnlock);
  nextRoomNotificationIcon->SetActive(false);
  const bool unlocks = userKeysCount >= countToUnlock && MayUnlockRoom();
  roomUnlockProgressBarText->Object().SetActive(!unlocks);
  NextRoomProgressComplete(unlocks);
}

// The presentation needs the whole lobby. It has to wait while rewards have yet to fly in, another view is shown, or the tutorial has yet
// to open the first city. A later run of the chain then starts it.
bool LobbyMainView::MayUnlockRoom() const {
  return !nextRoomClaimable && IsShowing() && !DataManager::Instance()->userData->HasRewardsFromLastGame() &&
         !TutorialManager::Instance()->IsWaitingFor(ETutorialStepCondition::LobbySceneLoaded);
}

void LobbyMainView::NextRoomProgressComplete(bool shouldUnlockNextRoom) {
  if (shouldUnlockNextRoom)
    NextRoomUnlock({this, [this] { RoomUnlockComplete(true); }});
  else
    RoomUnlockComplete(false);
}

// Without an unlock, the chain stops here while rewards are pending. It resumes from the key bar
// once they have flown in.
void LobbyMainView::RoomUnlockComplete(bool unlocked) {
  if (unlocked || !DataManager::Instance()->userData->HasRewardsFromLastGame()) TryToShowLevelup(unlocked);
}

// Blocks touches and hands the stages of the presentation to `roomUnlcok` as callbacks. Until
// `finish`, `isUnlockingRoom` holds the level-up steps back. If no city is locked, `onComplete`
// isn't called.
void LobbyMainView::NextRoomUnlock(Callback<void()> onComplete) {
  const auto room = Controller().GetNextLockedRoom();
  if (!room) return;
  nextRoomClaimable = isUnlockingRoom = true;
  Controller().BlockUiTouches();
  roomUnlcok->Object().SetActive(true);
  DisableButtonEffect();
  NavigationBar::Instance()->HideFreeItem();
  const auto unlock = [this, room] {
    Controller().UnlockRoom(room);
    DataManager::Instance()->configData->UpdateChestsInShop();
    SendRoomUnlockedEvent(*room);
    unlockAnimationPlaying = true;
  };
  const auto finish = [this, room, onComplete] {
    Controller().SetNewUnlockedRoom(room);
    // Must be reset before `onComplete`, which leads to `TryToShowLevelup`. That returns while a
    // city is being unlocked, and the chain would end there.
    isUnlockingRoom = false;
    ShowAllOrIntro();  // also shows the bubble of the free gift again
    EnableButtonEffect();
    onComplete();
    roomUnlcok->Object().SetActive(false);
    Controller().AllowUiTouches();
  };
  roomUnlcok->Init(GameData::CurrentRoom(), room, {this, unlock}, {&Controller(), &GameLobbyController::AllowUiTouches}, {this, finish});
}

void LobbyMainView::SendRoomUnlockedEvent(const RoomData& room) {
  AnalyticEvents::SendEvent(AnalyticEvents::CityUnlock);
  const auto& milestones = DataManager::Instance()->configData->MMPEventsData;
  if (milestones && std::ranges::count(milestones->CityUnlockedListMMP, room.roomDisplayName))
    AnalyticEvents::SendMilestone(FormatText(AnalyticEvents::UnlockedCity, {room.roomDisplayName}));
}

void LobbyMainView::TryToShowLevelup(bool backToGameLobby) {
  // Recorded before the check, so that the wish isn't lost if another step is still in progress.
  levelUpRun.backToGameLobby |= backToGameLobby;
  if (isUnlockingRoom || IsLevelUpDialogOpen()) return;
  EnableButtonEffect();
  ShowLevelUpDialog({this, &LobbyMainView::LevelUpsComplete});
}

// Takes one level off the queue and calls itself again when the dialog is done. With two levels
// waiting, two dialogs follow each other. The third call finds nothing, passes null to the level
// panel and calls `onComplete`.
void LobbyMainView::ShowLevelUpDialog(Callback<void()> onComplete) {
  if (isUnlockingRoom || IsLevelUpDialogOpen()) return;
  DataManager& data = *DataManager::Instance();
  for (const auto& feature : data.GetLevelupUnlockingFeatures())
    levelUpRun.unlocksRace |= dynamic_cast<const LeaderBoardUnlockData*>(feature.get()) != nullptr;
  const auto step = data.TryDequeueLevelUpData();
  UpdatePlayerLevelPanel(step.get());
  UpdateNavigationBar();
  if (!step) return onComplete();
  levelUpRun.levelupShown = true;
  DisableButtonEffect();
  const auto next = [this, step, onComplete] {
    DataManager::Instance()->SetLevelUpClaimed(step->level);  // also needed for a level without rewards
    // The claimed rewards may have started a city's presentation. Then the glitter stays off and
    // the next call returns at once. `TryToShowLevelup` resumes the levels after the city.
    if (!isUnlockingRoom) EnableButtonEffect();
    ShowLevelUpDialog(onComplete);
  };
  DialogManager::Instance()->Show<LevelUpDialog>(LevelUpDialog::ConstructParameters({this, [this, step] { ClaimLevelUp(*step); }}, step),
                                                 {this, next});
}

// Marks the level as claimed before the controller applies claimed rewards. The event reports the
// chests stored under the previous level, not under `step.level`.
void LobbyMainView::ClaimLevelUp(const LevelUpData& step) {
  DataManager& data = *DataManager::Instance();
  data.SetLevelUpClaimed(step.level);
  ApplyUserClaimedRewards();
  SendRewardEvent(data.GetLevelUpDataByLevel(step.PrevLevel())->chests);
}

void LobbyMainView::ApplyUserClaimedRewards() {
  Controller().ApplyUserClaimedRewards();
  PresentProgress();
}

// Shows the new balances and runs the chain again from the key bar on, because keys from a chest can unlock a city.
void LobbyMainView::PresentProgress() {
  UpdateUserInfo();
  roomSelection->RefreshPanels();
  // Keeps `IsSettled` false until `LevelUpsComplete`, so `OnUpdate` can't start another run during
  // this one.
  levelupFlowCompleted = false;
  InitNextRoomContainer(false);
}

void LobbyMainView::ReceiveFromOutside() {
  if (!IsShowing()) return;
  UpdateUserInfo();
  hasNewsToPresent = true;
}

void LobbyMainView::OnUpdate() {
  if (!hasNewsToPresent || IsBusy()) return;
  // Cleared first, so that news arriving during the presentation leads to another run.
  hasNewsToPresent = false;
  PresentProgress();
}

void LobbyMainView::SendRewardEvent(const DataList<ChestData>& chests) {
  for (const auto& chest : chests)
    for (const auto* rewards : {&chest->additionalRewards, &chest->fixedRewards})
      for (const auto& reward : *rewards)
        AnalyticEvents::SendRewardEvent(*reward, EnumName(reward->rewardType), AnalyticEvents::ParametersValue::LevelUp, "", "");
}

bool LobbyMainView::IsLevelUpDialogOpen() { return DialogManager::Instance()->Get<LevelUpDialog>() != nullptr; }

void LobbyMainView::LevelUpsComplete() {
  const LevelUpRun run = std::exchange(levelUpRun, {});
  if (run.levelupShown || run.backToGameLobby) BackToGameLobby();
  levelupFlowCompleted = true;
  if (run.unlocksRace) LeaderBoardManager::Instance()->InitData(true, FirstLeaderBoardStartDelay);
  // A race that has just been unlocked is offered even without a connection, and its button flies
  // in. Otherwise the internet must be reachable.
  if (run.unlocksRace || Util::IsInternetReachable()) ShowLeaderBoardTutorialIfNecessary(run.unlocksRace);
}

bool LobbyMainView::IsSettled() const {
  return IsShowing() && levelupFlowCompleted && !showingLeaderBoardTutorial && !playTap.IsRunning() &&
         !DialogManager::Instance()->IsAnyDialogOpen() && !PopupManager::Instance()->IsAnyPopUpOpened();
}

bool LobbyMainView::IsBusy() const { return !IsSettled() || TutorialManager::Instance()->PlayingStep(); }

// Despite its name, this opens the set-up of a match, and does so only if the configuration asks
// for it.
void LobbyMainView::BackToGameLobby() {
  if (TutorialManager::Instance()->IsTutorialActive()) return;  // the tutorial has to show the first city
  if (DataManager::Instance()->configData->BackToGameLobby) ShowGameModeSelectionView();
}

}  // namespace ludo
