/*
 * Runs the lobby's main screen: what is visible, which city is in focus and when the hand points
 * at the play button. `Show` resets the flags of the visit, refreshes the data and starts the
 * handing out of rewards. If the view is still showing after that, it either starts the tutorial
 * or runs the timed first show, which blocks touches for a while. `Hide` ends what may still be
 * going on. In the skip-tutorial variant, `IsIntro` holds until the first win and reduces the
 * screen to little more than the first city and its play button.
 */
#include "lobby/main/lobby_main_view.h"

#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/cities/city_first_appearance_skeleton_controller.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_unlock_tool_tip.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/navigation/navigation_bar.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/animation/skeleton.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

// Works in the lobby scene only, because elsewhere there is no such controller to dereference.
GameLobbyController& LobbyMainView::Controller() { return *GameLobbyController::Instance(); }

bool LobbyMainView::IsIntro() { return DataManager::Instance()->configData->IsSkipTutorial && !PreferenceManager::GetHasUserEverWonGame(); }

// Holds until the first win, and after that as long as the tutorial still waits for its lobby
// step.
bool LobbyMainView::IsFirstCityDue() {
  return !PreferenceManager::GetHasUserEverWonGame() || TutorialManager::Instance()->IsWaitingFor(ETutorialStepCondition::LobbySceneLoaded);
}

// Finds the shop by the type of its feature. Without such a feature the shop counts as locked, so
// the plus buttons and the free item stay off.
bool LobbyMainView::IsShopUnlocked() {
  const DataManager& data = *DataManager::Instance();
  for (const auto& feature : data.configData->FeaturesData())
    if (dynamic_cast<const ShopFeatureData*>(feature.get())) return data.IsFeatureUnlocked(*feature);
  return false;
}

// Can stay true until the timed first show has run to its end, so a show that was broken off
// starts again from the beginning.
bool LobbyMainView::IsFirstSessionFirstShow() const {
  const DataManager& data = *DataManager::Instance();
  return data.isFirstSession && !isAlreadyShown && data.userData->totalMatchesCount == 0;
}

void LobbyMainView::OnCreate() {
  AView::OnCreate();
  SetUpButtons();
  SetUpDebugButtons();
  DataManager::Instance()->onReceivedFromOutside.Add({this, &LobbyMainView::ReceiveFromOutside});
  roomSelection->Init(DataManager::Instance()->configData->roomsData, *this);
  roomUnlcok->Object().SetActive(false);
  // Remembered at creation, so that `PlayButtonSetUp` can undo any later scaling.
  playButtonStartScale = playButton->Object().LocalScale();
  okButton->Object().SetActive(false);
}

void LobbyMainView::Show(Callback<void()> onHide) {
  AView::Show(std::move(onHide));
  changingSceneStarted = showingLeaderBoardTutorial = levelupFlowCompleted = hasNewsToPresent = false;
  RefreshView();
  ShowRewardDistributeDialog({this, &LobbyMainView::RewardDistributeDialogComplete});
  if (!IsShowing()) return;  // the call above may already have led to the set-up of the next match
  ShowControlElements();
  ShowNavigationBar();
  ShowAllOrIntro();
  // The timed first show starts the tutorial itself after its waits, so the two branches exclude
  // each other. A second `Show` leaves a running one alone.
  if (!IsFirstSessionFirstShow())
    TutorialManager::Instance()->StartTutorial();
  else if (!firstShow.IsRunning())
    firstShow = StartRoutine(TimedFirstShowOfMainScreen());
  DataManager& data = *DataManager::Instance();
  // Experience still missing for the next level: with 300 needed in total and 220 held, this is
  // 80.
  const int requiredExp = data.GetExpSumToReachLevel(data.userData->level + 1) - data.userData->exp;
  AnalyticEvents::SendEvent(AnalyticEvents::MainMenuView, {{AnalyticEvents::ParametrType::RequiredXp, requiredExp}});
  InitLeaderboardButton();
  leaderBoardManager = LeaderBoardManager::Instance();
  // A repeated `Show` must not register the same handler twice.
  leaderBoardManager->onKnockoutRaceTimeChanged.AddOnce({this, &LobbyMainView::UpdateLeaderBoard});
}

