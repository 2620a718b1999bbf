#pragma once

#include <optional>
#include <string>

#include "platform/realtime/property_table.h"

namespace ludo {

// The two channels of game events: to a room as a whole, and to the player who sent it.
enum class ENetworkEventCode : uint8_t { Room = 1, Player = 2 };

// What a game event says: its kind, which is the game's, and its content as JSON.
struct NetworkEventData {
  uint8_t CustomCode = 0;
  std::optional<std::string> JsonData;
};

// The form in which game events travel.
struct HashtableExtension {
  static PropertyTable ToServiceHashtable(const NetworkEventData& eventData);
  // None when the table holds no game event: other devices in a room can send any table.
  static std::optional<NetworkEventData> ToNetworkEventData(const PropertyTable& table);
};

}  // namespace ludo
