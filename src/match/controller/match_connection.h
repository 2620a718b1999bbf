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
class MatchConnection : public Component {
 public:
  static constexpr char Zero = '0';  // fills up the region in the names of friends' rooms
  static constexpr const char* OfflineRoomName = UnfinishedMatch::OfflineRoomName;
  // What strangers must have in common to meet in a room.
  static constexpr const char *GroupNameKey = "group_name", *PlayerModeKey = "player_mode", *GameModeKey = "game_mode",
                              *PlayersCountKey = "players_count", *GameVersionKey = "game_version";
  // The first pause before a way that has led nowhere is tried again. The following ones grow with the time that it has lasted.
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

  // Whether the way in leads back to a match that was begun before.
  bool IsReturning() const { return isReturning; }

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

  // Takes the way that the player's record and the start data ask for.
  void EnterRoom();
  // The same after the line has broken, or a room has led nowhere.
  void EnterRoomAgain();
  // The ways into a room. They run by themselves, and the session's events go on from there.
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
  // Whether an attempt to get into a room has nothing to do any more. Each asks after every wait.
  bool IsSuperseded(int attempt) const { return IsDestroyed() || attempt != currentAttempt || Scenes::IsLoadRequested(); }
  void BeginWait();
  void EndWait();
  void EndAttempt();
  // A way that has led nowhere is tried again after a pause: a search for a while, and the way back to a match for as long as there is one.
  void TryAgainLater();
  // Called when the network is back, or the player has tapped "Retry".
  void TryAgainNow();
  Task<> GiveUpEntering();
  Task<> BeginEntering();
  Task<bool> BeginEnteringInBestRegion(int attempt);
  Task<bool> ConnectToRegion(std::string region, bool reconnecting, int attempt);
  void EnteringEnded(bool isEntered, bool reconnecting);
  // Leaves a friends' room that can no longer start, because its creator has gone, and tells the player. False: it isn't one.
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
  // For a refusal that says nothing of the room, which may well be there.
  void HandleUnexplainedRefusal();
  // Sends a save, because a server that was set back may have forgotten the player. If the player is open on another device, the answer
  // says so.
  Task<> IntroducePlayer();
  void ReportShutdown(EDisconnectionReason reason);

  // What the player is told.
  void SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                             std::string& okButtonText) const;
  void ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText, const std::string& description,
                                    const std::string& title, Callback<void()> onHideHandler);
  // Tells the player what is wrong now. Meanwhile the device goes on trying to get back to the match; a tap on the button makes it try at
  // once. With a cause, which lasts, it waits for that tap.
  void ShowPresentProblem(const std::string& cause = "");
  void HideProblem();
  void TellThatRoomIsGone();
  void ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                      Callback<void()> okButtonHandler, const std::string& cancelButtonText, Callback<void()> cancelButtonHandler,
                      bool hideOnOutsideTap);
  void HideInfoDialog();

  // The match is over or its room is gone.
  void TellThatMatchIsOver();
  // Whether the service has lost all its rooms, and this match with them.
  bool HasServiceLostMatch() const;
  // Ends a match that can't go on, for the reason that this text names, and gives back what it has cost.
  void GiveMatchBack(std::string_view textKey);
  void TakeOwnSeatAgain();
  void TryAnotherCode();
  // From there the player can go back to the match.
  void GoToLobbyForNow();
  // Leads to what can be played without a network.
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

  // Counts the attempts to get into a room, and all that ends one: a problem that the rooms layer reports, and leaving.
  int currentAttempt = 0, takenCodes = 0;
  // How far the present way into a room has led.
  enum class Progress { Outside, InRoom, Seated, Started };
  Progress progress = Progress::Outside;
  float secondsWithoutProgress = 0;
  double secondsOnWay = 0;    // while the app was awake
  double nextTry = 0;         // by the unscaled clock; 0: an attempt is being made
  bool isIntroduced = false;  // on this way, to a service that took the player for a stranger
  bool isEntering = false;    // the player waits, and is told of a problem only when it lasts
  bool isReturning = false;
  bool hasNetwork = true;        // as last seen
  std::string shownProblem;      // empty: none
  bool isServiceSilent = false;  // the latest attempt has not reached it, though the phone may have a network
  bool searchesAlone = false;    // after a search that led nowhere: in a room of their own, which others can find
  bool ownerIsTryingToLeave = false, isLeaving = false;
};

}  // namespace ludo
