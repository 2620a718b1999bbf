#include <algorithm>
#include <array>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/managers/startup_service.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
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
#include "match_ui/wait/estimated_time_dialog.h"
#include "net/backend/request_manager.h"
#include "net/chat/network_chat_service.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

// What happens when the connection is lost, and the ways out of a match.

namespace ludo {

using Texts = LocalizationService;

// --- the session's events ---

void MatchConnection::MultiplayerSessionPause() { match->Analytics().SendMultiplayerSessionPausedEvent(); }

void MatchConnection::MultiplayerSessionRestart(bool disconnected) {
  if (!disconnected) {
    match->UpdateWaitForPlayersDialog();
    match->NoteAbsence();
  }
  TryAgainNow();
  match->Analytics().SendMultiplayerSessionRestartedEvent(disconnected);
}

void MatchConnection::MultiplayerSessionEnd() {
  match->Analytics().SendMultiplayerSessionEndedEvent();
  match->Chat().LeaveChat();
  match->HideBanner();
}

void MatchConnection::MultiplayerSessionShutdown(EDisconnectionReason reason) {
  if (reason != EDisconnectionReason::None) EndAttempt();
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();  // what it waited for is now the way back's to bring
  if (match->IsPlayWithFriends() && !match->HasBegun())
    HandleSessionShutdownFriendRoom(reason);
  else
    HandleSessionShutdown(reason);
}

void MatchConnection::MultiplayerSessionFailedToJoin(EFailToJoinReason reason) {
  EndAttempt();
  if (match->IsPlayWithFriends() && !match->HasBegun())
    HandleFailedToJoinFriendRoom(reason);
  else
    HandleFailedToJoin(reason);
}

namespace {

// A search may lead further in a moment when the line broke or never came about, or when the service has too much to do. The way back to a
// match may always do so, unless the versions don't fit, or another device of the player has taken the seat.
bool MayPass(EDisconnectionReason reason) {
  using enum EDisconnectionReason;
  constexpr std::array passing = {Exception,    ServerTimeout, ExceptionOnConnect, DnsExceptionOnConnect, CustomAuthenticationFailed,
                                  MaxCcuReached};
  constexpr std::array lasting = {GameTooOld, ServiceTooOld, DisconnectByServerLogic};
  const auto isOneOf = [&](const auto& reasons) { return std::ranges::find(reasons, reason) != reasons.end(); };
  return DataManager::Instance()->userData->HasUncompleteGame() ? !isOneOf(lasting) : isOneOf(passing);
}

}  // namespace

// A device that was on the way into a room, or has a match to go back to, tries again by itself.
void MatchConnection::HandleSessionShutdown(EDisconnectionReason reason) {
  if (reason == EDisconnectionReason::None) return;
  if (reason == EDisconnectionReason::InvalidAuthentication && isEntering && !std::exchange(isIntroduced, true))
    return IntroducePlayer().RunWithoutAwait();
  if (MayPass(reason)) {
    match->Chat().MakeChatUninteractable();
    if (isEntering) return TryAgainLater();
    if (DataManager::Instance()->userData->HasUncompleteGame()) {
      match->Chat().HideChatMessageBubbles();
      return EnterRoomAgain();
    }
  }
  ReportShutdown(reason);
}

Task<> MatchConnection::IntroducePlayer() {
  const int attempt = currentAttempt;
  Task<> saving = RequestManager::SaveUserDataAsync();
  co_await saving;
  if (!IsSuperseded(attempt)) EnterRoomAgain();
}

void MatchConnection::HandleSessionShutdownFriendRoom(EDisconnectionReason reason) {
  if (MayPass(reason)) match->HideWaitForPlayersDialog();
  HandleSessionShutdown(reason);
}

void MatchConnection::ReportShutdown(EDisconnectionReason reason) {
  match->Analytics().SendMultiplayerSessionDisconnectedEvent(reason);
  // Perhaps another device has opened the account. The backend's answer tells.
  if (reason == EDisconnectionReason::DisconnectByServerLogic) DataManager::Instance()->SaveUserData();
  const bool hasMatch = DataManager::Instance()->userData->HasUncompleteGame();
  isEntering = false;
  ShowPresentProblem(reason == EDisconnectionReason::GameTooOld      ? Localize::GetText("!!GAME_TOO_OLD")
                     : reason == EDisconnectionReason::ServiceTooOld ? Localize::GetText("!!SERVICE_TOO_OLD")
                     : hasMatch                                      ? Texts::DefaultDescription
                                                                     : "");
}

void MatchConnection::ShowPresentProblem(const std::string& cause) {
  if (match->End().HasBegun() && Util::IsInternetReachable()) return;
  if (!cause.empty()) isServiceSilent = false;  // the service itself has said why
  EUnexpectedProblemType icon{};
  std::string description, title, okButtonText;
  SetProblemExplanationDialogParameters(icon, description, title, okButtonText);
  if (!cause.empty()) {
    title = Texts::RoomIsFullTitle;
    description = cause;
  }
  if (description == shownProblem) return;
  const bool wasEntering = isEntering;
  ShowProblemExplanationDialog(icon, okButtonText, description, title, {this, &MatchConnection::TryToReconnect});
  if (!cause.empty() || !DataManager::Instance()->userData->HasUncompleteGame()) return;
  isEntering = wasEntering;
  if (!isEntering) TryAgainLater();
}

void MatchConnection::HandleFailedToJoin(EFailToJoinReason reason) {
  using Reason = EFailToJoinReason;
  switch (reason) {
    case Reason::FoundActiveJoiner:  // the service still holds the line that broke
      TryAgainLater();
      break;
    case Reason::FoundExcludedUserId:
    case Reason::FoundInactiveJoiner:
      TellThatMatchIsOver();
      break;
    case Reason::RoomOfNewerVersion:
    case Reason::RoomOfOlderVersion:
      GiveMatchBack("!!MATCH_OF_OTHER_VERSION");
      break;
    case Reason::GameUndecided:
      GiveMatchBack("!!MATCH_IS_LOST");
      break;
    case Reason::GameClosed:
    case Reason::GameFull:
      // Only a service that was killed forgets a player. The match has begun anew without them.
      isReturning ? GiveMatchBack("!!MATCH_IS_LOST") : JoinNewRandomMatch();
      break;
    case Reason::RejoinerNotFound:
    case Reason::GameDoesNotExist:
    case Reason::GameWasRemoved:
    case Reason::GameIdAlreadyExists:
      // A search goes on for the stake that was tapped. Who comes back has agreed to none.
      isReturning ? TellThatMatchIsOver() : JoinNewRandomMatch();
      break;
    default:
      HandleUnexplainedRefusal();
  }
  match->Analytics().SendMultiplayerSessionJoinFailedEvent(reason);
}

void MatchConnection::HandleUnexplainedRefusal() {
  DataManager::Instance()->userData->HasUncompleteGame() ? TryAgainLater() : ShowPresentProblem();
}

void MatchConnection::HandleFailedToJoinFriendRoom(EFailToJoinReason reason) {
  using Reason = EFailToJoinReason;
  switch (reason) {
    case Reason::FoundActiveJoiner:
      return TryAgainLater();
    case Reason::FoundInactiveJoiner:
      return isReturning ? TellThatRoomIsGone() : TakeOwnSeatAgain();
    case Reason::GameIdAlreadyExists:
      return TryAnotherCode();
    case Reason::GameUndecided:
      return isReturning ? GiveMatchBack("!!MATCH_IS_LOST") : TellThatRoomIsGone();
    case Reason::RoomOfNewerVersion:
    case Reason::RoomOfOlderVersion:
      if (isReturning) return GiveMatchBack("!!MATCH_OF_OTHER_VERSION");
      return ShowPlayWithFriendsErrorDialog(
          Texts::RoomIsFullTitle,
          Localize::GetText(reason == Reason::RoomOfNewerVersion ? "!!OTHER_VERSION_DESCRIPTION" : "!!FRIENDS_GAME_TOO_OLD"));
    case Reason::GameClosed:
    case Reason::GameFull:
      return ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Texts::RoomIsFullDescription);
    case Reason::Unknown:
    case Reason::PeerAlreadyJoined:
    case Reason::PluginReportedError:
      return HandleUnexplainedRefusal();
    default:
      return TellThatRoomIsGone();
  }
}