void LobbyMainView::Hide(bool showPrevouse) {
  AView::Hide(showPrevouse);
  HideHand();
  StopRoutine(playTap);
  // While the view is hidden, the cities can't go on fading in. The next `Show` lets them fade in from the beginning.
  if (firstShow.IsRunning()) Controller().AllowUiTouches();
  // The check above needs the routine still running. Stopped during its waits, the routine no
  // longer reaches its own `AllowUiTouches`, and the lobby would stay blocked.
  StopRoutine(firstShow);
  // Null if no `Show` has got as far as setting it.
  if (leaderBoardManager) leaderBoardManager->onKnockoutRaceTimeChanged.Remove({this, &LobbyMainView::UpdateLeaderBoard});
}

GetRewardEffect* LobbyMainView::GetRewardTargetObject(RewardType type) { return collectedRewardsTargets.Get(type).Get(); }

// A key goes to its cell in the open unlock popup, if there is one, and otherwise to the inventory
// item of the navigation bar. The result is null when neither can be found.
GetRewardEffect* LobbyMainView::GetRewardTargetObject(CollectionItemType /*type*/, const std::string& id) {
  const auto* popup = PopupManager::Instance()->Get<CityUnlockKeyPopup>(0);
  if (GetRewardEffect* cell = popup && popup->IsOpen() ? popup->GetKeyObject(id) : nullptr) return cell;
  const auto* collections = NavigationBar::Instance()->GetNavigationBarItem<InventoryBarItem>();
  return collections ? collections->Object().Get<GetRewardEffect>() : nullptr;
}

void LobbyMainView::RefreshView() {
  InitCurrentRoom();
  UpdateUserInfo();
  CurrencyButtonsStateUpdate();
  PlayButtonSetUp();
  playerInfo->InitPlayerInfoPanel();
  ShowCurrentRoomSelectionView();
}

void LobbyMainView::InitCurrentRoom() {
  UpdateRoomName(*GameData::CurrentRoom());
  cityFirstAppearanceSkeletonController->Initialize();
  InitNextRoomContainer(false);
}

void LobbyMainView::TintWith(const RoomData& room) {
  // Each image keeps its own alpha and takes over the city's colour.
  for (const auto& image : roomPassiveColorItems) image->color = room.themeColorPassive.WithAlpha(image->color.a);
  for (const auto& image : roomActiveColorItems) image->color = room.themeColorActive.WithAlpha(image->color.a);
}

void LobbyMainView::PlayRoomSkeletonAnimation() { roomSelection->ToogleLocationSkeletonAnimation(true); }

void LobbyMainView::UpdateUserInfo() {
  const UserData& user = *DataManager::Instance()->userData;
  playerInfo->SetValue(static_cast<float>(user.exp - user.lastExp));
  UpdateBalances();
}

// The panels get the change since the last stored balance, not the balance itself: 500 coins with
// `lastCoins` at 450 gives 50.
void LobbyMainView::UpdateBalances() {
  const UserData& user = *DataManager::Instance()->userData;
  coinRewardPanel->SetValue(static_cast<float>(user.coins - user.lastCoins));
  gemRewardPanel->SetValue(static_cast<float>(user.gems - user.lastGems));
}

void LobbyMainView::CurrencyButtonsStateUpdate() {
  const bool isShopUnlocked = IsShopUnlocked();
  for (const auto& panel : {coinRewardPanel, gemRewardPanel}) {
    panel->PlusObject().SetActive(isShopUnlocked);
    panel->AddButton().SetInteractable(isShopUnlocked);
  }
}

