/*
 * Declares the factory through which the rooms layer gets objects of the game's own classes. The
 * runner asks for the managers during `Initialize`, the player manager first, because the game
 * manager takes it. The client asks for rooms and players later, each time the rooms client needs
 * one.
 */
#pragma once

#include "net/rooms/network_game_manager.h"
#include "net/rooms/network_lobby_manager.h"

namespace ludo {

// Makes the game's own managers, rooms and players for the rooms layer, which knows only their bases.
class INetworkGameBuilder {
 public:
  virtual ~INetworkGameBuilder() = default;
  virtual std::shared_ptr<ANetworkLobbyManager> CreateNetworkLobbyManager() = 0;
  // The runner's `roomProvider` gives null outside a room and once the client is gone. Its
  // `opRaiseEvent` does nothing once the client is gone.
  virtual std::shared_ptr<ANetworkGameManager> CreateNetworkGameManager(std::shared_ptr<ANetworkPlayerManager> playerManager,
                                                                        ANetworkGameManager::RoomProvider roomProvider,
                                                                        ANetworkGameManager::OpRaiseEvent opRaiseEvent) = 0;
  virtual std::shared_ptr<ANetworkPlayerManager> CreateNetworkPlayerManager(ANetworkPlayerManager::LocalPlayerProvider localPlayerProvider,
                                                                            ANetworkPlayerManager::PlayersProvider playersProvider) = 0;
  virtual std::shared_ptr<ANetworkGameRoom> CreateNetworkGameRoom(const std::string& roomName, const NetworkRoomOptions& roomOptions,
                                                                  bool isOffline, NetworkGameEventHandler networkGameEventHandler) = 0;
  // The handler leads back to the runner, which passes raised events to the game manager.
  virtual std::shared_ptr<ANetworkGamePlayer> CreateNetworkGamePlayer(const std::string& actorName, int actorNumber, bool isLocal,
                                                                      const PropertyTable& actorProperties,
                                                                      NetworkGameEventHandler networkGameEventHandler) = 0;
};

}  // namespace ludo