// The code is that of a room in which this player has a seat, from before the connection broke.
void MatchConnection::TakeOwnSeatAgain() {
  match->NameTable();
  DataManager::Instance()->userData->SetLastUncompletRoomId(match->MultiplayerMatchStartData()->roomName);
  RejoinMultiplayerGame();
}

// Codes are short, so others may well have a room of the one that was drawn.
void MatchConnection::TryAnotherCode() { ++takenCodes < MostTakenCodes ? CreateMultiplayerGame() : ShowPresentProblem(); }

// --- what the player is told ---

void MatchConnection::TellThatMatchIsOver() {
  const bool isShown = match->End().HasBegun();
  // Then no player has won it.
  if (HasServiceLostMatch() && !isShown) return GiveMatchBack("!!MATCH_IS_LOST");
  ForgetUnfinishedMatch();
  if (isShown) return;
  ShowProblemExplanationDialog(EUnexpectedProblemType::UnexpectedError, Texts::Ok, Texts::RoomNotFoundDescription, Texts::UnexpectedError,
                               {this, [this] { DisconnectAndExitGame(false, false); }});
}

bool MatchConnection::HasServiceLostMatch() const {
  const auto start = match->MultiplayerMatchStartData();
  const std::string& now = Runner().ServiceMemory();
  return start && !start->memory.empty() && !now.empty() && start->memory != now;
}

