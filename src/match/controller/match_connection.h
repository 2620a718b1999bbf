#pragma once

#include "data/unfinished_match.h"
#include "platform/base/ordered_map.h"
#include "platform/loop/task.h"
#include "platform/object/component.h"
#include "platform/object/scenes.h"
#include "platform/realtime/rooms_enums.h"

namespace ludo {

class LudoGameController;
class NetworkGameRunner;
enum class EUnexpectedProblemType;

// Brings this device into the room of its match, back into it when the connection breaks, and out to the lobby. It tells the player when
// something goes wrong. The match's controller owns it. Once the session in the room starts, the controller takes over.
//
// The code is in three files: match_connection.cpp enters rooms, `..._breaks.cpp` handles refusals and lost connections, and
// `..._leaving.cpp` leaves the match.
class MatchConnection : public Component {
 public:
  static constexpr char Zero = '0';  // fills up the region's number in the codes of friends' rooms
  static constexpr const char* OfflineRoomName = UnfinishedMatch::OfflineRoomName;
  // The search parameters. Two players can meet in a room only if all of these are the same for both.
  static constexpr const char *GroupNameKey = "group_name", *PlayerModeKey = "player_mode", *GameModeKey = "game_mode",
                              *PlayersCountKey = "players_count", *GameVersionKey = "game_version";
  // The pause after the first failed attempt. Later pauses grow with the time that the player has waited, up to `LongestPause` seconds.
  static constexpr int ReconnectionWaitTimeInMilliseconds = 1000;
  static constexpr double LongestPause = 20;
  // Seconds without progress after which an attempt is given up.
  static constexpr float LongestWaitForRoom = 20, LongestWaitForSeat = 10;
  static constexpr double LongestSearch = 60;
  // Seconds after which a player on the way back to a match is told what is wrong: while the phone has a network, and while it has none.
  static constexpr double LongestSilence = 8, LongestSilenceOffline = 2;
  static constexpr float LongestWaitForPlace = 2;               // seconds to wait for the service after the player has quit
  static constexpr int MostTakenCodes = 10;                     // so many drawn codes may be in use before the device gives up
  static constexpr int FriendsRoomLifeInMilliseconds = 300000;  // how long the room stays after the last player has left

  Ref<LudoGameController> match;

  // --- in ---
  // Enters a room: the one of the unfinished match, or one of the kind that the start data ask for.
  void StartMultiplayer();
  void ShowConnectionDialog(const std::string& labelText, bool isTrainingMatch, bool reconnection);
  // The region that the code of the friends' room names; empty when the code names none.
  std::string GetRegionName() const;
  // The region of the rooms service in which this device plays.
  std::string RegionName() const;

  // Whether the latest way in was a return to a match that had begun before.
  bool IsReturning() const { return way.kind == Way::Kind::Return; }

  // --- out ---
  // Whether the player is on the way out of the match scene.
  bool IsLeaving() const { return isLeaving; }
  // Whether the player has quit the match. The room may not know it yet.
  bool OwnerIsTryingToLeave() const { return ownerIsTryingToLeave; }
  // Asks whether the player wants to quit.
  void TryExitGame();
  void TryLeaveRoom();
  // Leaves the room. If the match has begun, gives up the player's seat; the end screens follow once the service has accepted the player's
  // place.
  void LeavePresentRoom();
  void DisconnectAndExitGame(bool becomeInactive, bool backToLobby);
  Task<> Disconnect(bool becomeInactive);
  Task<> SetUpPlayerBeforeLeft();
  void ForgetUnfinishedMatch();
  // Leaves a match that has begun before the master could give this player a seat. It costs them nothing and doesn't count.
  void LeaveWithoutSeat();
  // Leaves a match whose rules this version of the game doesn't know.
  void LeaveUnknownMatch() { LeaveRoomOfOtherVersion().RunWithoutAwait(); }
  // Says what is wrong with a friends' room, and leads to the lobby.
  void ShowPlayWithFriendsErrorDialog(const std::string& title, const std::string& description);

