/*
 * Connects the lobby's buttons to their actions and opens the views, dialogs and popups behind
 * them. The Play button and the two other buttons that lead to a set-up first check whether the
 * tutorial question is still open. If it is, the player has to decline the tutorial before the
 * requested set-up appears. The set-up behind Play also waits until the fetch of the remote
 * configuration has ended. The popups for keys and rewards are placed relative to the button they
 * belong to.
 */
#include "core/localisation/localization_service.h"
#include "core/ui/popup_manager.h"
#include "core/ui/question_dialog.h"
#include "data/cheat_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/unfinished_match.h"
#include "lobby/cities/city_possible_rewards_popup.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/navigation/navigation_bar.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/ui/canvas.h"
#include "screens/setup/local_multiplayer_view.h"
#include "screens/setup/select_mode_view.h"
#include "screens/setup/settings_view.h"
#include "screens/shop/shop_view.h"
#include "services/analytics/analytic_events.h"
#include "services/cloud/ab_test_service.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void LobbyMainView::SetUpButtons() {
  playerInfoButton->onClick.Add({this, &LobbyMainView::OnAvatarClick});
  coinRewardPanel->AddButton().onClick.Add({this, &LobbyMainView::OnShowShopViewCoinClick});
  gemRewardPanel->AddButton().onClick.Add({this, &LobbyMainView::OnShowShopViewGemClick});
  playButton->onClick.Add({this, &LobbyMainView::OnPlayButtonClick});
  playToUnlockButton->onClick.Add({this, &LobbyMainView::OnPlayToUnlockButtonClick});
  okButton->onClick.Add({this, &LobbyMainView::OnOkButtonCLick});
  friendsAndLocalButton->onClick.Add({this, &LobbyMainView::OnFriendsAndLocalButtonCLick});
  privateLocalButton->onClick.Add({this, &LobbyMainView::OnShowSettingsViewCLick});
  cityInfoButton->onClick.Add({this, &LobbyMainView::OpenCityPossibleRewardsPopup});
  settingButton->onClick.Add({this, &LobbyMainView::ShowSettingMenu});
  nextRoomProgressButton->onClick.Add({this, &LobbyMainView::OpenCityUnlockKeyPopupByClick});
  previousCityButton->onClick.Add({this, [this] { roomSelection->NavigateToPrevious(); }});
  leaderBoardButton->onClick.Add({this, &LobbyMainView::OnLeaderBoardClicked});
}

// `settingsButton` is not `settingButton`: it opens the next city without checking the player's
// keys, while the other shows the settings menu. The level-up button ends in `BackToGameLobby`
// instead of `LevelUpsComplete`, so it doesn't start the race.
void LobbyMainView::SetUpDebugButtons() {
  const bool areShown = CheatManager::Instance()->CheatsEnabled();
  for (const auto& button : {settingsButton, cheatLevelUpButton, accountResetButton}) button->Object().SetActive(areShown);
  settingsButton->onClick.Add({this, [this] { NextRoomUnlock(nullptr); }});
  cheatLevelUpButton->onClick.Add({this, [this] { ShowLevelUpDialog({this, &LobbyMainView::BackToGameLobby}); }});
}

void LobbyMainView::OnAvatarClick() {
  HideHand();
  DisableButtonEffect();
  Controller().EditProfile({this, &LobbyMainView::EnableButtonEffect}, true);
}

void LobbyMainView::OnShowShopViewCoinClick() { ShowShopView(ShopCategory::Coin); }

void LobbyMainView::OnShowShopViewGemClick() { ShowShopView(ShopCategory::Gem); }

void LobbyMainView::ShowShopView(ShopCategory category) {
  NavigationBar::Instance()->GetNavigationBarItem<ShopBarItem>()->OpenShop(category);
}

// Once no training matches are due, an unfinished match is offered first, and if that offer is
// made, the tap ends here. A second tap during the button's animation doesn't start `Play` again.
void LobbyMainView::OnPlayButtonClick() {
  if (!TutorialManager::ShouldPlayTrainingMatches() && UnfinishedMatch::Offer()) return;
  isPlayButtonClicked = true;
  if (!playTap.IsRunning()) playTap = StartRoutine(Play());
}

Routine LobbyMainView::Play() {
  co_yield StartRoutine(playButtonAccentEffects->PlayStartButtonTapAnimation());
  playButton->Object().SetActive(false);
  // Triggered before the checks below, because the tutorial may react to the tap. If a change of
  // scene has started by then, the set-up must not open over it.
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartClick);
  HideHand();
  const bool isSkipTutorial = DataManager::Instance()->configData->IsSkipTutorial;
  if (PreferenceManager::GetIsFirstTimeInTutorial() && !isSkipTutorial) PreferenceManager::SetIsFirstTimeInTutorial();
  if (IsTutorialQuestionOpen())
    ShowTutorialSkipDialog({this, &LobbyMainView::ShowGameModeSelectionView});
  else if (!changingSceneStarted)
    ShowGameModeSelectionView();
}

// `SendTutorialSkipEvent` stores that the question has been answered, which closes it for later
// taps. A player who has passed the tutorial isn't asked either.
bool LobbyMainView::IsTutorialQuestionOpen() {
  return DataManager::Instance()->configData->IsSkipTutorial && !PreferenceManager::GetSkipTutorialQuestionAnswered() &&
         !PreferenceManager::GetTutorialPassed();
}

// These buttons bypass `Play`, so the tutorial is told about the start here, but only when the
// question will be asked.
void LobbyMainView::GoToSetUp(Callback<void()> show) {
  if (!IsTutorialQuestionOpen()) return show();
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartClick);
  ShowTutorialSkipDialog(std::move(show));
}

