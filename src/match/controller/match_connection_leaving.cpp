#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/managers/startup_service.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/loading_overlay_dialog.h"
#include "data/data_manager.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/controller/match_tutorial.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "net/chat/network_chat_service.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"

// The ways out of a match: to the lobby, or to another match.

namespace ludo {

using Texts = LocalizationService;

// --- to the lobby, or to another match ---

void MatchConnection::GoToMatchWithBots() {
  DataManager::Instance()->userData->playerMode = PlayerModeType::Bots;  // the set-up opens with the player's last mode
  StartupService::Instance()->SetNextView("LocalMultiplayerView");
  DisconnectAndExitGame(false, false);
}

void MatchConnection::GoToLobbyForNow() {
  UnfinishedMatch::ReturnFailed();
  DisconnectAndExitGame(true, false);
}

void MatchConnection::BackToLobby() { DisconnectAndExitGame(false, !match->IsPlayWithFriends()); }

void MatchConnection::JoinNewRandomMatch() { LeaveForRandomMatch().RunWithoutAwait(); }

Task<> MatchConnection::LeaveForRandomMatch() {
  Task<> cleaning = SetUpPlayerBeforeLeft();
  co_await cleaning;
  if (IsDestroyed()) co_return;
  if (DataManager::Instance()->userData->coins < GameData::GetGamePrice()) {
    Task<> disconnecting = Disconnect(false);
    co_await disconnecting;
    if (!IsDestroyed()) match->NotEnoughCoin();
    co_return;
  }
  // The seats, tokens and panels of a match that was shown here would stay in the next one. So the scene is loaded anew.
  if (std::ranges::any_of(match->LudoPlayers(), &LudoPlayer::IsInitialized))
    match->ExitGame("Ludo", false);
  else
    JoinRandomMultiplayerGame();
}

void MatchConnection::LeaveWithoutSeat() { LeaveSeatlessRoom().RunWithoutAwait(); }

Task<> MatchConnection::LeaveSeatlessRoom() {
  Task<> leaving = match->NetworkGameManager()->LeaveMultiplayerGame(false);
  co_await leaving;
  if (IsDestroyed()) co_return;
  if (match->IsPlayWithFriends())
    ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Texts::RoomIsFullDescription);
  else if (match->IsOffline())
    BackToLobby();  // the stored match belongs to another player
  else if (IsReturning())
    GiveMatchBack("!!MATCH_IS_LOST");  // the service was killed and has forgotten the player, and the others have begun the match anew
  else
    JoinNewRandomMatch();
}

// A room that was found by a search was set up by an unknown player's device, which may have written anything there. So the search goes on.
Task<> MatchConnection::LeaveRoomOfOtherVersion() {
  Task<> leaving = match->NetworkGameManager()->LeaveMultiplayerGame(false);
  co_await leaving;
  if (IsDestroyed()) co_return;
  if (IsReturning())
    GiveMatchBack("!!MATCH_OF_OTHER_VERSION");
  else if (match->IsPlayWithFriends())
    ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Localize::GetText("!!OTHER_VERSION_DESCRIPTION"));
  else
    JoinNewRandomMatch();
}

// --- leaving ---

void MatchConnection::TryExitGame() {
  if (match->End().HasBegun()) {
    // The end screens have buttons that lead out. After "Play again", only the question about an unfinished match leads out, and another
    // dialog may have replaced it. So the exit button must work then.
    if (match->End().PlayAgainBegan()) DisconnectAndExitGame(true, false);
    return;
  }
  if (!match->CurrentRoom()) {
    // Without a room and without an attempt to enter one, the player must be told what is wrong. A match on this device alone is an
    // exception, because it gets its room in the next frame.
    if (!way.isOpen && !isLeaving && !match->IsOffline()) ShowPresentProblem();
    return;
  }
  ShowInfoDialog(Texts::DefaultQuitTitle, GameData::Match().paidCoins > 0 ? Texts::DefaultQuitDescription : Texts::RoomQuitDescription,
                 Texts::DefaultQuitOkButton,
                 {this,
                  [this] {
                    match->Analytics().SendQuitActionEvent(AnalyticEvents::ParametersValue::Stay);
                    HideInfoDialog();
                  }},
                 Texts::DefaultQuitCancelButton,
                 {this,
                  [this] {
                    match->Analytics().SendQuitActionEvent(AnalyticEvents::ParametersValue::Quit);
                    TryLeaveRoom();
                  }},
                 true);
}

