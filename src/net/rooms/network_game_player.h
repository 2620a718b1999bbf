#pragma once

#include "net/rooms/network_event_data.h"
#include "platform/base/callback.h"
#include "platform/realtime/realtime_player.h"

namespace ludo {

// Takes the events that rooms and players raise.
using NetworkGameEventHandler = Callback<void(ENetworkEventCode, const NetworkEventData&)>;

// Base of the game's players of a room. The game's builder makes them, one for each player of each room, and one for this device's
// player that moves from room to room.
class ANetworkGamePlayer : public RealtimePlayer {
 public:
  ANetworkGamePlayer(std::string nickName, int actorNumber, bool isLocal, PropertyTable playerProperties,
                     NetworkGameEventHandler networkGameEventHandler)
      : RealtimePlayer(std::move(nickName), actorNumber, isLocal, std::move(playerProperties)),
        onRaiseEvent(std::move(networkGameEventHandler)) {}

  // Called when an event that this player has sent arrives.
  virtual void HandleEventRecived(const NetworkEventData& /*eventData*/) {}

 protected:
  NetworkGameEventHandler onRaiseEvent;
};

}  // namespace ludo
