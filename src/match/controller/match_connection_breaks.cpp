#include <algorithm>
#include <array>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "data/data_manager.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "net/backend/request_manager.h"
#include "net/rooms/network_game_service.h"
#include "platform/base/random.h"
#include "platform/loop/time.h"
#include "services/util/util.h"

// Handles what keeps a device from its match: attempts that lead nowhere, lost connections and refusals. Also tells the player about them.

namespace ludo {

using Texts = LocalizationService;

// --- while the player waits ---

void MatchConnection::BeginWay(Way::Kind kind) {
  if (!way.isOpen) way = {.isOpen = true};
  way.kind = kind;
}

void MatchConnection::EndWay() {
  way.isOpen = false;
  HideProblem();
}

void MatchConnection::EndAttempt() {
  currentAttempt++;
  way.nextTry = 0;
}

// The pause is partly random. Otherwise, after a failure of the server, all its players would come back at the same moment.
void MatchConnection::TryAgainLater() {
  BeginWay(way.kind);
  constexpr double shortest = ReconnectionWaitTimeInMilliseconds / 1000.0;
  way.nextTry = Time::UnscaledNow() + std::clamp(way.seconds / 5, shortest, LongestPause) * Random::Float(0.7F, 1.3F);
}

void MatchConnection::TryAgainNow() {
  way.seconds = 0;
  if (way.isOpen && way.nextTry > 0) EnterRoomAgain();
}

// While an attempt runs, the player sees a dialog without a button. The service or the room's master may never answer, so this ends an
// attempt that makes no progress for too long.
void MatchConnection::OnUpdate() {
  using enum Way::Progress;
  if (!way.isOpen) return;
  if (Runner().ConnectedToMaster()) isServiceSilent = false;
  const bool hadNetwork = std::exchange(hasNetwork, Util::IsInternetReachable());
  if (hasNetwork && !hadNetwork) TryAgainNow();
  // Ask for the room first, because `HasSeat` stays true for a moment after the device has lost the room.
  const Way::Progress now = !Runner().InRoom() ? Outside : match->IsGameStarted() ? Started : match->HasSeat() ? Seated : InRoom;
  const bool waitsForFriends = now == Seated && match->IsPlayWithFriends();
  if (now == Started || waitsForFriends) return EndWay();
  if (std::exchange(way.progress, now) != now) way.secondsWithoutProgress = 0;
  way.seconds += Time::Delta();
  if (IsReturning() && way.seconds > (hasNetwork ? LongestSilence : LongestSilenceOffline)) ShowPresentProblem();
  if (way.nextTry > 0 && Time::UnscaledNow() >= way.nextTry) return EnterRoomAgain();
  if (way.nextTry > 0 && IsReturning()) return;
  way.secondsWithoutProgress += Time::Delta();
  const float limit = now == Seated   ? static_cast<float>(DataManager::Instance()->CountDownTime) + LongestWaitForSeat
                      : now == InRoom ? LongestWaitForSeat
                                      : LongestWaitForRoom;
  const bool isSearchTooLong = !IsReturning() && now < Seated && way.seconds > LongestSearch;
  if (way.secondsWithoutProgress > limit || isSearchTooLong) GiveUpEntering().RunWithoutAwait();
}

Task<> MatchConnection::GiveUpEntering() {
  EndAttempt();
  way.isOpen = false;
  const bool isOtherRoomBetter = way.progress > Way::Progress::Outside && !IsReturning() && !match->IsPlayWithFriends();
  // The next attempt makes a new connection. Don't listen to the old one any more, because its last events would disturb that attempt.
  UnsubscribeFromMultiplayerEvents();
  match->Chat().LeaveChat();
  if (Runner().InRoom()) {
    Task<size_t> leaving = WhenAny({WithoutValue(Runner().LeaveRoom(IsReturning())), Delay(1)});
    co_await leaving;
  }
  if (!IsDestroyed() && Runner().ConnectedToMaster()) {
    Task<bool> disconnecting = Runner().DisconnectFromMaster();
    co_await disconnecting;
  }
  Task<> nextFrame = Yield();
  co_await nextFrame;
  if (IsDestroyed() || isLeaving || Scenes::IsLoadRequested()) co_return;
  SubscribeToMultiplayerEvents();
  if (IsReturning())
    TryAgainLater();
  else if (isOtherRoomBetter && !std::exchange(searchesAlone, true))
    EnterRoomAgain();
  else
    ShowPresentProblem();
}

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
  // This overlay covers a match that the player has quit. The end screens now come only when the device is back in the room.
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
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

// Whether another attempt can succeed. In a search it can when the connection broke or never came about, or when the service had too much
// to do. In a return it always can, unless the versions don't fit, or another device of the player has taken the seat.
bool MayPass(EDisconnectionReason reason) {
  using enum EDisconnectionReason;
  constexpr std::array passing = {Exception,    ServerTimeout, ExceptionOnConnect, DnsExceptionOnConnect, CustomAuthenticationFailed,
                                  MaxCcuReached};
  constexpr std::array lasting = {GameTooOld, ServiceTooOld, DisconnectByServerLogic};
  const auto isOneOf = [&](const auto& reasons) { return std::ranges::find(reasons, reason) != reasons.end(); };
  return DataManager::Instance()->userData->HasUncompleteGame() ? !isOneOf(lasting) : isOneOf(passing);
}

}  // namespace

