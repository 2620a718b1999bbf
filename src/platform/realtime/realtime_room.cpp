/*
 * Keeps this device's view of a room and turns wishes to change it into messages for the rooms
 * client. The setters change their field here at once and then send, while `SetMasterClient` and
 * `AskForCustomProperties` only send and leave this object as it is.
 */
#include "platform/realtime/realtime_room.h"

#include "platform/realtime/rooms_client.h"

namespace ludo {

RealtimeRoom::RealtimeRoom(std::string name, const NetworkRoomOptions& options, bool isOffline)
    : name(std::move(name)),
      roomOptions(options),
      isOffline(isOffline),
      isVisible(options.IsVisible),
      isOpen(options.IsOpen),
      maxPlayers(options.MaxPlayers),
      emptyRoomTtl(options.EmptyRoomTtl) {}

RealtimePlayer* RealtimeRoom::FindPlayer(int actorNumber) const {
  auto found = players.find(actorNumber);
  return found == players.end() ? nullptr : found->second.get();
}

bool RealtimeRoom::IsJoined() const { return client && client->InRoom(); }

// `masterClientId` is 0 until a property names the master. Players in a room have numbers from 1
// on, so until then nobody counts as the master.
bool RealtimeRoom::IsLocalPlayerMaster() const { return client && client->LocalPlayer()->ActorNumber() == masterClientId; }

bool RealtimeRoom::SetMasterClient(int actorNumber) {
  return IsJoined() && !isOffline && IsLocalPlayerMaster() && client->Send({RoomsMessage::Kind::Master, actorNumber});
}

void RealtimeRoom::SetVisible(bool visible) {
  isVisible = visible;
  SendSetting(RoomProperty::IsVisible, visible);
}

void RealtimeRoom::SetOpen(bool open) {
  isOpen = open;
  SendSetting(RoomProperty::IsOpen, open);
}

void RealtimeRoom::SetEmptyRoomTtl(int milliseconds) {
  emptyRoomTtl = milliseconds;
  SendSetting(RoomProperty::EmptyRoomTtl, milliseconds);
}

void RealtimeRoom::SendSetting(RoomProperty property, Scalar value) {
  // Outside the room or offline, the setting has changed in this object only.
  if (!IsJoined() || isOffline) return;
  RoomsMessage message{RoomsMessage::Kind::RoomProperties};
  message.table[property] = std::move(value);
  client->Send(std::move(message));
}

bool RealtimeRoom::SetCustomProperties(const PropertyTable& changes) { return IsJoined() && client->SendRoomProperties(changes); }

bool RealtimeRoom::AskForCustomProperties(const PropertyTable& changes, const PropertyTable& expected) {
  if (!IsJoined() || isOffline) return false;
  RoomsMessage message{RoomsMessage::Kind::RoomProperties};
  message.table = changes;
  message.expected = expected;
  return client->Send(std::move(message));
}

void RealtimeRoom::CacheProperties(const PropertyTable& changes, int changesWriter) {
  // Set before the hook is called, so that an override can ask `Writer` whose changes it is
  // reading.
  writer = changesWriter;
  for (auto& [key, value] : changes) {
    // The service's own keys update the fields before the hook runs, so `IsOpen` and the others
    // already give the new values there. A text key of the game never equals one of these.
    if (key == RoomProperty::IsVisible) isVisible = value.AsFlag();
    if (key == RoomProperty::IsOpen) isOpen = value.AsFlag();
    if (key == RoomProperty::EmptyRoomTtl) emptyRoomTtl = static_cast<int>(value.AsInteger());
    if (key == RoomProperty::MasterClientId) masterClientId = static_cast<int>(value.AsInteger());
  }
  InternalCacheProperties(changes);
}

}  // namespace ludo
