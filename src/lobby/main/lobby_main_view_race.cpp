/*
 * Keeps the race button up to date and decides when the race's dialogs open. UpdateLeaderBoard
 * refreshes the button first, then either closes the dialogs of a race that is no longer valid or
 * goes on to the invitation and the leader board. An invitation passes from
 * ShowLeaderBoardTutorialIfNecessary, perhaps through the fly animation, to a routine that waits,
 * checks again and opens the dialog. Meanwhile showingLeaderBoardTutorial stops a second
 * invitation, so a path that gives up has to clear it.
 */
#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leader_board_dialog.h"
#include "lobby/race/leader_board_tutorial_dialog.h"
#include "lobby/race/leaderboard_button_fly_animation.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "race/race_theme.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// The race's dialogs lead to other views. A tutorial step that is playing couldn't be completed there, and would block all taps forever.
bool IsTutorialStepPlaying() { return TutorialManager::Instance()->PlayingStep() != nullptr; }

}  // namespace

void LobbyMainView::InitLeaderboardButton() {
  const LeaderBoardManager& races = *LeaderBoardManager::Instance();
  const auto& race = races.CurrentLeaderBoard;
  // The validity test comes first, so that the race isn't dereferenced when there is no valid one.
  if (DataManager::Instance()->HasValidLeaderBoard() && race->IsUserJoinLeaderBoard && !race->IsClaimedReward)
    UpdateRemainingLeaderBoardTimer();
  else
    DeActiveLeaderBoardButton();
}

void LobbyMainView::UpdateRemainingLeaderBoardTimer() {
  const LeaderBoardManager& races = *LeaderBoardManager::Instance();
  leaderBoardButton->Object().SetActive(true);
  leaderBoardButtonImage->SetSprite(RaceTheme::Current().Item());
  currentUserRank->SetText(std::to_string(races.CurrentLeaderBoard->GetUserRankInLeaderBoard()));
  const float remaining = races.RemainingTimeLeaderBoard();
  // The cast drops fractions: 59.9 shows as 59 seconds, and 0.4 still shows a timer at zero. The
  // finish text appears from exactly 0 downwards.
  timeRemainingLeaderBoard->SetText(remaining > 0 ? Util::IntToTimer(static_cast<int>(remaining)) : LocalizationService::FinishLeaderBoard);
}

void LobbyMainView::UpdateLeaderBoard() {
  InitLeaderboardButton();
  const DataManager& data = *DataManager::Instance();
  if (!data.IsLeaderBoardFeatureUnlocked()) return;
  if (!data.HasValidLeaderBoard()) {
    DialogManager::Instance()->Hide<LeaderBoardDialog>();
    DialogManager::Instance()->Hide<LeaderBoardTutorialDialog>();
    return;
  }
  if (!levelupFlowCompleted || !Util::IsInternetReachable() || IsTutorialStepPlaying()) return;
  ShowLeaderBoardTutorialIfNecessary(false);
  // Reading the flag also clears it, so one claimed objective opens the board once. The returns
  // above leave it set for a later call.
  if (std::exchange(data.userData->LeaderboardFirstObjectiveClaimed, false) || leaderBoardManager->AutoClaimTime() > 0) ShowLeaderBoard();
}

void LobbyMainView::OnLeaderBoardClicked() {
  const LeaderBoardManager& races = *LeaderBoardManager::Instance();
  // A tap leads to the invitation at once, without regard to the pause after a declined one. The
  // click event is sent just for players who have joined.
  if (!races.CurrentLeaderBoard->IsUserJoinLeaderBoard) return ShowLeaderBoardTutorial();
  ShowLeaderBoard();
  races.SendEventLBClicked();
}

void LobbyMainView::ShowLeaderBoard() {
  DialogManager& dialogs = *DialogManager::Instance();
  if (!dialogs.IsAnyDialogOpen()) dialogs.Show<LeaderBoardDialog>(LeaderBoardDialog::ConstructParameters());
}

void LobbyMainView::ShowLeaderBoardTutorialIfNecessary(bool playLeaderboardItemFlyAnimation) {
  if (!DataManager::Instance()->HasActiveLeaderBoard() || showingLeaderBoardTutorial || DialogManager::Instance()->IsAnyDialogOpen())
    return;
  const LeaderBoardManager& races = *LeaderBoardManager::Instance();
  // The race may be dereferenced here because an active one was required above.
  if (Time::UnscaledNow() < races.invitationsRestUntil || races.CurrentLeaderBoard->IsUserJoinLeaderBoard) return;
  showingLeaderBoardTutorial = true;
  const auto open = [this] {
    // The running check keeps a repeated callback from starting a second routine.
    if (!raceInvitation.IsRunning()) raceInvitation = StartRoutine(ForceOpenLeaderBoardTutorial());
  };
  // The callback is tied to this view. Without a visible lobby there is nothing to fly across, so
  // the routine starts directly.
  if (playLeaderboardItemFlyAnimation && IsShowing())
    PlayLeaderBoardButtonAnim({this, open});
  else
    open();
}

void LobbyMainView::PlayLeaderBoardButtonAnim(Callback<void()> flyCompleted) {
  leaderboardButtonFlyAnimation->SetPicture(RaceTheme::Current().Item());
  leaderboardButtonFlyAnimation->PlayLeaderboardButtonFlyAnimation(std::move(flyCompleted));
}

Routine LobbyMainView::ForceOpenLeaderBoardTutorial() {
  co_yield Seconds(waitTimeToForceOpenLBTutorial);
  // Hides the flying picture, also when the check below ends the routine without a dialog.
  leaderboardButtonFlyAnimation->LeaderboardFlyAnimation()->SetActive(false);
  // The player may have left the lobby or opened a dialog. They are then invited again the next time the lobby is idle.
  showingLeaderBoardTutorial = false;
  if (IsTutorialStepPlaying() || !IsSettled()) co_return;
  showingLeaderBoardTutorial = true;
  ShowLeaderBoardTutorial();
}

void LobbyMainView::ShowLeaderBoardTutorial() {
  const auto closed = [this] {
    showingLeaderBoardTutorial = false;
    // When the race has ended or can't be joined, the dialog closes without a decision by the player.
    const bool isDeclined = DataManager::Instance()->HasActiveLeaderBoard() && Util::IsInternetReachable();
    // Unscaled time keeps the pause the same length when game time is slowed or stopped. The end
    // of the pause is kept in the manager, so it doesn't depend on this view's lifetime.
    if (isDeclined) LeaderBoardManager::Instance()->invitationsRestUntil = Time::UnscaledNow() + RaceInvitationPause;
  };
  DialogManager::Instance()->Show<LeaderBoardTutorialDialog>(LeaderBoardTutorialDialog::ConstructParameters(), {this, closed});
}

}  // namespace ludo
