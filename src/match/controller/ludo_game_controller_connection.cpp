/*
 * Decides what follows when a match's connection breaks, cannot be joined or is given up. Shutdown
 * and failed-join events go to one of two sets of handlers, depending on whether a friends' room
 * is still waiting to start, and lead to a rejoin, a new random match or a dialog that leads on.
 * Deliberate exits run through Disconnect, which leaves the room, drops the game and chat
 * connections and then empties the seats; ExitGame clears the board before the scene changes. The
 * exits are coroutines, so they test IsDestroyed after waits, during which the scene may have
 * ended.
 */
#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "core/ui/info_dialog.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "net/chat/network_chat_service.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/localisation/localization_service.h"

// What happens when the connection is lost, and the ways out of a match.

namespace ludo {

using Texts = LocalizationService;

// --- the session's events ---

void LudoGameController::MultiplayerSessionPause() { SendMultiplayerSessionPausedEvent(); }

void LudoGameController::MultiplayerSessionRestart(bool disconnected) {
  // Does nothing unless there is a room and its code dialog is open, so a restart in the middle of
  // a match needs no test here.
  if (!disconnected) UpdateWaitForPlayersDialog();
  SendMultiplayerSessionRestartedEvent(disconnected);
}

void LudoGameController::MultiplayerSessionEnd() {
  SendMultiplayerSessionEndedEvent(reconnectingForAnalytics);
  LeaveChat();
  HideBanner();
}

void LudoGameController::MultiplayerSessionShutdown(EDisconnectionReason reason) {
  // None marks a shutdown that is no problem: it is not counted, and both handlers return at once
  // on it.
  if (reason != EDisconnectionReason::None) currentAttempt++;
  if (IsPlayWithFriends() && !IsGameStarted())
    HandleSessionShutdownFriendRoom(reason);
  else
    HandleSessionShutdown(reason);
}

void LudoGameController::MultiplayerSessionFailedToJoin(EFailToJoinReason reason) {
  currentAttempt++;
  if (IsPlayWithFriends() && !IsGameStarted())
    HandleFailedToJoinFriendRoom(reason);
  else
    HandleFailedToJoin(reason);
}

namespace {

// A connection that broke, as opposed to one that was ended.
bool IsBroken(EDisconnectionReason reason) {
  return reason == EDisconnectionReason::Exception || reason == EDisconnectionReason::ServerTimeout;
}

}  // namespace

// A broken connection with a stored unfinished match goes straight into a rejoin, with no dialog
// and no disconnect event. A broken one without such a match falls through and is reported, like
// the remaining reasons, but its chat has been made uninteractable by then.
void LudoGameController::HandleSessionShutdown(EDisconnectionReason reason) {
  if (reason == EDisconnectionReason::None) return;
  if (IsBroken(reason)) {
    MakeChatUninteractable();
    if (DataManager::Instance()->userData->HasUncompleteGame()) {
      HideChatMessageBubbles();
      RejoinMultiplayerGame(0);
      return;
    }
  }
  ReportShutdown(reason);
}

// Differs from HandleSessionShutdown in two ways: a break without a stored match shows the problem
// without sending the disconnect event, and the dialog with the room code is closed before a
// rejoin, because the match has not started and it may still be open.
void LudoGameController::HandleSessionShutdownFriendRoom(EDisconnectionReason reason) {
  if (reason == EDisconnectionReason::None) return;
  if (!IsBroken(reason)) {
    ReportShutdown(reason);
    return;
  }
  MakeChatUninteractable();
  if (!DataManager::Instance()->userData->HasUncompleteGame()) {
    ShowPresentProblem();  // there is nothing to return to, and no other way out of the dialog that waits
    return;
  }
  HideChatMessageBubbles();
  HideWaitForPlayersDialog();
  RejoinMultiplayerGame(0);
}

void LudoGameController::ReportShutdown(EDisconnectionReason reason) {
  // Sent before the dialog is considered, so the event goes out even when ShowPresentProblem stays
  // silent.
  SendMultiplayerSessionDisconnectedEvent(reason);
  ShowPresentProblem();
}

void LudoGameController::ShowPresentProblem() {
  // Once the finish view has been shown, a lost session must not cover the results. Only a missing
  // internet connection is still worth telling.
  if (gameFinishViewWasShown && Util::IsInternetReachable()) return;
  EUnexpectedProblemType icon{};
  std::string description, title, okButtonText;
  SetProblemExplanationDialogParameters(icon, description, title, okButtonText);
  // The three texts are all strings and stand in another order here than in the call above, so the
  // compiler would not notice a swap. TryToReconnect looks at the stored match when it is called,
  // not when the dialog opens.
  ShowProblemExplanationDialog(icon, okButtonText, description, title, {this, &LudoGameController::TryToReconnect});
}

void LudoGameController::HandleFailedToJoin(EFailToJoinReason reason) {
  using Reason = EFailToJoinReason;
  // A null description means that no dialog follows, because the case has already acted. Otherwise
  // whenRead holds what happens after the dialog.
  const std::string* description = &Texts::DefaultDescription;
  Callback<void()> whenRead(this, &LudoGameController::TryToReconnect);
  switch (reason) {
    case Reason::FoundActiveJoiner:
      description = nullptr;
      TryToReconnect();
      break;
    // Trying again would not help here, so the dialog leads to the lobby instead of to
    // TryToReconnect.
    case Reason::FoundExcludedUserId:
    case Reason::FoundInactiveJoiner:
      description = &Texts::RoomNotFoundDescription;
      whenRead = {this, &LudoGameController::BackToLobby};
      break;
    // The room cannot be entered any more, so another random match is sought without asking. That
    // path also forgets the stored match.
    case Reason::RejoinerNotFound:
    case Reason::GameDoesNotExist:
    case Reason::GameWasRemoved:
    case Reason::GameClosed:
    case Reason::GameFull:
    case Reason::GameIdAlreadyExists:
      description = nullptr;
      JoinNewRandomMatch();
      break;
    case Reason::PluginReportedError:
      description = &Texts::RejoinUnexpectedErrorDescription;
      break;
    default:
      break;
  }
  // Stands after the switch so that it is sent for every reason, also for those that show no
  // dialog.
  SendMultiplayerSessionJoinFailedEvent(reason, reconnectingForAnalytics);
  if (!description || (gameFinishViewWasShown && Util::IsInternetReachable())) return;
  // The button may promise a retry only if TryToReconnect will really rejoin. PluginReportedError
  // with a stored match gives Retry; without one it gives Ok, and the same callback goes to the
  // lobby. FoundInactiveJoiner gives Ok in both cases, since its callback is BackToLobby.
  const bool isRetry =
      DataManager::Instance()->userData->HasUncompleteGame() && whenRead == Callback<void()>(this, &LudoGameController::TryToReconnect);
  ShowProblemExplanationDialog(EUnexpectedProblemType::UnexpectedError, isRetry ? Texts::Retry : Texts::Ok, *description,
                               Texts::UnexpectedError, whenRead);
}

// The reason changes only the text; each way ends in the lobby once the player confirms.
void LudoGameController::HandleFailedToJoinFriendRoom(EFailToJoinReason reason) {
  if (reason == EFailToJoinReason::GameClosed || reason == EFailToJoinReason::GameFull)
    ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Texts::RoomIsFullDescription);
  else
    ShowPlayWithFriendsErrorDialog(Texts::RoomNotAvailableTitle, Texts::RoomNotAvailableDescription);
}

