#pragma once

#include "net/rooms/network_game_room.h"
#include "net/rooms/network_player_manager.h"

namespace ludo {

// The runner tells this class everything that happens in a room. The game derives its own manager from it. It sends game events, gives the
// sender a copy too, and passes received events to the room, or to the object of the player who sent them. There is one manager for the
// whole run.
class ANetworkGameManager : public std::enable_shared_from_this<ANetworkGameManager> {
 public:
  using RoomProvider = std::function<std::shared_ptr<ANetworkGameRoom>()>;
  using OpRaiseEvent = std::function<void(ENetworkEventCode, const PropertyTable&)>;

  ANetworkGameManager(std::shared_ptr<ANetworkPlayerManager> playerManager, RoomProvider roomProvider, OpRaiseEvent opRaiseEvent)
      : playerManager(std::move(playerManager)), roomProvider(std::move(roomProvider)), opRaiseEvent(std::move(opRaiseEvent)) {}
  virtual ~ANetworkGameManager() = default;

  ANetworkPlayerManager& PlayerManager() const { return *playerManager; }
  // The room in which this device is, or null.
  std::shared_ptr<ANetworkGameRoom> CurrentRoom() const { return roomProvider(); }

  // Sends an event to the others in the room, and to this device in the next update, whether or not there is a connection.
  virtual void RaiseEvent(ENetworkEventCode eventCode, const NetworkEventData& eventData);
  // If this device is the master and another player is there, makes that player the master. Returns whether the service was asked.
  bool ChangeMasterClientIfAvailble();

  virtual void OnPlayerEnteredRoom(ANetworkGamePlayer& newPlayer) { playerManager->OnPlayerEnteredRoom(newPlayer); }
  virtual void OnPlayerLeftRoom(ANetworkGamePlayer& otherPlayer) { playerManager->OnPlayerLeftRoom(otherPlayer); }
  virtual void OnRoomPropertiesUpdate(const PropertyTable& /*propertiesThatChanged*/) {}
  virtual void OnPlayerPropertiesUpdate(ANetworkGamePlayer& /*targetPlayer*/, const PropertyTable& /*changedProps*/) {}
  virtual void OnMasterClientSwitched(ANetworkGamePlayer& /*newMasterClient*/) {}
  // Passes a game event on to its handler. All other events are dropped.
  virtual void OnEvent(int actorNumber, uint8_t eventCode, const PropertyTable& table);
  virtual void OnWebRpcResponse(int16_t returnCode, uint8_t operationCode, const std::optional<PropertyTable>& parameters,
                                const std::string& debugMessage);
  virtual void OnErrorInfo(const std::string& /*errorInfo*/) {}
  virtual void OnDebugError(const std::string& /*message*/) {}

 protected:
  virtual void HandleWebRpcResponse(const PropertyTable& parameters);
  virtual void HandleRoomEventRecived(int actorNumber, const NetworkEventData& eventData);
  virtual void HandlePlayerEventRecived(int actorNumber, const NetworkEventData& eventData);

 private:
  void OnLocalEvent(int actorNumber, uint8_t eventCode, const PropertyTable& table);

  std::shared_ptr<ANetworkPlayerManager> playerManager;
  RoomProvider roomProvider;
  OpRaiseEvent opRaiseEvent;
};

}  // namespace ludo