void MatchConnection::GiveMatchBack(std::string_view textKey) {
  match->NameTable();
  UnfinishedMatch::GiveBack();
  ShowProblemExplanationDialog(EUnexpectedProblemType::UnexpectedError, Texts::Ok, Localize::GetText(textKey), Texts::RoomIsFullTitle,
                               {this, [this] { DisconnectAndExitGame(false, false); }});
}

void MatchConnection::SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                                            std::string& okButtonText) const {
  const bool hasMatch = DataManager::Instance()->userData->HasUncompleteGame();
  const bool isReachable = Util::IsInternetReachable();
  icon = isReachable ? EUnexpectedProblemType::UnexpectedError : EUnexpectedProblemType::NoInternet;
  title = !isReachable      ? Texts::NoInternet
          : hasMatch        ? Texts::Reconnecting
          : isServiceSilent ? Texts::RoomIsFullTitle
                            : Texts::UnexpectedError;
  description = !isReachable      ? Texts::NoInternetDescription
                : hasMatch        ? Localize::GetText("!!MATCH_IS_OUT_OF_REACH")
                : isServiceSilent ? Localize::GetText("!!SERVER_IS_SILENT")
                                  : Texts::NotInGameDefaultDescription;
  okButtonText = hasMatch ? Texts::Retry : Texts::Ok;
}

void MatchConnection::ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText,
                                                   const std::string& description, const std::string& title,
                                                   Callback<void()> onHideHandler) {
  HideProblem();
  isEntering = false;
  shownProblem = description;
  // Who can go back to a match may also do so later.
  const bool hasMatch = DataManager::Instance()->userData->HasUncompleteGame();
  const auto isForLater = std::make_shared<bool>(false);
  const bool offersBots = !hasMatch && (type == EUnexpectedProblemType::NoInternet || isServiceSilent);
  DialogManager::Instance()->Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters(title, description, type, buttonText, nullptr,
                                                    hasMatch     ? Localize::GetText("!!LATER")
                                                    : offersBots ? Texts::PlayWithBots
                                                                 : "",
                                                    [isForLater] { *isForLater = true; }),
      {this, [this, isForLater, offersBots, onHideHandler = std::move(onHideHandler)] {
         if (std::exchange(shownProblem, "").empty()) return;  // it has passed
         if (!*isForLater) return onHideHandler();
         offersBots ? GoToMatchWithBots() : GoToLobbyForNow();
       }});
}