// --- what the player is told ---

void LudoGameController::SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                                               std::string& okButtonText) const {
  // The internet decides icon and title, the stored match decides the button. Offline with a
  // stored match gives the NoInternet texts with Retry; online without one gives
  // NotInGameDefaultDescription with Ok.
  const bool isReachable = Util::IsInternetReachable(), hasMatch = DataManager::Instance()->userData->HasUncompleteGame();
  icon = isReachable ? EUnexpectedProblemType::UnexpectedError : EUnexpectedProblemType::NoInternet;
  title = isReachable ? Texts::UnexpectedError : Texts::NoInternet;
  description = !isReachable ? Texts::NoInternetDescription : hasMatch ? Texts::DefaultDescription : Texts::NotInGameDefaultDescription;
  okButtonText = hasMatch ? Texts::Retry : Texts::Ok;
}

void LudoGameController::ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText,
                                                      const std::string& description, const std::string& title,
                                                      Callback<void()> onHideHandler) {
  DialogManager::Instance()->Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters(title, description, type, buttonText, nullptr), std::move(onHideHandler));
}

void LudoGameController::ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                                        Callback<void()> okButtonHandler, const std::string& cancelButtonText,
                                        Callback<void()> cancelButtonHandler, bool hideOnOutsideTap) {
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(labelText, description, okButtonText,
                                                                              std::move(okButtonHandler), cancelButtonText,
                                                                              std::move(cancelButtonHandler), hideOnOutsideTap));
}

