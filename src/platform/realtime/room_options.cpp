/*
 * Turns the settings of a room into the reserved properties that describe it, and back.
 * ToProperties leaves out the custom properties, so its callers merge them in, while
 * FromProperties collects them again from the keys that aren't reserved.
 */
#include "platform/realtime/room_options.h"

namespace ludo {

PropertyTable NetworkRoomOptions::ToProperties() const {
  std::string names;
  // FromProperties splits this text at its commas, so a name must not contain one.
  for (const std::string& name : CustomRoomPropertiesForLobby) names += (names.empty() ? "" : ",") + name;
  return {{RoomProperty::CleanupCacheOnLeave, CleanupCacheOnLeave},
          {RoomProperty::EmptyRoomTtl, EmptyRoomTtl},
          {RoomProperty::IsOpen, IsOpen},
          {RoomProperty::IsVisible, IsVisible},
          {RoomProperty::MasterClientId, 1},
          {RoomProperty::MaxPlayers, MaxPlayers},
          {RoomProperty::PlayerTtl, PlayerTtl},
          {RoomProperty::NamesForLobby, names}};
}

NetworkRoomOptions NetworkRoomOptions::FromProperties(const PropertyTable& properties) {
  NetworkRoomOptions options;
  options.BroadcastPropsChangeToAll = false;
  // A table without this flag gives true, the same default as in the struct.
  options.IsVisible = properties.Get(RoomProperty::IsVisible, true).AsFlag();
  options.IsOpen = properties.Get(RoomProperty::IsOpen, true).AsFlag();
  options.MaxPlayers = static_cast<uint8_t>(properties.Get(RoomProperty::MaxPlayers).AsInteger());
  options.PlayerTtl = static_cast<int32_t>(properties.Get(RoomProperty::PlayerTtl).AsInteger());
  options.EmptyRoomTtl = static_cast<int32_t>(properties.Get(RoomProperty::EmptyRoomTtl).AsInteger());
  options.CleanupCacheOnLeave = properties.Get(RoomProperty::CleanupCacheOnLeave, true).AsFlag();
  std::string names = properties.Get(RoomProperty::NamesForLobby).AsText().value_or("");
  // With "a,b", the first round ends at 1 and takes "a", and the second finds no comma, takes the
  // rest and stops the loop. An empty text gives no names.
  for (size_t start = 0, end = 0; !names.empty() && end != names.npos; start = end + 1) {
    end = names.find(',', start);
    options.CustomRoomPropertiesForLobby.push_back(names.substr(start, end - start));
  }
  for (auto& [key, value] : properties)
    if (!key.IsReserved()) options.CustomRoomProperties[key] = value;
  return options;
}

}  // namespace ludo
