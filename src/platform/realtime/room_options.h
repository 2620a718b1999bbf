#pragma once

#include <string>
#include <vector>

#include "platform/realtime/property_table.h"

namespace ludo {

// How a room is made.
struct NetworkRoomOptions {
  bool IsVisible = true;  // whether strangers are matched into it
  bool IsOpen = true;     // whether new players can enter
  uint8_t MaxPlayers = 0;
  int32_t PlayerTtl = 0;
  int32_t EmptyRoomTtl = 0;
  bool CleanupCacheOnLeave = true;
  PropertyTable CustomRoomProperties;
  std::vector<std::string> CustomRoomPropertiesForLobby;
  bool SuppressRoomEvents = false;  // despite its name: an offline room raises events only with it
  // Options of other services. Ours has no plug-ins, tells players only each other's numbers, keeps properties without a value, and never
  // sends a change back to its writer.
  std::vector<std::string> Plugins;
  bool SuppressPlayerInfo = false, PublishUserId = false, DeleteNullProperties = false, BroadcastPropsChangeToAll = true;

  // The options as the service's own room properties, with player 1 as the master.
  PropertyTable ToProperties() const;
  // The options of a room whose properties are known.
  static NetworkRoomOptions FromProperties(const PropertyTable& properties);
};

}  // namespace ludo
