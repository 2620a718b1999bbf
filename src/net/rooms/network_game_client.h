#pragma once

#include "net/rooms/network_game_builder.h"
#include "platform/loop/task.h"
#include "platform/realtime/rooms_client.h"

namespace ludo {

class NetworkGameRunner;

// The rooms client as the game uses it: its rooms and players are objects of the game's own classes, its requests can be awaited, and rooms
// without other people work without a network. The runner owns it and raises its events from the service's answers. Code that awaits an
// operation goes on inside that raise, before the runner's next step.
class NetworkGameClient : public RoomsClient {
 public:
  static constexpr int RequestTimeoutInSeconds = 60;

  NetworkGameClient(NetworkGameRunner& runner, std::shared_ptr<INetworkGameBuilder> builder, std::unique_ptr<IRoomsTransport> transport);

  // Raised when an operation has ended, with whether it has succeeded.
  Event<bool> onRegionsReceived, onConnectedToMaster, onDisconnectedFromMaster, onFindFriends, onJoinedRoom, onLeftRoom;
  Event<std::string> onErrorReceived;

  void OnRegionsReceivedRaised(bool succeeded) { onRegionsReceived.Raise(succeeded); }
  void OnConnectedToMasterRaised() { onConnectedToMaster.Raise(true); }
  void OnDisconnectedFromMasterRaised() { onDisconnectedFromMaster.Raise(true); }
  void OnFindFriendsRaised() { onFindFriends.Raise(true); }
  void OnJoinedRoomRaised() { onJoinedRoom.Raise(true); }
  void OnJoinedRoomFailedRaised() { onJoinedRoom.Raise(false); }
  void OnLeftRoomRaised() { onLeftRoom.Raise(true); }
  // Ends all operations that wait, because the connection has ended and no answer can come any more.
  void FailWaitingOperations();

  // Each task ends with false at once when its request is refused, and after a minute without an answer. A later answer still takes effect,
  // but the task has ended by then.
  Task<bool> GetRegions();
  Task<bool> ConnectToMaster(const std::string& region);
  Task<bool> DisconnectFromMaster();
  Task<bool> FindFriends(const std::vector<std::string>& friendsToFind);
  // An offline room begins and ends in the next late update. It raises the events of entering only if `SuppressRoomEvents` is set, despite
  // that name.
  Task<bool> CreateRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline);
  Task<bool> JoinRoom(const std::string& name);
  Task<bool> RejoinRoom(const std::string& name);
  Task<bool> CreateOrJoinRoom(const PropertyTable& expected, const std::string& name, const NetworkRoomOptions& options);
  Task<bool> LeaveRoom(bool becomeInactive);
  // Closes the room to new players. False without a room.
  bool CloseRoom();
  // Ends with whether the call has been sent, without waiting for its answer.
  Task<bool> WebRpc(const std::string& uriPath, const PropertyTable& parameters);

 protected:
  std::shared_ptr<RealtimePlayer> MakePlayer(const std::string& name, int actorNumber, bool isLocal,
                                             const PropertyTable& properties) override;
  std::shared_ptr<RealtimeRoom> MakeRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline) override;
  void DebugReturn(LogLevel level, const std::string& message) override;

 private:
  void InLateUpdate(std::function<void()> action);

  std::shared_ptr<INetworkGameBuilder> networkGameBuilder;
  NetworkGameEventHandler onNetworkGameEvent;
  bool isRoomOffline = false;  // whether the last room that was asked for is offline
};

}  // namespace ludo
