#pragma once

#include "net/rooms/network_lobby_manager.h"
#include "net/rooms/network_player_manager.h"

namespace ludo {

// Knows the players of the match room.
class LudoNetworkPlayerManager : public ANetworkPlayerManager {
 public:
  using ANetworkPlayerManager::ANetworkPlayerManager;

  // Whether no other player is in the room, not even an absent one.
  bool IsLocalPlayerLastInRoom() const {
    NetworkPlayers players = Players();
    return players.size() == 1 && LocalPlayer() && players.contains(LocalPlayer()->ActorNumber());
  }
};

// The game has no use for the service's lobby.
class LudoNetworkLobbyManager : public ANetworkLobbyManager {};

}  // namespace ludo