void MatchConnection::TryLeaveRoom() {
  if (match->CurrentRoom()) {
    LeavePresentRoom();
  } else if (way.isOpen && IsReturning()) {
    ownerIsTryingToLeave = true;  // the device tells the room when it is back there
    HideInfoDialog();
  } else if (!match->End().HasBegun()) {
    ShowPresentProblem();
  }
  match->Analytics().SendMultiplayerSessionLeftEvent();
}

void MatchConnection::LeavePresentRoom() {
  const auto room = match->CurrentRoom();
  if (!room->GameStarted() || !match->OwnerPlayer()) return DisconnectAndExitGame(false, false);
  ownerIsTryingToLeave = true;
  room->LeftGame(match->OwnerPlayer()->ActorNumber);
  if (!match->End().HasBegun()) AwaitPlace().RunWithoutAwait();
}

Task<> MatchConnection::AwaitPlace() {
  HideInfoDialog();  // the dialog's button "Stay" no longer works
  DialogManager::Instance()->Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
  Task<> waiting = Delay(LongestWaitForPlace);
  co_await waiting;
  if (IsDestroyed() || match->End().HasBegun()) co_return;
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
  if (const auto room = match->CurrentRoom()) room->StopWaitingForPlaces();
}

Task<> MatchConnection::SetUpPlayerBeforeLeft() {
  if (auto manager = match->NetworkGameManager()) {
    if (match->OwnerPlayer()) manager->RemovePlayerTokensIfNecessary(match->OwnerPlayer()->SlotIndex);
    Task<> hiding = manager->RemoveRoomFromLobbyListIfNecessary();
    co_await hiding;
  }
  if (!IsDestroyed()) ForgetUnfinishedMatch();
}

void MatchConnection::ForgetUnfinishedMatch() { UnfinishedMatch::Forget(match->IsOffline()); }

Task<> MatchConnection::Disconnect(bool becomeInactive) {
  EndAttempt();
  way.isOpen = false;
  PreferenceManager::SetLastGamePassedView(EGameplayView::None);
  if (!becomeInactive) {
    Task<> cleaning = SetUpPlayerBeforeLeft();
    co_await cleaning;
    DataManager::Instance()->SaveUserData();
  }
  if (auto manager = LudoGameController::NetworkGameManager()) {
    Task<> leaving = manager->LeaveMultiplayerGame(becomeInactive);
    co_await leaving;
  }
  if (IsDestroyed()) co_return;
  SceneCoroutineRunner::Instance()->StopAllRoutines();
  if (Runner().ConnectedToMaster()) {
    Task<bool> disconnecting = Runner().DisconnectFromMaster();
    co_await disconnecting;
  }
  if (IsDestroyed()) co_return;
  // Unsubscribe at once. The runner reports the session's shutdown next, and the match would take it for a problem.
  UnsubscribeFromMultiplayerEvents();
  if (NetworkChatRunner& chat = NetworkChatService::Instance()->NetworkChatRunner(); chat.ConnectedToMaster()) {
    Task<bool> disconnecting = chat.DisconnectFromMaster();
    co_await disconnecting;
  }
  if (IsDestroyed()) co_return;
  match->Chat().UnsubscribeFromChatEvents();
  for (LudoPlayer* seat : match->LudoPlayers()) seat->ClearPlayer();
  match->Tutorial().CompleteTutorialIfNecessary();
}

void MatchConnection::DisconnectAndExitGame(bool becomeInactive, bool backToLobby) { Leave(becomeInactive, backToLobby).RunWithoutAwait(); }

Task<> MatchConnection::Leave(bool becomeInactive, bool backToLobby) {
  isLeaving = true;
  Task<> disconnecting = Disconnect(becomeInactive);
  co_await disconnecting;
  if (IsDestroyed()) co_return;
  if (match->IsTutorialGame()) DataManager::Instance()->ResetGameModeToDefault();
  match->ExitGame("MainScreen", backToLobby);
}

}  // namespace ludo
