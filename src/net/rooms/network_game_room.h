#pragma once

#include "net/rooms/network_game_player.h"
#include "platform/realtime/realtime_room.h"

namespace ludo {

// Base of the game's rooms, which keep the match in their properties. The game's builder makes one for each stay in a room, offline
// ones included. Writing a property runs `InternalCacheProperties` before the write returns.
class ANetworkGameRoom : public RealtimeRoom {
 public:
  ANetworkGameRoom(std::string roomName, const NetworkRoomOptions& options, NetworkGameEventHandler networkGameEventHandler, bool isOffline)
      : RealtimeRoom(std::move(roomName), options, isOffline), onRaiseEvent(std::move(networkGameEventHandler)) {}

  // Whether this player has left the room for good. A player who is only away has not.
  virtual bool PlayerLeftTheGame(int actorNumber) const { return !FindPlayer(actorNumber); }
  // Returns false, and changes nothing, when the room isn't ready for changes.
  bool SetCustomProperties(const PropertyTable& properties) override {
    return CheckIfClientIsReadyToSetCustomProperties() && RealtimeRoom::SetCustomProperties(properties);
  }
  // Sends an event to everyone in the room; it comes back to this device in the next update.
  virtual void RaiseEvent(const NetworkEventData& eventData) { onRaiseEvent(ENetworkEventCode::Room, eventData); }
  // Called when an event for the room arrives.
  virtual void HandleEventRecived(int /*actorNumber*/, const NetworkEventData& /*eventData*/) {}
  // Called when the service has answered a call.
  virtual void HandleWebRpcResponse(const PropertyTable& /*parameters*/) {}
  // If this device is the master, makes the next player who is there the master. Returns whether the service was asked.
  bool ChangeMasterClientIfAvailble();

 protected:
  virtual bool CheckIfClientIsReadyToSetCustomProperties() const { return IsJoined(); }

 private:
  NetworkGameEventHandler onRaiseEvent;
};

}  // namespace ludo
