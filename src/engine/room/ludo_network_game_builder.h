/*
 * Declares the factory through which the general network code gets its Ludo objects. It is
 * configured once, in the constructor, and its functions change none of the three numbers, so they
 * can be called repeatedly and return a new object each time. Callers own the results through
 * shared pointers.
 */
#pragma once

#include "net/rooms/network_game_builder.h"

namespace ludo {

// Makes the managers, rooms and players of this game for the general code in `net/rooms`.
class LudoNetworkGameBuilder : public INetworkGameBuilder {
 public:
  // Parameters and fields share their names. In the initializer list the name before the
  // parentheses is the field, the one inside is the parameter.
  LudoNetworkGameBuilder(int emptyRoomLiveTimeInMilliseconds, float botInitializationTimeBuffer, float countdownTimersUpdateFrequency)
      : emptyRoomLiveTimeInMilliseconds(emptyRoomLiveTimeInMilliseconds),
        botInitializationTimeBuffer(botInitializationTimeBuffer),
        countdownTimersUpdateFrequency(countdownTimersUpdateFrequency) {}

  std::shared_ptr<ANetworkLobbyManager> CreateNetworkLobbyManager() override;
  std::shared_ptr<ANetworkGameManager> CreateNetworkGameManager(std::shared_ptr<ANetworkPlayerManager> playerManager,
                                                                ANetworkGameManager::RoomProvider roomProvider,
                                                                ANetworkGameManager::OpRaiseEvent opRaiseEvent) override;
  std::shared_ptr<ANetworkPlayerManager> CreateNetworkPlayerManager(ANetworkPlayerManager::LocalPlayerProvider localPlayerProvider,
                                                                    ANetworkPlayerManager::PlayersProvider playersProvider) override;
  std::shared_ptr<ANetworkGameRoom> CreateNetworkGameRoom(const std::string& roomName, const NetworkRoomOptions& roomOptions,
                                                          bool isOffline, NetworkGameEventHandler networkGameEventHandler) override;
  std::shared_ptr<ANetworkGamePlayer> CreateNetworkGamePlayer(const std::string& actorName, int actorNumber, bool isLocal,
                                                              const PropertyTable& actorProperties,
                                                              NetworkGameEventHandler networkGameEventHandler) override;

 private:
  // Handed to the rooms, which set it as their time to live when they are hidden.
  int emptyRoomLiveTimeInMilliseconds;
  // The first goes to the rooms, the second to the game manager, which copies it into the settings
  // of a new match.
  float botInitializationTimeBuffer, countdownTimersUpdateFrequency;
};

}  // namespace ludo