void LobbyMainView::ShowTutorialSkipDialog(Callback<void()> skipped) {
  const auto play = [this] {
    PreferenceManager::SetSkipTutorial(false);
    StartRoutine(Controller().StartDefaultGame(EGameType::Tutorial, DataManager::QuickGameModeName));
  };
  // Updates the tutorial's state before `skipped` opens the set-up. After "Yes", `skipped` isn't
  // called, because the tutorial match starts instead.
  const auto skip = [this, skipped = std::move(skipped)] {
    SkipTutorialMatchData();
    PreferenceManager::SetSkipTutorial(true);
    TutorialManager::Instance()->SkipTutorialSteps(ETutorialStepCondition::SkipFirstMatch);
    skipped();
  };
  DialogManager::Instance()->Show<QuestionDialog>(QuestionDialog::ConstructParameters(
      LocalizationService::Welcome + "!", LocalizationService::TutorialQuestion, LocalizationService::Yes, LocalizationService::Skip,
      {this, &LobbyMainView::SendTutorialSkipEvent}, {this, play}, {this, skip}));
}

void LobbyMainView::SendTutorialSkipEvent(const std::string& answer) {
  AnalyticEvents::SendEvent(AnalyticEvents::TutorialSkip, {{AnalyticEvents::ParametrType::Answer, answer}});
  PreferenceManager::SetSkipTutorialQuestionAnswered();
}

// The remote configuration decides which matches are offered. So the set-up opens only after the configuration has been fetched, or the
// fetch has failed.
void LobbyMainView::ShowGameModeSelectionView() {
  // Also sent when the lobby opens the set-up by itself through `BackToGameLobby`, so it doesn't
  // count taps alone.
  AnalyticEvents::SendEvent(AnalyticEvents::MainMenuClickPLay);
  ABTestService& remote = *ABTestService::Instance();
  if (remote.InitEnded()) return viewManager->Change<SelectModeView>();
  Controller().ShowLoadingOverlay();
  remote.onRemoteConfigFetchSuccess.AddOnce({this, &LobbyMainView::OnRemoteConfigFetched});
  remote.onRemoteConfigFetchFail.AddOnce({this, &LobbyMainView::OnRemoteConfigFetched});
}

// Handles success and failure alike. One of the two events has brought us here, and the handler
// for the other must go too, or a later event would change the view again.
void LobbyMainView::OnRemoteConfigFetched() {
  ABTestService& remote = *ABTestService::Instance();
  remote.onRemoteConfigFetchSuccess.Remove({this, &LobbyMainView::OnRemoteConfigFetched});
  remote.onRemoteConfigFetchFail.Remove({this, &LobbyMainView::OnRemoteConfigFetched});
  Controller().HideLoadingOverlay();
  viewManager->Change<SelectModeView>();
}

void LobbyMainView::OnPlayToUnlockButtonClick() { roomSelection->NavigateToLastUnlock(); }

void LobbyMainView::OnFriendsAndLocalButtonCLick() {
  HideHand();
  AnalyticEvents::SendEvent(AnalyticEvents::FriendsAndLocalButtonClick);
  GoToSetUp({this, [this] { viewManager->Change<LocalMultiplayerView>(); }});
}

// Opens the set-up of a match, not the game's settings, and therefore goes through the tutorial
// question.
void LobbyMainView::OnShowSettingsViewCLick() {
  GoToSetUp({this, [this] { viewManager->Change<SettingsView>(); }});
}

// Swaps the button for Play and informs the tutorial before `Show` runs the lobby's steps again.
// The ribbon and the city's animation follow, so that they act on the view as `Show` has left it.
void LobbyMainView::OnOkButtonCLick() {
  okButton->Object().SetActive(false);
  playButton->Object().SetActive(true);
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::ButtonClick);
  Show(nullptr);
  redRibbonName->SetActive(false);
  PlayRoomSkeletonAnimation();
}

// Returns screen pixels, so the offset has to be converted from canvas units. At 2 pixels per
// unit, -14 becomes -28, which moves the point from the top of the button's area down towards its
// picture.
Vec2 LobbyMainView::PopupPointAbove(const Button& button) const {
  const Vec2 top = Controller().UICamera()->WorldToScreen(ObjectPointer::GetPositionOnRectTransform(button.Object(), {0, 1}));
  return top + Vec2{0, cityUnlockKeyPopupOffset * Canvas::PixelsPerUnit()};
}

// Serves both taps and the reward dialog. If the popup is already open, it keeps its first
// settings, including `hideOnOutsideTap`. When no city is locked, it shows the last unlocked one.
void LobbyMainView::OpenCityUnlockKeyPopup(bool hideOnOutsideTap) {
  PopupManager& popups = *PopupManager::Instance();
  if (popups.Get<CityUnlockKeyPopup>(0)->IsOpen()) return;
  const Vec2 at = PopupPointAbove(*nextRoomProgressButton);
  const auto next = Controller().GetNextLockedRoom();
  popups.Show<CityUnlockKeyPopup>(CityUnlockKeyPopup::ConstructParameters(
      at.x, at.y, false, next ? next : Controller().GetLastUnlockedRoom(), LocalizationService::NextRoomToUnlock, hideOnOutsideTap));
}

void LobbyMainView::OpenCityRewardsKeyPopup(bool hideOnOutsideTap) {
  PopupManager& popups = *PopupManager::Instance();
  if (popups.Get<CityPossibleRewardsPopup>(0)->IsOpen()) return;
  const Vec2 at = PopupPointAbove(*cityInfoButton);
  popups.Show<CityPossibleRewardsPopup>(CityPossibleRewardsPopup::ConstructParameters(
      at.x, at.y, false, GameData::CurrentRoom(), LocalizationService::MinimumEntryFee, hideOnOutsideTap));
}

}  // namespace ludo
