/*
 * Turns rooms into bytes and back, either all together with `Save` or one changed room at a time
 * with `TakeChanges`. Both forms are a version byte followed by wire messages, and `Restore` reads
 * either, telling the messages apart by their kind. `NoteChange` and `HurryToSave` put the keys of
 * rooms into `changed`, which `TakeChanges` empties from the front. A room is written as it is
 * when taken, not as it was when it changed.
 */
#include "platform/realtime/rooms_core.h"

#include <algorithm>
#include <utility>

#include "platform/realtime/wire.h"

namespace ludo {

static constexpr char saveVersion = 1;
// The least time for which a restored room is kept. Its match may have begun before the service ended, although the saved room doesn't show
// this.
static constexpr int64_t shortestLifeAfterRestart = 60'000;

// A room is saved as the message that players get when they enter it. `expected` holds what players don't need to know.
void RoomsCore::Save(const Room& room, std::string& bytes) {
  RoomsMessage saved{.kind = Kind::EnteredRoom, .actor = room.lastActor, .text = room.name, .table = room.properties};
  // The version goes in as a line of its own before the region: "app\neu" with version 7 is saved
  // as "app\n7\neu". `Restore` cuts it out again.
  const size_t region = room.realm.find('\n') + 1;
  saved.expected = {{"realm", std::string(room.realm).insert(region, std::to_string(room.version) + '\n')},
                    {"maker", room.maker},
                    {"origin", room.origin}};
  if (room.isGivenUp) saved.expected["isGivenUp"] = true;
  for (const Actor& actor : room.actors) {
    saved.actors.push_back(actor.Describe());
    // `Restore` finds the user of a seat under the seat's number in decimal digits.
    saved.expected[std::to_string(actor.number)] = actor.userId;
  }
  wire::Write(bytes, saved);
}

void RoomsCore::SaveMemoryId(std::string& bytes) const { wire::Write(bytes, RoomsMessage{.kind = Kind::Connected, .text = memoryId}); }

std::string RoomsCore::Save() const {
  std::string bytes(1, saveVersion);
  SaveMemoryId(bytes);
  for (auto& [key, room] : rooms)
    if (!room.actors.empty()) Save(room, bytes);
  return bytes;
}

// `memoryId` is saved like a room with an empty key.
void RoomsCore::RememberChanges() {
  remembersChanges = true;
  // The empty key with time 0 goes to the front, so that the id is taken before the rooms.
  changed.emplace_front(0, "");
  for (auto& [key, room] : rooms) NoteChange(room);
  for (const std::string& key : abandonedByAge) changed.emplace_back(now, key);
}

void RoomsCore::NoteChange(Room& room) {
  changes++;
  // The flag keeps a room to one ordinary entry until it is taken. Later changes don't move its
  // time, so a busy room isn't put off again and again.
  if (remembersChanges && !std::exchange(room.isChanged, true)) changed.emplace_back(now, room.realm + '\n' + room.name);
}

void RoomsCore::HurryToSave(const Room& room) {
  // Time 0 at the front gets past the age limit of `TakeChanges`. The entry yields nothing unless
  // `NoteChange` has marked the room too, and the room's ordinary entry stays behind, to be
  // skipped later.
  if (remembersChanges) changed.emplace_front(0, room.realm + '\n' + room.name);
}

std::vector<RoomsCore::SavedRoom> RoomsCore::TakeChanges(int64_t before, size_t most) {
  std::vector<SavedRoom> taken;
  for (; !changed.empty() && changed.front().first < before && taken.size() < most; changed.pop_front()) {
    const auto room = rooms.find(changed.front().second);
    if (room != rooms.end() && !std::exchange(room->second.isChanged, false)) continue;  // it was taken earlier, because of `HurryToSave`
    taken.push_back({std::move(changed.front().second), ""});
    SavedRoom& one = taken.back();
    // Assigning the character leaves just the version byte in the string, and the message is
    // appended to it.
    if (one.key.empty()) SaveMemoryId(one.bytes = saveVersion);
    // A room that is gone or has no seats gets no bytes here, unless its key is among the
    // abandoned matches.
    if (room != rooms.end() && !room->second.actors.empty())
      Save(room->second, one.bytes = saveVersion);
    else if (const auto match = abandoned.find(one.key); match != abandoned.end())
      wire::Write(one.bytes = saveVersion, match->second);
  }
  return taken;
}

bool RoomsCore::Restore(std::string_view bytes) {
  if (bytes.empty()) return true;
  if (bytes[0] != saveVersion) return false;
  bytes.remove_prefix(1);
  // A refused room only clears this flag, and reading goes on. An unreadable message ends the
  // reading, but what was restored before it stays.
  bool areAllUsed = true;
  while (!bytes.empty()) {
    RoomsMessage saved;
    if (!wire::Read(bytes, saved)) return false;
    if (saved.kind == Kind::Connected)
      memoryId = saved.text;
    else if (saved.kind == Kind::EnterFailed)
      NoteAbandoned(saved);
    else
      areAllUsed &= Restore(saved);
  }
  return areAllUsed;
}

bool RoomsCore::Restore(const RoomsMessage& saved) {
  const auto text = [&](const PropertyKey& key) { return saved.expected.Get(key).AsText().value_or(""); };
  std::string realm = text("realm");  // the program's name, the version and the region, in a line each
  const size_t begin = realm.find('\n') + 1, end = realm.rfind('\n') + 1;
  const int version = VersionOf(std::string_view(realm).substr(begin, end - begin));
  Room room{.realm = realm.erase(begin, end - begin),
            .name = saved.text,
            .maker = text("maker"),
            .origin = text(saved.expected.Contains("origin") ? "origin" : "maker"),
            .version = version,
            .properties = saved.table,
            .lastActor = saved.actor,
            .isGivenUp = saved.expected.Contains("isGivenUp"),
            .isRestored = true};
  for (const RoomActor& one : saved.actors) {
    Actor actor{.number = one.number,
                .userId = text(std::to_string(one.number)),
                .hasRejoined = one.hasRejoined,
                .properties = one.properties,
                .keptUntil = SeatKeptUntil(room)};
    const int32_t before = room.actors.empty() ? 0 : room.actors.back().number;
    // Seat numbers must rise from above 0 up to `lastActor`: with `lastActor` 3, seats 1 and 3
    // pass, but 3 before 1, or a 4, fails. Nothing is registered yet, so a refused room leaves no
    // trace.
    if (actor.number <= before || actor.number > room.lastActor || actor.userId.empty() || room.FindUser(actor.userId)) return false;
    room.bytes += BytesOf(actor);
    room.actors.push_back(std::move(actor));
  }
  const bool isServed = std::ranges::find(regions, room.realm.substr(room.realm.rfind('\n') + 1)) != regions.end();
  if (!isServed || room.actors.empty() || room.actors.size() > limits.seats || FindRoom(room.realm, room.name)) return false;

  room.number = ++lastRoom;
  room.queue = LobbyQueueOf(room);
  room.isSetUp = true;
  // The seats' bytes are taken out of the room first, so that `CountBytes` gets the whole sum
  // once.
  const size_t bytes = std::exchange(room.bytes, 0) + RoomBytes + BytesOf(room.properties) + 2 * room.queue.size();
  // The pointers below must refer to the element in the map, which stays in place when the map
  // grows, and not to the local room.
  Room& kept = rooms[room.realm + '\n' + room.name] = std::move(room);
  roomsByNumber[kept.number] = &kept;
  CountShare(kept);
  CountBytes(kept, bytes);
  for (const Actor& actor : kept.actors) seatsByUser[actor.userId].push_back(&kept);
  NoteChange(kept);
  KeepEmpty(kept, isForOnePlayer ? 0 : shortestLifeAfterRestart);
  return true;
}

}  // namespace ludo
