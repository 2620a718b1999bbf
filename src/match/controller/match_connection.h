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

// Brings this device into the room of its match, back into it when the connection breaks, and out to the lobby. It tells the player what
// goes wrong on these ways. The match's controller owns it and goes on with the room once the session in it starts.
//
// Its files follow the player: match_connection.cpp into a room, `..._breaks.cpp` through refusals and lost connections, `..._leaving.cpp`
// out of the match.
class MatchConnection : public Component {
 public:
  static constexpr char Zero = '0';  // fills up the region in the names of friends' rooms
  static constexpr const char* OfflineRoomName = UnfinishedMatch::OfflineRoomName;
  // What the searches of two players must have in common to lead them into one room.
  static constexpr const char *GroupNameKey = "group_name", *PlayerModeKey = "player_mode", *GameModeKey = "game_mode",
                              *PlayersCountKey = "players_count", *GameVersionKey = "game_version";
  // The first pause after an attempt that has failed. The following ones grow with the time that the player has waited.
  static constexpr int ReconnectionWaitTimeInMilliseconds = 1000;
  static constexpr double LongestPause = 20;
  // Seconds without progress after which an attempt is given up.
  static constexpr float LongestWaitForRoom = 20, LongestWaitForSeat = 10;
  static constexpr double LongestSearch = 60;
  // Seconds after which a player on the way back to a match is told what is wrong: while the phone has a network, and while it has none.
  static constexpr double LongestSilence = 8, LongestSilenceOffline = 2;
  static constexpr float LongestWaitForPlace = 2;               // after quitting
  static constexpr int MostTakenCodes = 10;                     // until a friends' room is given up
  static constexpr int FriendsRoomLifeInMilliseconds = 300000;  // after the last player has left it

  Ref<LudoGameController> match;

  // --- in ---
  // Enters a room: the one of the unfinished match, or one of the kind that the start data ask for.
  void StartMultiplayer();
  void ShowConnectionDialog(const std::string& labelText, bool isTrainingMatch, bool reconnection);
  // The region that a friends' code names; empty when it names none.
  std::string GetRegionName() const;
  // The region of the rooms service to play in.
  std::string RegionName() const;

  // Whether the latest way in was a return to a match that had begun before.
  bool IsReturning() const { return way.kind == Way::Kind::Return; }

  // --- out ---
  // The player is on the way back to the lobby.
  bool IsLeaving() const { return isLeaving; }
  // The player has quit, and the room may not have heard of it.
  bool OwnerIsTryingToLeave() const { return ownerIsTryingToLeave; }
  // Asks whether the player wants to quit.
  void TryExitGame();
  void TryLeaveRoom();
  // Gives up the seat of a match that has begun, whose end follows once the room has agreed to the place.
  void LeavePresentRoom();
  void DisconnectAndExitGame(bool becomeInactive, bool backToLobby);
  Task<> Disconnect(bool becomeInactive);
  Task<> SetUpPlayerBeforeLeft();
  void ForgetUnfinishedMatch();
  // For a match that has begun before the master could seat this player. It costs them nothing and doesn't count.
  void LeaveWithoutSeat();
  // For a match by rules that this version of the game doesn't know.
  void LeaveUnknownMatch() { LeaveRoomOfOtherVersion().RunWithoutAwait(); }
  // Says what is wrong with a friends' room, and leads to the lobby.
  void ShowPlayWithFriendsErrorDialog(const std::string& title, const std::string& description);

  void OnUpdate() override;
  void OnDestroy() override;

