#pragma once

#include <vector>

#include "platform/realtime/rooms_listener.h"

namespace ludo {

// Hears of the service's lobby, on services that have one. The game's builder makes it; override what is of interest.
class ANetworkLobbyManager {
 public:
  virtual ~ANetworkLobbyManager() = default;
  virtual void OnJoinedLobby() {}
  virtual void OnLeftLobby() {}
  virtual void OnRoomListUpdate(const std::vector<NetworkRoomInfo>& /*roomList*/) {}
  virtual void OnLobbyStatisticsUpdate(const std::vector<NetworkTypedLobbyInfo>& /*lobbyStatistics*/) {}
};

}  // namespace ludo
