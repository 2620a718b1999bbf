/*
 * Creates the Ludo classes behind the abstract network types, so that the caller handles only the
 * base interfaces. The player manager comes first, because the game manager takes one as an
 * argument. The builder adds its own three numbers on the way: the timer frequency goes to the
 * game manager, the other two go to the rooms. Callbacks and handlers are moved into the new
 * objects, and the builder keeps no reference to what it has made.
 */
#include "engine/room/ludo_network_game_builder.h"

#include "engine/room/ludo_network_game_manager.h"
#include "engine/room/ludo_network_player_manager.h"

namespace ludo {

std::shared_ptr<ANetworkLobbyManager> LudoNetworkGameBuilder::CreateNetworkLobbyManager() {
  return std::make_shared<LudoNetworkLobbyManager>();
}

// `playerManager` has to be a LudoNetworkPlayerManager, as CreateNetworkPlayerManager makes it.
// The game manager later casts it with an unchecked static_cast, so another class here would be
// undefined behaviour.
std::shared_ptr<ANetworkGameManager> LudoNetworkGameBuilder::CreateNetworkGameManager(std::shared_ptr<ANetworkPlayerManager> playerManager,
                                                                                      ANetworkGameManager::RoomProvider roomProvider,
                                                                                      ANetworkGameManager::OpRaiseEvent opRaiseEvent) {
  return std::make_shared<LudoNetworkGameManager>(countdownTimersUpdateFrequency, std::move(playerManager), std::move(roomProvider),
                                                  std::move(opRaiseEvent));
}

std::shared_ptr<ANetworkPlayerManager> LudoNetworkGameBuilder::CreateNetworkPlayerManager(
    ANetworkPlayerManager::LocalPlayerProvider localPlayerProvider, ANetworkPlayerManager::PlayersProvider playersProvider) {
  return std::make_shared<LudoNetworkPlayerManager>(std::move(localPlayerProvider), std::move(playersProvider));
}

std::shared_ptr<ANetworkGameRoom> LudoNetworkGameBuilder::CreateNetworkGameRoom(const std::string& roomName,
                                                                                const NetworkRoomOptions& roomOptions, bool isOffline,
                                                                                NetworkGameEventHandler networkGameEventHandler) {
  // The constructor takes the event handler before `isOffline`, unlike this function. The two
  // numbers at the end are the same for rooms made by one builder.
  return std::make_shared<LudoNetworkGameRoom>(roomName, roomOptions, std::move(networkGameEventHandler), isOffline,
                                               emptyRoomLiveTimeInMilliseconds, botInitializationTimeBuffer);
}

std::shared_ptr<ANetworkGamePlayer> LudoNetworkGameBuilder::CreateNetworkGamePlayer(const std::string& actorName, int actorNumber,
                                                                                    bool isLocal, const PropertyTable& actorProperties,
                                                                                    NetworkGameEventHandler networkGameEventHandler) {
  return std::make_shared<LudoNetworkPlayer>(actorName, actorNumber, isLocal, actorProperties, std::move(networkGameEventHandler));
}

}  // namespace ludo