 private:
  ludo::NetworkGameRunner& Runner() const;
  // Calls `change` for each of the session's events with its listener: an object and its method.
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
    double seconds = 0;         // since it began, while the app was awake
    double nextTry = 0;         // by the unscaled clock; 0: an attempt is being made
    bool isIntroduced = false;  // the service didn't know the player, and was sent a save
  };

  // Chooses the way by the player's record and the start data, and begins an attempt.
  void EnterRoom();
  // The same after a lost connection, or after a room in which no match came about.
  void EnterRoomAgain();
  // The attempts. They run by themselves, and the session's events go on from there.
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
  // Opens a way with a fresh record. One that is open already goes on, even if the search has turned into a return.
  void BeginWay(Way::Kind kind);
  // Also closes the dialog that has told the player of a problem on this way.
  void EndWay();
  void EndAttempt();
  // Begins another attempt after a pause. A search goes on like this for a while, and a return for as long as its match exists.
  void TryAgainLater();
  // Called when the network or the app is back, or the player has tapped "Retry".
  void TryAgainNow();
  // Ends an attempt that makes no progress. A return and some searches go on with another one; else the player is told.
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
  // The number that friends type to meet here. Empty when this region has none.
  std::string CreatePublicRoomName() const;
  std::string RegionOfCode(const std::string& code) const;
  std::string RegionOfMatch() const;
  static std::string ConvertToStringAndFillDigits(int number, int digitsCount);

  // The session's events.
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
  // For a refusal that doesn't say whether the room still exists.
  void HandleUnexplainedRefusal();
  // Sends a save to the backend, which may have forgotten the player because it was set back. If the player is open on another device, the
  // answer says so.
  Task<> IntroducePlayer();
  void ReportShutdown(EDisconnectionReason reason);

  // What the player is told.
  void SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                             std::string& okButtonText) const;
  void ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText, const std::string& description,
                                    const std::string& title, Callback<void()> onHideHandler);
  // Tells the player what is wrong now. Behind the dialog the device goes on trying to return to the match, and a tap on the button makes
  // it try at once. When a cause is given, which trying can't change, the device waits for that tap.
  void ShowPresentProblem(const std::string& cause = "");
  void HideProblem();
  void TellThatRoomIsGone();
  void ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                      Callback<void()> okButtonHandler, const std::string& cancelButtonText, Callback<void()> cancelButtonHandler,
                      bool hideOnOutsideTap);
  void HideInfoDialog();

  // For a return to a match that is over, or whose room is gone.
  void TellThatMatchIsOver();
  // Whether the service has lost all its rooms, and this match with them.
  bool HasServiceLostMatch() const;
  // Ends a match that can't go on, for the reason that this text names, and gives back what it has cost.
  void GiveMatchBack(std::string_view textKey);
  // Says why a match can't go on. The dialog leads to the lobby.
  void TellAndExit(const std::string& title, const std::string& description);
  void TakeOwnSeatAgain();
  void TryAnotherCode();
  // Keeps the match, to which the player can return from the lobby.
  void GoToLobbyForNow();
  // To the set-up of a match with bots, which needs no network.
  void GoToMatchWithBots();
  void TryToReconnect();
  void BackToLobby();
  void JoinNewRandomMatch();
  Task<> LeaveForRandomMatch();
  Task<> LeaveSeatlessRoom();
  Task<> LeaveRoomOfOtherVersion();
  // Covers the match that the player has quit until its end begins. If the service doesn't answer, the end begins without it.
  Task<> AwaitPlace();
  Task<> Leave(bool becomeInactive, bool backToLobby);

  Way way;  // the latest; of kind None in a match on this device alone
  // Names the present attempt to get into a room. It grows when another one begins, when the rooms layer reports a problem, and when the
  // player leaves.
  int currentAttempt = 0;
  // These outlast a way, because a search can take several.
  int takenCodes = 0;          // of friends' rooms: drawn here, and in use already
  bool searchesAlone = false;  // no match began in the room that was found, so the device makes one, which other players can find
  // As last seen. The service is silent until the latest attempt has reached it, which can fail though the phone has a network.
  bool hasNetwork = true, isServiceSilent = false;
  std::string shownProblem;  // the text of the open dialog; empty: none is open
  bool ownerIsTryingToLeave = false, isLeaving = false;
};

}  // namespace ludo