void LudoGameController::HideInfoDialog() { DialogManager::Instance()->Hide<InfoDialog>(); }

void LudoGameController::ShowPlayWithFriendsErrorDialog(const std::string& title, const std::string& description) {
  DialogManager::Instance()->Hide<EstimatedTimeDialog>();
  // With no cancel handler and no closing by a tap outside, Ok is the way on, and it leads to
  // BackToLobby.
  ShowInfoDialog(title, description, Texts::Ok, {this, &LudoGameController::BackToLobby}, "", nullptr, false);
}

// --- trying again ---

void LudoGameController::TryToReconnect() {
  if (DataManager::Instance()->userData->HasUncompleteGame())
    RejoinMultiplayerGame(ReconnectionWaitTimeInMilliseconds);
  else
    BackToLobby();
}

// Leaves for good, so the stored match is forgotten on the way.
void LudoGameController::BackToLobby() { DisconnectAndExitGame(false, !IsPlayWithFriends()); }

void LudoGameController::JoinNewRandomMatch() { LeaveForRandomMatch().RunWithoutAwait(); }

Task<> LudoGameController::LeaveForRandomMatch() {
  Task<> cleaning = SetUpPlayerBeforeLeft();
  co_await cleaning;
  if (IsDestroyed()) co_return;
  // The old match is forgotten by now, so the player needs the full price of a new one. With a
  // price of 100, 100 coins are enough and 99 are not.
  if (DataManager::Instance()->userData->coins < GameData::GetGamePrice()) {
    Task<> disconnecting = Disconnect(false);
    co_await disconnecting;
    if (!IsDestroyed()) NotEnoughCoin();
    co_return;
  }
  // Seats, tokens and panels of a match that was shown here would stay in the next one.
  if (std::ranges::any_of(LudoPlayers(), &LudoPlayer::IsInitialized))
    ExitGame("Ludo", false);
  else
    JoinRandomMultiplayerGame();
}

// The match has begun before the master heard of this player. It costs them nothing and counts for nothing.
Task<> LudoGameController::LeaveWithoutSeat() {
  // Leaves only the room and keeps the connection to the master. The stored match is forgotten
  // later, since all three branches end in SetUpPlayerBeforeLeft.
  Task<> leaving = NetworkGameManager()->LeaveMultiplayerGame(false);
  co_await leaving;
  if (IsDestroyed()) co_return;
  if (IsPlayWithFriends())
    ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Texts::RoomIsFullDescription);
  else if (IsOffline())
    BackToLobby();  // the stored match is another player's
  else
    JoinNewRandomMatch();
}

// --- leaving ---

void LudoGameController::TryExitGame() {
  if (!CurrentRoom()) return;
  // The roles of the buttons are turned round: the ok button means staying and the cancel button
  // means quitting. Keep texts, handlers and analytics values together when changing one of them.
  ShowInfoDialog(Texts::DefaultQuitTitle,
                 IsPlayWithFriends() || IsPlayWithBots() ? Texts::RoomQuitDescription : Texts::DefaultQuitDescription,
                 Texts::DefaultQuitOkButton,
                 {this,
                  [this] {
                    SendQuitActionEvent(AnalyticEvents::ParametersValue::Stay);
                    HideInfoDialog();
                  }},
                 Texts::DefaultQuitCancelButton,
                 {this,
                  [this] {
                    SendQuitActionEvent(AnalyticEvents::ParametersValue::Quit);
                    TryLeaveRoom();
                  }},
                 true);
}

void LudoGameController::TryLeaveRoom() {
  auto room = CurrentRoom();
  if (room && room->GameStarted() && ownerPlayer) {
    // Set before LeftGame, so that code running inside that call can already see it. No disconnect
    // is started in this branch, unlike the next one.
    ownerIsTryingToLeave = true;
    room->LeftGame(ownerPlayer->ActorNumber);
  } else if (room) {
    DisconnectAndExitGame(false, false);
  } else if (!gameFinishViewWasShown) {
    ShowPresentProblem();
  }
  SendMultiplayerSessionLeftEvent(gameIsAlreadyStartedForAnalytics);
}

