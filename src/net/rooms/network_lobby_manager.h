#pragma once

#include <vector>

#include "platform/realtime/rooms_listener.h"

namespace ludo {

// Gets the news of the service's lobby, on services that have one. The game's builder makes this object, and its class overrides what it
// needs.
class ANetworkLobbyManager {
 public:
  virtual ~ANetworkLobbyManager() = default;
  virtual void OnJoinedLobby() {}
  virtual void OnLeftLobby() {}
  virtual void OnRoomListUpdate(const std::vector<NetworkRoomInfo>& /*roomList*/) {}
  virtual void OnLobbyStatisticsUpdate(const std::vector<NetworkTypedLobbyInfo>& /*lobbyStatistics*/) {}
};

}  // namespace ludo
