#pragma once

#include <memory>
#include <string>

#include "platform/realtime/property_table.h"

namespace ludo {

class RoomsClient;

// A player of a room as this device knows it; the game derives its own class from it. A room holds its players. The rooms client holds this
// device's player, who moves from room to room. All devices in a room share the players' properties.
class RealtimePlayer : public std::enable_shared_from_this<RealtimePlayer> {
 public:
  RealtimePlayer(std::string nickName, int actorNumber, bool isLocal, PropertyTable properties);
  virtual ~RealtimePlayer() = default;

  const std::string& NickName() const { return nickName; }
  // The number in the room, given in the order of entering from 1 on; -1 outside a room.
  int ActorNumber() const { return actorNumber; }
  bool IsLocal() const { return isLocal; }
  // Whether the player is away and may return to the seat.
  bool IsInactive() const { return isInactive; }
  // Whether the player has been away and returned.
  bool HasRejoined() const { return hasRejoined; }

  // Changes properties here at once and sends them to the others. Outside a room, they are sent when the player enters the next one. Only
  // possible for this device's player; returns false for all others.
  virtual bool SetCustomProperties(const PropertyTable& properties);

 protected:
  // The player's properties at the start of an offline room.
  virtual PropertyTable CreatePropertiesForOfflineGame() const { return {}; }
  // Called with every change of the properties, by this or another device.
  virtual void InternalCacheProperties(const PropertyTable& /*changes*/) {}

 private:
  friend class RoomsClient;
  void CacheProperties(const PropertyTable& changes);

  std::string nickName;
  int actorNumber;
  bool isLocal, isInactive = false, hasRejoined = false;
  PropertyTable properties;
  RoomsClient* client = nullptr;  // only set for this device's player
};

}  // namespace ludo