  void OnUpdate() override;
  void OnDestroy() override;

 private:
  ludo::NetworkGameRunner& Runner() const;
  // Calls `change` once for each event of the session, with the event, the object that listens to it, and the method to be called.
  template <class Change>
  void ForEachSessionEvent(ludo::NetworkGameRunner& runner, const Change& change);
  void SubscribeToMultiplayerEvents();
  void UnsubscribeFromMultiplayerEvents();

  // A way into a room: a search for a new match, or the return to one that had begun before. It is open while the player waits, however
  // many attempts that takes. It ends when the device is in the match, or when a dialog tells the player that it won't get there by itself.
  struct Way {
    enum class Kind { None, Search, Return };
    enum class Progress { Outside, InRoom, Seated, Started };

    Kind kind = Kind::None;
    bool isOpen = false;
    Progress progress = Progress::Outside;
    float secondsWithoutProgress = 0;
    double seconds = 0;         // seconds since the way began, without the time when the app was asleep
    double nextTry = 0;         // time of the next attempt, by the unscaled clock; 0: one is running
    bool isIntroduced = false;  // the service didn't know the player, so a save was sent
  };

  // Chooses the way by the player's record and the start data, and begins an attempt.
  void EnterRoom();
  // Begins another attempt after a lost connection, or after a room in which no match came about.
  void EnterRoomAgain();
  // Each of these starts an attempt to enter a room, and returns at once. The session's events report how the attempt ends.
  void CreateOfflineGame() { EnterOfflineRoom().RunWithoutAwait(); }
  void RejoinMultiplayerGame() { Rejoin().RunWithoutAwait(); }
  void JoinRandomMultiplayerGame() { EnterRandomRoom().RunWithoutAwait(); }
  void JoinMultiplayerGame() { JoinFriendsRoom().RunWithoutAwait(); }
  void CreateMultiplayerGame() { CreateFriendsRoom().RunWithoutAwait(); }
  Task<> EnterOfflineRoom();
  Task<> Rejoin();
  Task<> EnterRandomRoom();
  Task<> JoinFriendsRoom();
  Task<> CreateFriendsRoom();
  // Whether this attempt is over, because a later one has begun, a problem was reported, or the player leaves. Ask after every await.
  bool IsSuperseded(int attempt) const { return IsDestroyed() || attempt != currentAttempt || Scenes::IsLoadRequested(); }
  // Opens a way. If a way is open already, it keeps its times, and only its kind changes.
  void BeginWay(Way::Kind kind);
  // Ends the way, and closes the dialog that has told the player of a problem.
  void EndWay();
  void EndAttempt();
  // Begins another attempt after a pause. A search goes on like this for a while, and a return for as long as its match exists.
  void TryAgainLater();
  // Called when the network or the app is back, or the player has tapped "Retry".
  void TryAgainNow();
  // Ends an attempt that makes no progress. A return and some searches then go on with another attempt. In other cases the player is told
  // of the problem.
  Task<> GiveUpEntering();
  Task<> BeginEntering();
  Task<bool> BeginEnteringInBestRegion(int attempt);
  Task<bool> ConnectToRegion(std::string region, bool reconnecting, int attempt);
  void EnteringEnded(bool isEntered, bool reconnecting);
  // Leaves a friends' room in which no match can start, because its creator has gone, and tells the player. False for every other room.
  bool LeaveAbandonedRoom();
  void SetLocalPlayerFirstJoin();
  void SetLocalPlayerRejoin();
  OrderedMap<std::string, std::string> CreateMatchmakingParameters() const;
  // Draws the code that friends type to enter the room. Empty when the configuration lacks the present region.
  std::string CreatePublicRoomName() const;
  std::string RegionOfCode(const std::string& code) const;
  std::string RegionOfMatch() const;
  static std::string ConvertToStringAndFillDigits(int number, int digitsCount);