// The device tries again by itself when it was on its way into a room, or has a match to return to.
void MatchConnection::HandleSessionShutdown(EDisconnectionReason reason) {
  if (reason == EDisconnectionReason::None) return;
  if (reason == EDisconnectionReason::InvalidAuthentication && way.isOpen && !std::exchange(way.isIntroduced, true))
    return IntroducePlayer().RunWithoutAwait();
  if (MayPass(reason)) {
    match->Chat().MakeChatUninteractable();
    if (way.isOpen) return TryAgainLater();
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
  // The player may have been opened on another device. The backend's answer to this save tells whether that is so.
  if (reason == EDisconnectionReason::DisconnectByServerLogic) DataManager::Instance()->SaveUserData();
  const bool hasMatch = DataManager::Instance()->userData->HasUncompleteGame();
  way.isOpen = false;
  ShowPresentProblem(reason == EDisconnectionReason::GameTooOld      ? Localize::GetText("!!GAME_TOO_OLD")
                     : reason == EDisconnectionReason::ServiceTooOld ? Localize::GetText("!!SERVICE_TOO_OLD")
                     : hasMatch                                      ? Texts::DefaultDescription
                                                                     : "");
}

void MatchConnection::ShowPresentProblem(const std::string& cause) {
  if (match->End().HasBegun() && Util::IsInternetReachable()) return;
  if (!cause.empty()) isServiceSilent = false;  // the service has answered with this cause
  EUnexpectedProblemType icon{};
  std::string description, title, okButtonText;
  SetProblemExplanationDialogParameters(icon, description, title, okButtonText);
  if (!cause.empty()) {
    title = Texts::RoomIsFullTitle;
    description = cause;
  }
  if (description == shownProblem) return;
  ShowProblemExplanationDialog(icon, okButtonText, description, title, {this, &MatchConnection::TryToReconnect});
  if (!cause.empty() || !DataManager::Instance()->userData->HasUncompleteGame())
    way.isOpen = false;
  else if (!way.isOpen)
    TryAgainLater();
}

void MatchConnection::HandleFailedToJoin(EFailToJoinReason reason) {
  using Reason = EFailToJoinReason;
  switch (reason) {
    case Reason::FoundActiveJoiner:  // the service hasn't noticed yet that the former connection broke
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
      // On a return this means that the service was killed and has forgotten the player. The other players have begun the match anew.
      IsReturning() ? GiveMatchBack("!!MATCH_IS_LOST") : JoinNewRandomMatch();
      break;
    case Reason::RejoinerNotFound:
    case Reason::GameDoesNotExist:
    case Reason::GameWasRemoved:
    case Reason::GameIdAlreadyExists:
      // After a search, look for another room, because the player has agreed to the stake. A returning player has agreed to no new match.
      IsReturning() ? TellThatMatchIsOver() : JoinNewRandomMatch();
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
      return IsReturning() ? TellThatRoomIsGone() : TakeOwnSeatAgain();
    case Reason::GameIdAlreadyExists:
      return TryAnotherCode();
    case Reason::GameUndecided:
      return IsReturning() ? GiveMatchBack("!!MATCH_IS_LOST") : TellThatRoomIsGone();
    case Reason::RoomOfNewerVersion:
    case Reason::RoomOfOlderVersion:
      if (IsReturning()) return GiveMatchBack("!!MATCH_OF_OTHER_VERSION");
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

// Called when the player has typed the code of a room in which they still have their seat from before a lost connection.
void MatchConnection::TakeOwnSeatAgain() {
  match->NameTable();
  DataManager::Instance()->userData->SetLastUncompletRoomId(match->MultiplayerMatchStartData()->roomName);
  RejoinMultiplayerGame();
}

// Called when another room already has the drawn code, which can happen because codes are short.
void MatchConnection::TryAnotherCode() { ++takenCodes < MostTakenCodes ? CreateMultiplayerGame() : ShowPresentProblem(); }

// --- what the player is told ---

void MatchConnection::TellThatMatchIsOver() {
  const bool isShown = match->End().HasBegun();
  // The service has lost this match before its end, so the player gets back what it has cost.
  if (HasServiceLostMatch() && !isShown) return GiveMatchBack("!!MATCH_IS_LOST");
  ForgetUnfinishedMatch();
  if (!isShown) TellAndExit(Texts::UnexpectedError, Texts::RoomNotFoundDescription);
}

bool MatchConnection::HasServiceLostMatch() const {
  const auto start = match->MultiplayerMatchStartData();
  const std::string& now = Runner().ServiceMemory();
  return start && !start->memory.empty() && !now.empty() && start->memory != now;
}

void MatchConnection::GiveMatchBack(std::string_view textKey) {
  match->NameTable();
  UnfinishedMatch::GiveBack();
  TellAndExit(Texts::RoomIsFullTitle, Localize::GetText(textKey));
}

void MatchConnection::TellAndExit(const std::string& title, const std::string& description) {
  way.isOpen = false;
  ShowProblemExplanationDialog(EUnexpectedProblemType::UnexpectedError, Texts::Ok, description, title,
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
  shownProblem = description;
  // The second button leads to the lobby, from where the player can return to the match later, or else to a match with bots.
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
         if (std::exchange(shownProblem, "").empty()) return;  // the device itself has closed the dialog
         if (!*isForLater) return onHideHandler();
         offersBots ? GoToMatchWithBots() : GoToLobbyForNow();
       }});
}

void MatchConnection::HideProblem() {
  if (!std::exchange(shownProblem, "").empty()) DialogManager::Instance()->Hide<ProblemExplanationDialog>();
}

void MatchConnection::TryToReconnect() {
  if (!DataManager::Instance()->userData->HasUncompleteGame()) return BackToLobby();
  way.isOpen ? TryAgainNow() : EnterRoomAgain();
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
  EndWay();
  DialogManager::Instance()->Hide<EstimatedTimeDialog>();
  match->HideWaitForPlayersDialog();  // the dialog's button could still start the match
  ShowInfoDialog(title, description, Texts::Ok, {this, &MatchConnection::BackToLobby}, "", nullptr, false);
}

}  // namespace ludo