void MatchConnection::HideProblem() {
  if (!std::exchange(shownProblem, "").empty()) DialogManager::Instance()->Hide<ProblemExplanationDialog>();
}

void MatchConnection::ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                                     Callback<void()> okButtonHandler, const std::string& cancelButtonText,
                                     Callback<void()> cancelButtonHandler, bool hideOnOutsideTap) {
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(labelText, description, okButtonText,
                                                                              std::move(okButtonHandler), cancelButtonText,
                                                                              std::move(cancelButtonHandler), hideOnOutsideTap));
}

void MatchConnection::HideInfoDialog() { DialogManager::Instance()->Hide<InfoDialog>(); }

void MatchConnection::TellThatRoomIsGone() {
  ShowPlayWithFriendsErrorDialog(Texts::RoomNotAvailableTitle, Texts::RoomNotAvailableDescription);
}

void MatchConnection::ShowPlayWithFriendsErrorDialog(const std::string& title, const std::string& description) {
  HideProblem();
  isEntering = false;
  DialogManager::Instance()->Hide<EstimatedTimeDialog>();
  match->HideWaitForPlayersDialog();  // from there the player could still start the match
  ShowInfoDialog(title, description, Texts::Ok, {this, &MatchConnection::BackToLobby}, "", nullptr, false);
}

// --- trying again ---

void MatchConnection::TryToReconnect() {
  if (!DataManager::Instance()->userData->HasUncompleteGame()) return BackToLobby();
  isEntering ? TryAgainNow() : EnterRoomAgain();
}

void MatchConnection::GoToMatchWithBots() {
  DataManager::Instance()->userData->playerMode = PlayerModeType::Bots;  // which that view begins with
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
  // Seats, tokens and panels of a match that was shown here would stay in the next one.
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
    BackToLobby();  // the stored match is another player's
  else if (isReturning)
    GiveMatchBack("!!MATCH_IS_LOST");  // it began anew after the service had forgotten them
  else
    JoinNewRandomMatch();
}

// In a search it is a stranger's, who may have written anything there.
Task<> MatchConnection::LeaveRoomOfOtherVersion() {
  Task<> leaving = match->NetworkGameManager()->LeaveMultiplayerGame(false);
  co_await leaving;
  if (IsDestroyed()) co_return;
  if (isReturning)
    GiveMatchBack("!!MATCH_OF_OTHER_VERSION");
  else if (match->IsPlayWithFriends())
    ShowPlayWithFriendsErrorDialog(Texts::RoomIsFullTitle, Localize::GetText("!!OTHER_VERSION_DESCRIPTION"));
  else
    JoinNewRandomMatch();
}

// --- leaving ---

void MatchConnection::TryExitGame() {
  if (match->End().HasBegun()) {
    // The screens of the end lead out of here. After them only a question may be left, which other news can have replaced.
    if (match->End().PlayAgainBegan()) DisconnectAndExitGame(true, false);
    return;
  }
  if (!match->CurrentRoom()) {
    // A room on this device comes with the next frame. Otherwise nothing else would tell the player.
    if (!isEntering && !isLeaving && !match->IsOffline()) ShowPresentProblem();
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
  } else if (isEntering && isReturning) {
    ownerIsTryingToLeave = true;  // the room hears of it once it is reached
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
  HideInfoDialog();  // it is too late to stay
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
  isEntering = false;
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
  // Inside the answer, before the runner tells of the shutdown, which is no problem here.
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
