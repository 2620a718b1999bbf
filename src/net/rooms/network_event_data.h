#pragma once

#include <optional>
#include <string>

#include "platform/realtime/property_table.h"

namespace ludo {

// The two kinds of game events: events of the room, and events of the player who sends them.
enum class ENetworkEventCode : uint8_t { Room = 1, Player = 2 };

// A game event: its kind, which the game defines, and its content as JSON.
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
