#include "lobby/main/game_lobby_controller.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "core/managers/startup_service.h"
#include "core/ui/loading_overlay_dialog.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "lobby/cities/room_selection.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/profile/player_profile_view.h"
#include "net/images/asset_management_service.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

LobbyMainView& MainView() { return *ViewManager::Instance()->Get<LobbyMainView>(); }

void SpendKeysOf(const RoomData& room, UserData& user) {
  for (const auto& [key, needed] : room.unlockKeys) {
    const auto held = user.GetUserCollectionItem(*key, CollectionItemType::Key);
    if (!held) continue;
    held->SetCount(std::max(held->Count() - needed, 0));
    CacheService::SaveUserCollectionItemCount(key->id, held->Count());
    AnalyticEvents::SendSpendEvent(EnumName(CollectionItemType::Key), key->itemName, needed, held->Count(),
                                   AnalyticEvents::ParametersValue::CityUnlcok, "", "");
  }
}

}  // namespace

void GameLobbyController::Initialize() {
  SceneController::Initialize();
  AssetManagementService::Instance()->ChangeDownloadDataPriority();
  AssetManagementService::Instance()->ChangeReadDataPriority();
  ApplyUserClaimedRewards();
  DataManager::Instance()->isFirstTrainingMatch = false;  // the training match is over, and from now on rewards are shown
  DataManager::Instance()->RestoreUnclaimedLevelUps();
  TutorialManager::Instance()->InitTutorialFunctionalityProvider(*this, *this);
  InitRoom(GameData::CurrentRoom());
  DataManager::Instance()->configData->UpdateChestsInShop();
}

void GameLobbyController::OnStart() {
  ViewManager::Instance()->Change<LobbyMainView>();
  Util::AlignBackgroundSprite(*backgroundImage, background->Rect());
  const bool isSkipTutorial = DataManager::Instance()->configData->IsSkipTutorial;
  if (!PreferenceManager::UserInfoChanged() && !isSkipTutorial) EditProfile(nullptr, true);
  loadingTransitionAnimator->Object().SetActive(false);
  StartRoutine(ShowQueuedView());
  // In the skip-tutorial variant, the tutorial opens the first city only after the player's first win. If that step has begun already, it
  // goes on.
  const bool isCityDue = TutorialManager::Instance()->IsWaitingFor(ETutorialStepCondition::LobbySceneLoaded);
  isTutorialDue = !isSkipTutorial || !isCityDue || PreferenceManager::GetHasUserEverWonGame();
}

Routine GameLobbyController::ShowQueuedView() {
  while (MainView().IsUnlockingRoom()) co_yield NextFrame();
  if (StartupService& startup = *StartupService::Instance(); !startup.nextView.empty()) startup.ShowNextView();
}

// The tutorial's steps take the whole lobby, so they wait until rewards, levels and dialogs have had their turn. They begin in the frame in
// which the last of these ends, before the bare lobby is drawn.
void GameLobbyController::OnLateUpdate() {
  if (!isTutorialDue) return;
  TutorialManager& tutorial = *TutorialManager::Instance();
  if (tutorial.IsTutorialActive() && !MainView().IsSettled()) return;
  isTutorialDue = false;
  tutorial.TriggerEvent(ETutorialStepCondition::LobbySceneLoaded);
  tutorial.TriggerEvent(ETutorialStepCondition::LocationActivated);
}

void GameLobbyController::ChangeUserInfo(const std::string& newName, const std::string& avatarUrl, bool backToLobby) {
  SceneController::ChangeUserInfo(newName, avatarUrl, backToLobby);
  if (backToLobby && !MainView().IsUnlockingRoom()) ViewManager::Instance()->Change<LobbyMainView>();
  if (!backToLobby) ViewManager::Instance()->Get<PlayerProfileView>()->RefreshPlayer();
}

void GameLobbyController::ApplyUserClaimedRewards() {
  const DataList<RewardData> claimed = std::exchange(GameData::UserClaimedRewards(), {});
  if (!claimed.empty()) DataManager::Instance()->GiveRewardsToUser(claimed);
}