// The tokens and the lobby listing are dealt with first, while the room can still be reached. If
// the scene ends during the wait, the stored match is not forgotten here; a caller that cannot
// accept this must call ForgetUnfinishedMatch beforehand, as ConfirmExitGame does.
Task<> LudoGameController::SetUpPlayerBeforeLeft() {
  if (auto manager = NetworkGameManager()) {
    if (ownerPlayer) manager->RemovePlayerTokensIfNecessary(ownerPlayer->SlotIndex);
    Task<> hiding = manager->RemoveRoomFromLobbyListIfNecessary();
    co_await hiding;
  }
  if (!IsDestroyed()) ForgetUnfinishedMatch();
}

void LudoGameController::ForgetUnfinishedMatch() {
  PreferenceManager::SetLastMatchState(std::nullopt);
  DataManager::Instance()->userData->SetLastUncompletRoomId("");
}

// With becomeInactive the cleaning is skipped and the stored match remains, so it can be rejoined.
// Without it the player is removed for good and the user data is saved before the room is left.
Task<> LudoGameController::Disconnect(bool becomeInactive) {
  currentAttempt++;
  // ConfirmExitGame reads this mark to skip views; left as it is, it would cut short the end of
  // the next match.
  PreferenceManager::SetLastGamePassedView(EGameplayView::None);
  if (!becomeInactive) {
    Task<> cleaning = SetUpPlayerBeforeLeft();
    co_await cleaning;
    DataManager::Instance()->SaveUserData();
  }
  if (auto manager = NetworkGameManager()) {
    Task<> leaving = manager->LeaveMultiplayerGame(becomeInactive);
    co_await leaving;
  }
  if (IsDestroyed()) co_return;
  // Stopped before the seats are emptied below, so that no routine run there goes on with a seat
  // that has lost its player.
  SceneCoroutineRunner::Instance()->StopAllRoutines();
  if (Runner().ConnectedToMaster()) {
    Task<bool> disconnecting = Runner().DisconnectFromMaster();
    co_await disconnecting;
  }
  // Inside the answer, before the runner tells of the shutdown, which is no problem here.
  UnsubscribeFromMultiplayerEvents();
  if (IsDestroyed()) co_return;
  if (NetworkChatRunner& chat = NetworkChatService::Instance()->NetworkChatRunner(); chat.ConnectedToMaster()) {
    Task<bool> disconnecting = chat.DisconnectFromMaster();
    co_await disconnecting;
  }
  // Done whether or not the chat was still connected, since it may have dropped earlier with the
  // handlers still attached.
  UnsubscribeFromChatEvents();
  if (IsDestroyed()) co_return;
  for (LudoPlayer* seat : LudoPlayers()) seat->ClearPlayer();
  CompleteTutorialIfNecessary();
}

void LudoGameController::DisconnectAndExitGame(bool becomeInactive, bool backToLobby) {
  Leave(becomeInactive, backToLobby).RunWithoutAwait();
}

Task<> LudoGameController::Leave(bool becomeInactive, bool backToLobby) {
  // Set before the first wait, so that it holds during the whole disconnect.
  isLeaving = true;
  Task<> disconnecting = Disconnect(becomeInactive);
  co_await disconnecting;
  if (IsDestroyed()) co_return;
  if (IsTutorialGame()) DataManager::Instance()->ResetGameModeToDefault();
  ExitGame("MainScreen", backToLobby);
}

void LudoGameController::ExitGame(const std::string& sceneName, bool returnToLobby) {
  // Must come before the base class changes the scene, while seats and board can still be reached.
  ClearBoardAndUI();
  GameController::ExitGame(sceneName, returnToLobby);
}

void LudoGameController::ClearBoardAndUI() {
  HideBoardChest();
  for (LudoPlayer* seat : LudoPlayers()) seat->Remove();
  // The logic may not exist yet if the player leaves before the match was set up.
  if (LudoGameLogic()) LudoGameLogic()->RemoveFunctionalTilesFromBoard();
}

}  // namespace ludo