  // Called for the events of the session.
  void MultiplayerSessionClientStateChanged(ENetworkClientState /*state*/) {}
  void MultiplayerSessionPause();
  void MultiplayerSessionRestart(bool disconnected);
  void MultiplayerSessionEnd();
  void MultiplayerSessionShutdown(EDisconnectionReason reason);
  void MultiplayerSessionFailedToJoin(EFailToJoinReason reason);
  void HandleSessionShutdown(EDisconnectionReason reason);
  void HandleSessionShutdownFriendRoom(EDisconnectionReason reason);
  void HandleFailedToJoin(EFailToJoinReason reason);
  void HandleFailedToJoinFriendRoom(EFailToJoinReason reason);
  // Handles a refusal that doesn't say whether the room still exists.
  void HandleUnexplainedRefusal();
  // Called when the service doesn't know the player, because its data may have been reset. Saves the player's record to the backend and
  // tries again. If the same player is open on another device, the backend's answer says so.
  Task<> IntroducePlayer();
  void ReportShutdown(EDisconnectionReason reason);

  // Chooses the picture and the texts with which the player is told of the present problem.
  void SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                             std::string& okButtonText) const;
  void ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText, const std::string& description,
                                    const std::string& title, Callback<void()> onHideHandler);
  // Tells the player what is wrong now. Behind the dialog the device goes on trying to return to the match, and a tap on the button makes
  // it try at once. A `cause` is given for a problem that another attempt can't solve. The device then waits for that tap.
  void ShowPresentProblem(const std::string& cause = "");
  void HideProblem();
  void TellThatRoomIsGone();
  void ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                      Callback<void()> okButtonHandler, const std::string& cancelButtonText, Callback<void()> cancelButtonHandler,
                      bool hideOnOutsideTap);
  void HideInfoDialog();

  // Ends the return to a match that is over, or whose room is gone, and tells the player.
  void TellThatMatchIsOver();
  // Whether the service has lost all its rooms, and this match with them.
  bool HasServiceLostMatch() const;
  // Ends a match that can't go on, for the reason that this text names, and gives back what it has cost.
  void GiveMatchBack(std::string_view textKey);
  // Says why a match can't go on. The dialog leads to the lobby.
  void TellAndExit(const std::string& title, const std::string& description);
  void TakeOwnSeatAgain();
  void TryAnotherCode();
  // Leads to the lobby. The match is kept, and the player can return to it from there.
  void GoToLobbyForNow();
  // Leads to the set-up of a match with bots, which needs no network.
  void GoToMatchWithBots();
  void TryToReconnect();
  void BackToLobby();
  void JoinNewRandomMatch();
  Task<> LeaveForRandomMatch();
  Task<> LeaveSeatlessRoom();
  Task<> LeaveRoomOfOtherVersion();
  // Covers the match that the player has quit, until the end screens begin. If the service doesn't answer in time, they begin without its
  // answer.
  Task<> AwaitPlace();
  Task<> Leave(bool becomeInactive, bool backToLobby);

  Way way;  // the latest way; its kind is None in a match on this device alone
  // The number of the present attempt to get into a room. It grows when another attempt begins, when the rooms layer reports a problem, and
  // when the player leaves.
  int currentAttempt = 0;
  // These two keep their values when a way ends, because a search can take several ways.
  int takenCodes = 0;          // drawn codes of friends' rooms that were in use already
  bool searchesAlone = false;  // the device makes a room of its own, because no match began in the one it had found
  // `isServiceSilent` is true until the latest attempt has reached the service. An attempt can fail to reach it although the phone has a
  // network.
  bool hasNetwork = true, isServiceSilent = false;
  std::string shownProblem;  // the text of the open dialog; empty: none is open
  bool ownerIsTryingToLeave = false, isLeaving = false;
};

}  // namespace ludo