void LobbyMainView::PlayButtonSetUp() {
  playButton->Object().SetLocalScale(playButtonStartScale);
  playButton->Object().SetActive(true);
  playButtonAccentEffects->PlayStartButtonReactAnimation(true, true);
}

void LobbyMainView::ShowCurrentRoomSelectionView() {
  const DataManager& data = *DataManager::Instance();
  const auto& first = data.configData->roomsData.front();
  if (IsIntro()) return ShowRoomSelectionView(first);
  const auto room = GameData::CurrentRoom() ? GameData::CurrentRoom() : first;
  // A current city that is still locked gives way to the last unlocked one. The intro above skips
  // this check and takes the first city.
  ShowRoomSelectionView(data.userData->IsRoomUlocked(*room) ? room : Controller().GetLastUnlockedRoom());
}

void LobbyMainView::ShowRoomSelectionView(const std::shared_ptr<RoomData>& roomData) {
  roomSelection->Object().SetActive(true);
  roomSelection->NavigateToRoom(roomData);
}

void LobbyMainView::ShowControlElements() { Controller().ShowControlElements(true); }

void LobbyMainView::ShowNavigationBar() {
  NavigationBar::Instance()->Show(*this);
  if (IsShopUnlocked() && !isUnlockingRoom) NavigationBar::Instance()->InitFreeItem();
}

void LobbyMainView::UpdateNavigationBar() { NavigationBar::Instance()->UpdateFeaturesState(); }

void LobbyMainView::ShowAllOrIntro() {
  const bool isIntro = IsIntro();
  coinRewardPanel->Object().SetActive(!isIntro);
  gemRewardPanel->Object().SetActive(!isIntro);
  if (!isIntro) return ShowNavigationBar();
  NavigationBar::Instance()->Hide();
  nextRoomUnlockContainer->SetActive(false);
  // In a first session, `TimedFirstShowOfMainScreen` sends this event and asks for the hand after
  // its waits, so it must not happen here at once.
  if (DataManager::Instance()->isFirstSession) return;
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartIntro);
  ShowHand();
}

Routine LobbyMainView::TimedFirstShowOfMainScreen() {
  for (const auto& element : firstTimeShowElements) element->SetActive(false);
  Controller().BlockUiTouches();  // a tap on Play must not come before the tutorial step that waits for it
  co_yield Seconds(firstTimeDelayShowCities);
  roomSelection->PrepareFirstTimeShow();
  co_yield Seconds(firstTimeDelayShowTutorial);
  // Touches must work again before the tutorial starts, because a step of it can wait for a tap.
  Controller().AllowUiTouches();
  TutorialManager::Instance()->StartTutorial();
  if (DataManager::Instance()->configData->IsSkipTutorial) TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartIntro);
  ShowHand();
  co_yield Seconds(firstTimeDelayShowMainElements);
  for (const auto& element : firstTimeShowElements) element->SetActive(true);
  // Set last, because `ShowHand` and `SwitchRoomNameContainer` must treat the screen as the first
  // show until now.
  isAlreadyShown = true;
}

void LobbyMainView::UpdatePlayButtons(bool isUnlocked) {
  ShowHand();
  playButton->Object().SetActive(isUnlocked);
  playToUnlockButton->Object().SetActive(!isUnlocked);
  friendsAndLocalButton->Object().SetActive(true);
  privateLocalButton->Object().SetActive(true);
  nextRoomUnlockContainer->SetActive(Controller().GetNextLockedRoom() != nullptr);
}

void LobbyMainView::UpdateRoomName(const RoomData& roomData) {
  roomDisplayName->SetText(roomData.roomDisplayName);
  TintWith(roomData);
}

void LobbyMainView::SwitchRoomNameContainer(bool active) {
  roomNameContainer->SetActive(active && !unlockAnimationPlaying && !IsFirstSessionFirstShow());
  // Reads the state just set, so the button to the previous city disappears together with the
  // name. It is also hidden when there is no previous city.
  const auto previous = roomNameContainer->IsActiveSelf() ? roomSelection->GetPreviousRoom() : nullptr;
  previousCityButton->Object().SetActive(previous != nullptr);
  if (previous) Util::ShowPicture(*previousCityImage, previous->imageUrl, previous->isImageEmbedded);
}

