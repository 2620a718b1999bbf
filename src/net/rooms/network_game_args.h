#pragma once

#include <string>

#include "platform/base/ordered_map.h"

namespace ludo {

// What a room operation of the runner needs to know.
struct NetworkGameArgs {
  // For a new room: the properties by which strangers find it. For a search: the properties that the room must have.
  OrderedMap<std::string, std::string> MatchmakingParameters;
  std::string RoomName;  // empty: the service names a new room
  uint8_t PlayersCount = 0;
  int32_t PlayerTtl = 0;     // milliseconds for which the seat of a lost player is kept; -1: as long as the room lives
  int32_t EmptyRoomTtl = 0;  // milliseconds for which the room is kept after the last player has gone
  bool SuppressRoomEvents = false;
  bool IsOffline = false;
};

}  // namespace ludo
