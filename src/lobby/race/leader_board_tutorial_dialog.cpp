/*
 * Explains the race and lets the player join it. Show fills in the texts and pictures, then reads
 * the current race to decide between two modes: a player who has joined can tap to close, another
 * one sees the start button. That button joins the race or leads back to the standings, and then
 * opens the lobby's choice of game modes. The race is read from the manager again at each step,
 * because it can change while the dialog is open.
 */
#include "lobby/race/leader_board_tutorial_dialog.h"

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/no_internet.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/records/user_profile.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leader_board_dialog.h"
#include "platform/device/input.h"
#include "race/leader_board_manager.h"
#include "services/util/util.h"

namespace ludo {

void LeaderBoardTutorialDialog::OnCreate() {
  ADialog::OnCreate();
  frame.closeButton->onClick.Add({this, &LeaderBoardTutorialDialog::Hide});
  startButton->onClick.Add({this, &LeaderBoardTutorialDialog::StartKnockoutRaceAndShowGameModeSelectionView});
  tapToContinue->onClick.Add({this, &LeaderBoardTutorialDialog::HideTutorial});
}

void LeaderBoardTutorialDialog::OnLateUpdate() {
  // This runs for a closed dialog too, so without the check the key would hide it again.
  if (IsOpen() && Input::WasPressed(Key::Escape)) Hide();
}

void LeaderBoardTutorialDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  // HideTutorial may have switched the page off the last time.
  tutorial->SetActive(true);
  ShowTexts();
  ShowPictures();
  const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  // The texts and pictures above don't need a race. Without one, the amount and the two buttons
  // stay as they were.
  if (!race) return;
  const auto& objective = race->LeaderBoardConfig->leaderboardObjectiveData;
  // A race without an objective shows an amount of 0.
  objectiveAmountText->SetText(FormatText(LocalizationService::ObjectiveAmountText, {std::to_string(objective ? objective->MinValue : 0)}));
  tapToContinueText->Object().SetActive(race->IsUserJoinLeaderBoard);
  // The tap area and the start button exclude each other, so a player who hasn't joined can't tap
  // the explanation away by accident.
  tapToContinue->SetInteractable(race->IsUserJoinLeaderBoard);
  startButton->Object().SetActive(!race->IsUserJoinLeaderBoard);
}

void LeaderBoardTutorialDialog::ShowTexts() {
  title->SetText(LocalizationService::LeaderBoardTitle);
  tapToContinueText->SetText(LocalizationService::TapToContinue);
  questionText->SetText(LocalizationService::HowDoesItWork);
  firstDescription->SetText(LocalizationService::PlayMatches);
  // The key depends on the theme of the race, so this text is looked up at run time, unlike the
  // fixed ones around it.
  secondDescription->SetText(Localize::GetText(std::string(RaceTheme::Current().collectKey)));
  thirdDescription->SetText(LocalizationService::EarnRewards);
}

void LeaderBoardTutorialDialog::ShowPictures() {
  Util::ShowPicture(*userAvatar, DataManager::Instance()->Profile().userAvatarUrl, false);
  if (!defaultUrlObjective.empty())
    for (const auto& image : {firstObjective, secondObjective}) Util::ShowPicture(*image, defaultUrlObjective, false);
  if (!defaultUrlBoardObjectiveImage.empty()) Util::ShowPicture(*boardObjectives, defaultUrlBoardObjectiveImage, false);
  // Without a skin name the skeleton isn't initialized here and stays as it was built.
  if (!defaultChestSkinName.empty()) SetSkeletonSkin(defaultChestSkinName);

  const RaceTheme& look = RaceTheme::Current();
  frame.Dress(look);
  for (const auto& image : {boardObjectives, firstObjective, secondObjective}) image->SetSprite(look.Item());
}

void LeaderBoardTutorialDialog::SetSkeletonSkin(const std::string& skin) {
  // Skin and animation must be set before Initialize, which builds the skeleton's state from them.
  skeletonGraphic->initialSkin = skin;
  skeletonGraphic->startingAnimation = idleAnimatorParameter;
  skeletonGraphic->Initialize();
}

// Closes the whole dialog for a player who has joined. Otherwise only the page with the steps
// disappears and the frame around it stays open.
void LeaderBoardTutorialDialog::HideTutorial() {
  const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  if (race && race->IsUserJoinLeaderBoard)
    Hide();
  else
    tutorial->SetActive(false);
}

void LeaderBoardTutorialDialog::StartKnockoutRaceAndShowGameModeSelectionView() {
  // Without a network the race can't be joined. Nothing has changed at this point, so the player
  // can simply try again.
  if (!Util::IsInternetReachable()) return ShowNoInternet({this, &LeaderBoardTutorialDialog::Hide});
  LeaderBoardManager& races = *LeaderBoardManager::Instance();
  // The start button is hidden from players who have joined, so the other two branches matter when
  // the race has changed or gone since Show. They refresh the standings dialog if the manager has
  // one, and open it if not.
  if (races.CurrentLeaderBoard && !races.CurrentLeaderBoard->IsUserJoinLeaderBoard)
    races.JoinLeaderBoard();
  else if (auto* standings = dialogManager->Get<LeaderBoardDialog>())
    standings->UpdateRemainingLeaderBoardTimer();
  else
    dialogManager->Show<LeaderBoardDialog>(LeaderBoardDialog::ConstructParameters());
  // Reached from all three branches, so the player always goes on to choose a match.
  ViewManager::Instance()->Get<LobbyMainView>()->ShowGameModeSelectionView();
  Hide();
}

}  // namespace ludo