void LobbyMainView::RoomDragStarted() {
  // `UpdatePlayButtons` brings these back, choosing between the two play buttons by whether the
  // city is unlocked.
  for (const auto& button : {playButton, playToUnlockButton, friendsAndLocalButton, privateLocalButton}) button->Object().SetActive(false);
  SwitchRoomNameContainer(false);
  nextRoomUnlockContainer->SetActive(false);
  // The hand points at the play button, which is hidden now.
  HideHand();
}

void LobbyMainView::SetFirstRoomSkelet(Skeleton& graphic) {
  cityFirstAppearanceSkeletonController->SetCitySkeleton(graphic);
  roomSelection->AddHighlightComponent(tutorial_targets::City);
}

void LobbyMainView::ShowLocationUnlock() {
  cityFirstAppearanceSkeletonController->StartAppearanceAnimation({this, &LobbyMainView::OnAppearanceAnimationComplete});
  // The other cities stay away during the first one's appearance, until
  // `OnAppearanceAnimationComplete` brings them back.
  roomSelection->SwitchAllCitiesExceptFirst(false);
}

void LobbyMainView::OnAppearanceAnimationComplete() {
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::LocationUnlockCompleted);
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::LocationActivated);
  roomSelection->SwitchAllCitiesExceptFirst(true);
}

void LobbyMainView::ShowLocationActive() {
  const bool isSkipTutorial = DataManager::Instance()->configData->IsSkipTutorial;
  // The two buttons exclude each other: the skip-tutorial variant shows OK at this step, the
  // normal one shows Play.
  okButton->Object().SetActive(isSkipTutorial);
  playButton->Object().SetActive(!isSkipTutorial);
  cityFirstAppearanceSkeletonController->ShowCityName();
}

void LobbyMainView::StartNextGame() {
  changingSceneStarted = true;
  // Runs on the scene's runner and not on this view, so it does not depend on the view staying
  // active.
  SceneCoroutineRunner::Instance()->StartRoutine(Controller().StartDefaultGame(EGameType::Training, ""));
}

void LobbyMainView::SkipTutorialMatchData() {
  PreferenceManager::DiscardFirstFullSession();
  PreferenceManager::SetTutorialMatchState(std::nullopt);
}

void LobbyMainView::ShowHand() {
  if (!IsFirstSessionFirstShow()) return PointAtPlay();
  // The player may tap Play during the wait, and then needs no hand any more.
  const auto unlessTapped = [this] {
    if (!isPlayButtonClicked) PointAtPlay();
  };
  StartRoutine(WaitForSeconds(firstTimeDelayShowHand, {this, unlessTapped}));
}

void LobbyMainView::PointAtPlay() {
  // Keeps to one hand at a time. `IsShowing` matters for the delayed call from `ShowHand`, which
  // can arrive after the view was hidden.
  if (!IsIntro() || hand || !IsShowing()) return;
  playToUnlockButton->Object().SetActive(false);
  hand = Controller().ShowHand(playButton->Object(), false);
}

void LobbyMainView::HideHand() {
  if (hand) Controller().RemovePointer(hand.Get());
  // Lets `PointAtPlay` create a new hand later, since it does nothing while one is set.
  hand = nullptr;
}

void LobbyMainView::EnableButtonEffect() {
  ShowHand();
  playButtonAccentEffects->SetEnabled(true);
  playButtonGlareEffects->SetActive(true);
  playButtonAccentEffects->PlayStartButtonReactAnimation(true, true);
}

void LobbyMainView::DisableButtonEffect() {
  playButtonAccentEffects->SetEnabled(false);
  playButtonGlareEffects->SetActive(false);
}

}  // namespace ludo
