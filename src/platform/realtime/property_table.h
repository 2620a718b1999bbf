#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/enum_names.h"
#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

// The properties of a room to which the service itself gives a meaning. All others belong to the game.
enum class RoomProperty : uint8_t {
  EmptyRoomTtl = 245,  // milliseconds for which a room without active players is kept
  PlayerTtl = 246,     // milliseconds for which the seat of an absent player is kept; negative: as long as the room lives
  MasterClientId = 248,
  CleanupCacheOnLeave = 249,
  NamesForLobby = 250,  // names of the properties that a search compares, joined with commas
  // The numbers of the players in the match, joined with commas. The master sets this once. From then on, the service takes no changes from
  // other devices in the room.
  Players = 251,
  IsOpen = 253,
  IsVisible = 254,
  MaxPlayers = 255  // 0: any number
};
// A message with any other number is refused.
LUDO_ENUM_NAMES(RoomProperty, EmptyRoomTtl, PlayerTtl, MasterClientId, CleanupCacheOnLeave, NamesForLobby, Players, IsOpen, IsVisible,
                MaxPlayers)

// A key of a property table: a text of the game's, or one of the service's own.
class PropertyKey {
 public:
  PropertyKey(const char* text) : text(text) {}
  PropertyKey(std::string_view text) : text(text) {}
  PropertyKey(std::string text) : text(std::move(text)) {}
  PropertyKey(RoomProperty property) : property(property) {}

  // Whether it is one of the service's own keys, which `Property` then returns.
  bool IsReserved() const { return property != RoomProperty(); }
  RoomProperty Property() const { return property; }
  const std::string& Text() const { return text; }

  friend bool operator==(const PropertyKey&, const PropertyKey&) = default;
  template <class T>
  requires std::convertible_to<const T&, std::string_view>
  friend bool operator==(const PropertyKey& key, const T& text) { return !key.IsReserved() && key.text == std::string_view(text); }

 private:
  std::string text;
  RoomProperty property{};
};

// What rooms, players and events carry between devices: plain values under keys, in the order in which they were written.
using PropertyTable = OrderedMap<PropertyKey, Scalar>;

// Puts the values of `changes` into `table`.
inline void MergeInto(PropertyTable& table, const PropertyTable& changes) {
  for (auto& [key, value] : changes) table[key] = value;
}

}  // namespace ludo
