#pragma once

#include <functional>
#include <map>
#include <memory>

#include "net/rooms/network_game_player.h"

namespace ludo {

using NetworkPlayers = std::map<int, std::shared_ptr<ANetworkGamePlayer>>;

// Knows the players of the current room and hands them their events. One for the whole run, made by the game's builder.
class ANetworkPlayerManager {
 public:
  using LocalPlayerProvider = std::function<std::shared_ptr<ANetworkGamePlayer>()>;
  using PlayersProvider = std::function<NetworkPlayers()>;

  ANetworkPlayerManager(LocalPlayerProvider localPlayerProvider, PlayersProvider playersProvider)
      : localPlayerProvider(std::move(localPlayerProvider)), playersProvider(std::move(playersProvider)) {}
  virtual ~ANetworkPlayerManager() = default;

  // This device's player, also outside a room.
  std::shared_ptr<ANetworkGamePlayer> LocalPlayer() const { return localPlayerProvider(); }
  // The players of the current room by actor number, made anew for each call; none outside a room.
  NetworkPlayers Players() const { return playersProvider(); }

  virtual void OnPlayerEnteredRoom(ANetworkGamePlayer& networkPlayer) { onPlayerJoinedRoom(networkPlayer); }
  virtual void OnPlayerLeftRoom(ANetworkGamePlayer& networkPlayer) { onPlayerLeftRoom(networkPlayer); }
  // Passes an event on to the object of the player who sent it. Drops the event if that player isn't in the room.
  virtual void HandleEventRecived(int actorNumber, const NetworkEventData& eventData) {
    NetworkPlayers players = Players();
    if (auto found = players.find(actorNumber); found != players.end()) found->second->HandleEventRecived(eventData);
  }

 protected:
  // For derived classes: called when another player enters or leaves.
  Callback<void(ANetworkGamePlayer&)> onPlayerJoinedRoom, onPlayerLeftRoom;

 private:
  LocalPlayerProvider localPlayerProvider;
  PlayersProvider playersProvider;
};

}  // namespace ludo
