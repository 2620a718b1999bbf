/*
 * Sorts rooms into queues, finds one for a searching player, and keeps each room's next deadline.
 * A room and a search meet when `QueueOf` gives both the same text. `File` derives a room's
 * queueing and deadline afresh from its state, and `SetQueued` and `SetDue` touch the shared maps
 * only when something differs. Vain searches are noted by user and room origin, and `FindMatch`
 * then passes over rooms of that origin.
 */
#include "platform/realtime/rooms_core.h"

#include <algorithm>

#include "platform/realtime/room_options.h"

namespace ludo {

static constexpr int64_t longestSearchMicros = 15'000'000;

// The name of the queue for these properties, whatever their order.
static std::string QueueOf(const auto& roomOrClient, const PropertyTable& wanted) {
  std::vector<std::string> entries;
  for (auto& [key, value] : wanted)
    entries.push_back(std::to_string(static_cast<int>(key.Property())) + ' ' + key.Text() + '=' + value.AsText().value_or(""));
  std::ranges::sort(entries);
  std::string queue = roomOrClient.realm + '\n' + std::to_string(roomOrClient.version);
  for (const std::string& entry : entries) queue += '\n' + entry;
  return queue;
}

std::string RoomsCore::LobbyQueueOf(const Room& room) {
  const PropertyTable& properties = room.properties;
  if (properties.Get(RoomProperty::NamesForLobby).Text().empty()) return "";
  // The player limit is part of the name, so a search must ask for the same limit and exactly the
  // properties shown.
  PropertyTable shown{{RoomProperty::MaxPlayers, properties.Get(RoomProperty::MaxPlayers)}};
  for (const std::string& name : NetworkRoomOptions::FromProperties(properties).CustomRoomPropertiesForLobby)
    shown[name] = properties.Get(name);
  return QueueOf(room, shown);
}

RoomsCore::Room* RoomsCore::FindMatch(const Client& client, const PropertyTable& expected) {
  auto queue = queues.find(QueueOf(client, expected));
  if (queue == queues.end() || vainSearches.WereMany(client.userId)) return nullptr;
  // The map is ordered by room number, so the oldest suitable room wins. Rooms where the user
  // still has a seat are skipped.
  for (auto& [number, room] : queue->second)
    if (!room->FindUser(client.userId) && !vainSearches.Contain(client.userId, room->origin)) return room;
  return nullptr;
}

void RoomsCore::NoteVainSearches(const std::vector<Waiting>& searchers, const Room& room) {
  for (const Waiting& one : searchers)
    if (const auto client = clients.find(one.connection); one.request.kind == Kind::JoinRandomOrCreateRoom && client != clients.end())
      vainSearches.Note(client->second.userId, room.origin, now);
}

// Remembers a search that led to no match. Losing the connection in the first seconds doesn't count, because it may only be a bad line.
void RoomsCore::NoteIfVain(const Actor& leaver, const Room& room, bool isGivenUp) {
  // For a player who entered at second 100, a closed room counts as never begun if `quietFrom` is
  // before second 120, which is 100 + 15 + 5.
  const bool neverBegan = room.Setting(RoomProperty::IsOpen) || room.quietFrom < leaver.enteredAt + longestSearchMicros + LongestQuiet;
  if (leaver.isSearcher && neverBegan && (isGivenUp || now - leaver.enteredAt > longestSearchMicros))
    vainSearches.Note(leaver.userId, room.origin, now);
}

void RoomsCore::File(Room& room) {
  const bool isAlive = room.heldUntil || (room.isSetUp && room.quietFrom > now);
  SetQueued(room, !room.queue.empty() && room.Setting(RoomProperty::IsOpen) && room.Setting(RoomProperty::IsVisible) && isAlive &&
                      HasFreeSeat(room));
  // Zero means no deadline, so it becomes `Forever` here, or it would win every comparison. With
  // `keptUntil` 50 and an away seat that ends at 30, the room is due at 30.
  int64_t due = std::min(room.heldUntil ? room.heldUntil : Forever, room.keptUntil ? room.keptUntil : Forever);
  // The quiet time matters only while it can take the room out of its queue, and a held room stays
  // in regardless.
  if (room.isQueued && !room.heldUntil) due = std::min(due, room.quietFrom);
  for (const Actor& actor : room.actors)
    if (!actor.connection) due = std::min(due, actor.keptUntil);
  SetDue(room, due == Forever ? 0 : due);
}

void RoomsCore::SetQueued(Room& room, bool isQueued) {
  if (std::exchange(room.isQueued, isQueued) == isQueued) return;
  // The room is looked up under its present `queue`, so that name must not change while the room
  // is queued.
  auto& queue = queues[room.queue];
  if (isQueued)
    queue[room.number] = &room;
  else
    queue.erase(room.number);
  if (queue.empty()) queues.erase(room.queue);
}

void RoomsCore::SetDue(Room& room, int64_t due) {
  if (room.due == due) return;
  // The old time is part of the key, so it is needed to erase the old entry. The room number lets
  // several rooms share a time.
  deadlines.erase({std::exchange(room.due, due), room.number});
  if (due) deadlines[{due, room.number}] = &room;
}

}  // namespace ludo
