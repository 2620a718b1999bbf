#pragma once

#include <string>
#include <vector>

#include "platform/realtime/property_table.h"

namespace ludo {

// The settings with which a room is made.
struct NetworkRoomOptions {
  bool IsVisible = true;  // whether searching players can be sent into the room
  bool IsOpen = true;     // whether new players can enter
  uint8_t MaxPlayers = 0;
  int32_t PlayerTtl = 0;
  int32_t EmptyRoomTtl = 0;
  bool CleanupCacheOnLeave = true;
  PropertyTable CustomRoomProperties;
  std::vector<std::string> CustomRoomPropertiesForLobby;
  bool SuppressRoomEvents = false;  // despite its name, an offline room raises events only if this is true
  // Our service ignores these options, which other services have. Ours has no plug-ins, tells players only each other's numbers, keeps
  // properties without a value, and sends a change back to its writer only if it had `expected` values.
  std::vector<std::string> Plugins;
  bool SuppressPlayerInfo = false, PublishUserId = false, DeleteNullProperties = false, BroadcastPropsChangeToAll = true;

  // The options as the service's own room properties, with player 1 as the master.
  PropertyTable ToProperties() const;
  // The options of a room whose properties are known.
  static NetworkRoomOptions FromProperties(const PropertyTable& properties);
};

}  // namespace ludo