void GameLobbyController::ApplyShopPurchasedRewards(const DataList<RewardData>& rewards) {
  DataManager::Instance()->GiveRewardsToUser(rewards);
}

float GameLobbyController::GetFeatureProgress(int userLevel, int upcomingExp) const {
  DataManager& data = *DataManager::Instance();
  const int from = data.GetExpSumToReachLevel(data.GetPrevFeatureDataUnlockLevel(userLevel));
  const int to = data.GetExpSumToReachLevel(data.GetUpcomingFeatureDataUnlockLevel(userLevel));
  return to > from ? Clamp01(static_cast<float>(upcomingExp - from) / static_cast<float>(to - from)) : 1;
}

void GameLobbyController::InitRoom(std::shared_ptr<RoomData> roomData) {
  GameData::CurrentRoom() = std::move(roomData);
  PreferenceManager::SetRoom();
}

std::shared_ptr<RoomData> GameLobbyController::GetLastUnlockedRoom() const { return DataManager::Instance()->userData->lastUnlockedRoom; }

std::shared_ptr<RoomData> GameLobbyController::GetNextLockedRoom() const { return DataManager::Instance()->NextLockedCity(); }

void GameLobbyController::UnlockRoom(std::shared_ptr<RoomData> roomToUnlock) {
  DataManager& data = *DataManager::Instance();
  UserData& user = *data.userData;
  user.lastUnlockedRoom = roomToUnlock;
  // The first city is in the list from the beginning, but the tutorial still unlocks it.
  if (!std::ranges::count(user.unlockedRooms, roomToUnlock)) user.unlockedRooms.push_back(roomToUnlock);
  SpendKeysOf(*roomToUnlock, user);
  user.UpdateCollectionItemsUnlockState();
  if (roomToUnlock->unlockReward) data.GiveRewardsToUser(ChestData::GetRewardsData({roomToUnlock->unlockReward}));
  CacheService::SaveLastUnlockedRoom(roomToUnlock->id);
  CacheService::SaveUnlockedRoom(roomToUnlock->id);
  data.SaveUserData();
}

void GameLobbyController::SetNewUnlockedRoom(std::shared_ptr<RoomData> roomToUnlock) {
  InitRoom(std::move(roomToUnlock));
  ViewManager::Instance()->Change<LobbyMainView>();
}

void GameLobbyController::ShowControlElements(bool activate) {
  for (const auto& element : allControlElements) element->SetActive(activate);
}

void GameLobbyController::ShowLoadingOverlay() {
  DialogManager::Instance()->Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
}

void GameLobbyController::HideLoadingOverlay() { DialogManager::Instance()->Hide<LoadingOverlayDialog>(); }

void GameLobbyController::ResetApp() { RestartManager::Instance()->ForgetAll(); }

void GameLobbyController::ShowLocationUnlock() {
  const DataManager& data = *DataManager::Instance();
  const auto room = data.configData->roomsData.front();
  MainView().roomSelection->NavigateToRoom(room);
  ShowControlElements(false);
  if (const auto blueKey = data.GetCollectionItemDataById(BlueKeyId)) room->unlockKeys[blueKey] = 1;
  // This step can run again, for example after a restart, and then only shows the city. The chest must be paid only once, and not to an
  // account that has already unlocked further cities on another device.
  UserData& user = *data.userData;
  if (room == GetLastUnlockedRoom() && !std::exchange(user.hasFirstCityGift, true)) {
    UnlockRoom(room);
    // The reward flies to the counters as soon as the tutorial shows them again.
    if (room->unlockReward) DataManager::Instance()->StoreRewardsToShowInLobby(ChestData::GetRewardsData({room->unlockReward}));
  }
  MainView().ShowLocationUnlock();
}

void GameLobbyController::ShowLocationActive() {
  ShowControlElements(false);
  MainView().ShowLocationActive();
}

void GameLobbyController::StartNextGame() { MainView().StartNextGame(); }

}  // namespace ludo
