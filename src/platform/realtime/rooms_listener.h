#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/realtime/realtime_player.h"
#include "platform/realtime/rooms_enums.h"

namespace ludo {

// An entry of the list of open rooms.
struct NetworkRoomInfo {
  std::string Name;
  int32_t MasterClientId = 0, PlayerCount = 0;
  uint8_t MaxPlayers = 0;
  bool IsOpen = false, IsVisible = false;
  // For log lines.
  std::string Text() const;
};

// How many people are in one of the service's lobbies.
struct NetworkTypedLobbyInfo {
  std::string Name;
  int32_t PlayerCount = 0, RoomCount = 0;
  // For log lines.
  std::string Text() const;
};

// Where a friend is.
struct NetworkGameFriend {
  std::string UserId;
  bool IsOnline = false;
  std::string Room;
  bool IsInRoom() const { return IsOnline && !Room.empty(); }
  // For log lines.
  std::string Text() const;
};

// The answer to `RequestWebRpc`.
struct WebRpcResponse {
  int16_t ReturnCode = 0;
  uint8_t OperationCode = 0;
  std::optional<PropertyTable> Parameters;
  std::string DebugMessage;
  // For log lines.
  std::string Text() const;
};

// Hears what happens to a rooms client. Every call comes from the client's `Service`, except the changes that this device makes itself,
// which are told inside the call that makes them.
class IRoomsListener {
 public:
  virtual ~IRoomsListener() = default;
  virtual void OnStateChanged(ENetworkClientState from, ENetworkClientState to) = 0;
  virtual void OnConnected() = 0;
  virtual void OnConnectedToMaster() = 0;
  virtual void OnDisconnected(EDisconnectionReason cause) = 0;
  virtual void OnRegionListReceived(const std::string& bestRegion) = 0;
  virtual void OnCustomAuthenticationResponse(const PropertyTable& data) = 0;
  virtual void OnCustomAuthenticationFailed(const std::string& debugMessage) = 0;
  virtual void OnErrorInfo(const std::string& errorInfo) = 0;

  virtual void OnCreatedRoom() = 0;
  virtual void OnCreateRoomFailed(int16_t returnCode, const std::string& message) = 0;
  virtual void OnJoinedRoom() = 0;
  virtual void OnJoinRoomFailed(int16_t returnCode, const std::string& message) = 0;
  virtual void OnJoinRandomFailed(int16_t returnCode, const std::string& message) = 0;
  virtual void OnLeftRoom() = 0;

  virtual void OnPlayerEnteredRoom(RealtimePlayer& newPlayer) = 0;
  virtual void OnPlayerLeftRoom(RealtimePlayer& otherPlayer) = 0;
  virtual void OnRoomPropertiesUpdate(const PropertyTable& propertiesThatChanged) = 0;
  virtual void OnPlayerPropertiesUpdate(RealtimePlayer& targetPlayer, const PropertyTable& changedProps) = 0;
  virtual void OnMasterClientSwitched(RealtimePlayer& newMasterClient) = 0;
  virtual void OnEvent(int actorNumber, uint8_t eventCode, const PropertyTable& content) = 0;

  virtual void OnFriendListUpdate(const std::vector<NetworkGameFriend>& friendList) = 0;
  virtual void OnWebRpcResponse(const WebRpcResponse& response) = 0;

  // Only called by services with lobbies. Ours has none.
  virtual void OnJoinedLobby() = 0;
  virtual void OnLeftLobby() = 0;
  virtual void OnRoomListUpdate(const std::vector<NetworkRoomInfo>& roomList) = 0;
  virtual void OnLobbyStatisticsUpdate(const std::vector<NetworkTypedLobbyInfo>& lobbyStatistics) = 0;
};

}  // namespace ludo
