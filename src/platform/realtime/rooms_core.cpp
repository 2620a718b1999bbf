/*
 * Holds the state of the rooms service: connected clients, rooms, and the seats of players who may
 * be away. Messages come in through Receive, which changes a room and tells its connected actors
 * through Tell. Update moves the time on, drops clients that have been silent too long and works
 * through the rooms whose deadlines have come. Receive, Closed and Update all end with
 * EnterWhoWaited, so that it meets the rooms as these calls have left them.
 */
#include "platform/realtime/rooms_core.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "platform/base/guid.h"
#include "platform/base/unicode.h"

namespace ludo {

static constexpr int64_t longestSilenceMicros = 10'000'000, longestStepMicros = 2'000'000;

// Counts the fixed size of both objects plus their texts. A text key "abc" with the text "hello"
// costs 8 bytes on top of the fixed part.
size_t RoomsCore::BytesOf(const PropertyKey& key, const Scalar& value) {
  return sizeof key + sizeof value + key.Text().size() + value.Text().size();
}

size_t RoomsCore::BytesOf(const PropertyTable& table) {
  size_t bytes = 0;
  for (auto& [key, value] : table) bytes += BytesOf(key, value);
  return bytes;
}

size_t RoomsCore::BytesOf(const Actor& actor) { return SeatBytes + BytesOf(actor.properties); }

// Reads the leading digits only, so "12.3" gives 12. A text that doesn't start with a number, or
// whose number is too large, gives 0.
int RoomsCore::VersionOf(std::string_view text) {
  int version = 0;
  std::from_chars(text.data(), text.data() + text.size(), version);
  return version;
}

RoomsCore::RoomsCore(std::vector<std::string> regions, Sender send, RoomsLimits limits)
    : memoryId(NewGuid()), regions(std::move(regions)), send(std::move(send)), limits(limits) {
  // Connect compares regions exactly after putting the client's region in lower case, so these
  // must be in lower case too. The parameter has been moved from, hence `this->`.
  for (std::string& region : this->regions) region = ToLowerAscii(region);
}

RoomActor RoomsCore::Actor::Describe() const { return {number, connection == 0, hasRejoined, properties}; }

RoomsCore::Actor* RoomsCore::Room::FindActor(int64_t number) {
  auto found = std::find_if(actors.begin(), actors.end(), [&](const Actor& actor) { return actor.number == number; });
  return found == actors.end() ? nullptr : &*found;
}

RoomsCore::Actor* RoomsCore::Room::FindUser(const std::string& userId) {
  auto found = std::find_if(actors.begin(), actors.end(), [&](const Actor& actor) { return actor.userId == userId; });
  return found == actors.end() ? nullptr : &*found;
}

// Ranks a connected player 2, another connected actor 1 and an absent one 0. The first of the
// highest rank wins: with ranks 0, 1, 2, 2 it is the third actor. The result is null if nobody is
// connected.
RoomsCore::Actor* RoomsCore::Room::FirstActive() {
  const auto rank = [this](const Actor& actor) { return actor.connection ? 1 + IsPlayer(actor) : 0; };
  const auto found = std::ranges::max_element(actors, {}, rank);
  return found == actors.end() || !found->connection ? nullptr : &*found;
}

// The commas around both texts keep number 1 from being found in "12,3". As long as the property
// holds no text, everyone counts as a player.
bool RoomsCore::Room::IsPlayer(const Actor& actor) const {
  const Scalar players = properties.Get(RoomProperty::Players);
  const std::string numbers = ',' + players.AsText().value_or("") + ',';
  return !players.IsText() || numbers.find(',' + std::to_string(actor.number) + ',') != std::string::npos;
}

// The realm is part of the key, so rooms of the same name in two apps or regions stay apart.
RoomsCore::Room* RoomsCore::FindRoom(const std::string& realm, const std::string& name) {
  auto found = rooms.find(realm + '\n' + name);
  return found == rooms.end() ? nullptr : &found->second;
}

uint64_t RoomsCore::RoomOf(const std::string& userId, const std::string& name) const {
  const auto own = seatsByUser.find(userId);
  if (own == seatsByUser.end()) return 0;
  const auto found = std::ranges::find(own->second, name, &Room::name);
  return found == own->second.end() ? 0 : (*found)->number;
}

// Actors without a connection are passed over, and `send` isn't called if no receiver is left.
void RoomsCore::Tell(Room& room, const RoomsMessage& message, int32_t exceptActor) {
  receivers.clear();
  for (const Actor& actor : room.actors)
    if (actor.connection && actor.number != exceptActor) receivers.push_back(actor.connection);
  if (!receivers.empty()) send(receivers, message);
}

// --- time and connections ---

void RoomsCore::Update(int64_t newNow) {
  // `awake` leaves out steps of more than 2 seconds, in which this program itself stood still and
  // could hear nobody. Eleven steps of one second can make a client too silent, but one step of 30
  // seconds adds nothing.
  if (int64_t passed = newNow - std::exchange(now, newNow); passed <= longestStepMicros) awake += passed;
  vainSearches.Forget(now);
  // With a single player, the service runs in the same program as the game, and sleeps whenever the game does. So the player isn't dropped
  // for being silent.
  while (!isForOnePlayer && !bySilence.empty() && awake - clients.at(bySilence.front()).lastHeard > longestSilenceMicros)
    Disconnect(bySilence.front(), EDisconnectionReason::ServerTimeout);
  // The front room is looked up anew in each round, because the calls below can move or remove
  // rooms.
  while (!deadlines.empty() && deadlines.begin()->second->due <= now) {
    Room& room = *deadlines.begin()->second;
    if (room.heldUntil && room.heldUntil <= now) {
      LetOthersIn(room);  // this can remove the room
      continue;
    }
    RemoveExpiredActors(room);
    // A `keptUntil` of 0 sets no end. When the end has come, a room with at least two seats taken
    // is abandoned, and one with fewer is removed.
    if (!room.actors.empty() && (!room.keptUntil || room.keptUntil > now))
      File(room);
    else if (room.actors.size() > 1)
      Abandon(room);
    else
      Remove(room);  // the last player gets nothing back: a player who is losing must not gain by staying away
  }
  EnterWhoWaited();
}

void RoomsCore::RemoveExpiredActors(Room& room) {
  // Someone who is connected never expires, whatever `keptUntil` says.
  auto isExpired = [&](const Actor& actor) { return !actor.connection && actor.keptUntil <= now; };
  // The search starts again after each removal, because RemoveActor changes the list that the
  // iterator points into. For the same reason the number is copied first.
  for (auto actor = room.actors.begin(); (actor = std::ranges::find_if(room.actors, isExpired)) != room.actors.end();) {
    const int32_t number = actor->number;
    RemoveActor(room, number);
    Tell(room, {.kind = Kind::PlayerLeft, .actor = number});
  }
}

void RoomsCore::Connect(ConnectionId connection, const RoomsMessage& hello) {
  auto detail = [&](const char* key) { return hello.table.Get(key).AsText().value_or(""); };
  const std::string region = ToLowerAscii(detail("region")), userId = detail("userId");
  const std::string realm = detail("appId") + '\n' + region;
  if (std::ranges::find(regions, region) == regions.end()) return Disconnect(connection, EDisconnectionReason::InvalidRegion);
  // Players without an id could not be told apart.
  if (userId.empty()) return Disconnect(connection, EDisconnectionReason::InvalidAuthentication);
  if (std::max(realm.size(), userId.size()) > limits.nameBytes) return Disconnect(connection, OverLimit);
  // If this connection has said hello before, its earlier client must go first. Otherwise the old
  // entry in `bySilence` would stay behind.
  End(connection);
  std::string origin = originOf ? originOf(connection) : "";
  if (origin.empty()) origin = userId;
  // New clients go to the end of `bySilence` with the current time, which keeps the list ordered
  // by `lastHeard`. Update relies on this when it looks only at the front.
  clients[connection] = {.realm = realm,
                         .userId = userId,
                         .origin = std::move(origin),
                         .version = VersionOf(detail("appVersion")),
                         .oldestVersion = VersionOf(detail("oldestVersion")),
                         .isRegular = isRegular && isRegular(connection),
                         .lastHeard = awake,
                         .placeBySilence = bySilence.insert(bySilence.end(), connection)};
  Send(connection, {.kind = Kind::Connected, .text = memoryId});
}

// This also serves connections that Connect refuses. They may have no client yet, and End then
// does nothing.
void RoomsCore::Disconnect(ConnectionId connection, EDisconnectionReason reason) {
  Send(connection, {.kind = Kind::Disconnected, .number = static_cast<int32_t>(reason)});
  End(connection);
}

void RoomsCore::Closed(ConnectionId connection) {
  End(connection);
  EnterWhoWaited();
}

void RoomsCore::End(ConnectionId connection) {
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  // The client is taken out of both tables before it leaves its room, so that nothing that follows
  // from leaving can find it there. An entry left in `bySilence` would make `clients.at` throw in
  // Update.
  Client client = std::move(found->second);
  clients.erase(found);
  bySilence.erase(client.placeBySilence);
  if (client.room) Leave(client, Leaving::ByLoss, true);
}

void RoomsCore::Receive(ConnectionId connection, RoomsMessage message) {
  Handle(connection, std::move(message));
  EnterWhoWaited();
}

void RoomsCore::Handle(ConnectionId connection, RoomsMessage message) {
  if (message.kind == Kind::Connect) return Connect(connection, message);
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  Client& client = found->second;
  client.lastHeard = awake;
  // Moves the entry to the end without making `placeBySilence` invalid.
  bySilence.splice(bySilence.end(), bySilence, client.placeBySilence);
  switch (message.kind) {
    case Kind::Ping:
      // The number goes back unchanged, because the device compares it with its count of sleeps to
      // tell whether the answer is newer than its last sleep.
      return Send(connection, {.kind = Kind::Pong, .number = message.number});
    case Kind::CreateRoom:
    case Kind::JoinRoom:
    case Kind::RejoinRoom:
    case Kind::JoinRandomOrCreateRoom:
      return Enter(connection, message);
    case Kind::LeaveRoom:
      // The flag says whether the player keeps the seat. The answer below is sent even if there
      // was no room to leave.
      if (client.room) Leave(client, Leaving::ByRequest, message.flag);
      return Send(connection, {Kind::LeftRoom});
    default:
      if (client.room) HandleInRoom(client, std::move(message));
  }
}

// --- in a room ---

void RoomsCore::SetMaster(Room& room, int32_t actor) {
  // The property must change along with the news, because the checks for the master read it from
  // here.
  room.properties[RoomProperty::MasterClientId] = actor;
  NoteChange(room);
  Tell(room, {.kind = Kind::Master, .actor = actor});
}

void RoomsCore::HandleInRoom(Client& client, RoomsMessage message) {
  Room& room = *client.room;
  // Relies on `client.actor` having a seat for as long as `client.room` is set.
  Actor& actor = *room.FindActor(client.actor);
  if (!room.IsPlayer(actor)) return;
  switch (message.kind) {
    case Kind::Settled:
      if (room.isSetUp || room.Setting(RoomProperty::MasterClientId) != actor.number) return;
      // Each stored write of the master moves `quietFrom` to LongestQuiet after that moment, so it
      // lies ahead only if the last such write is recent.
      room.isSetUp = room.quietFrom > now;  // if the first player has written nothing, there is no match
      return room.heldUntil ? LetOthersIn(room) : File(room);
    case Kind::RoomProperties:
      return ChangeProperties(room, actor, std::move(message.table), message.expected);
    case Kind::PlayerProperties:
      // The writer's device has applied the change already. If it were just ignored, the two sides
      // would differ, so the connection ends instead.
      if (!Store(room, actor.properties, message.table)) return Disconnect(actor.connection, OverLimit);
      return Tell(room, {.kind = Kind::PlayerProperties, .actor = actor.number, .table = std::move(message.table)}, actor.number);
    case Kind::Event:
      return Tell(room, {.kind = Kind::Event, .actor = actor.number, .number = message.number, .table = std::move(message.table)},
                  actor.number);
    case Kind::Master: {
      Actor* next = room.FindActor(message.actor);
      // Only the present master can hand over the role, and only to someone who is connected.
      if (room.Setting(RoomProperty::MasterClientId) == actor.number && next && next->connection) SetMaster(room, next->number);
      return;
    }
    default:
      return;
  }
}

void RoomsCore::ChangeProperties(Room& room, const Actor& writer, PropertyTable changes, const PropertyTable& expected) {
  // If another device has changed an expected value first, nothing happens. The news of that change is already on the way to the writer.
  if (std::ranges::any_of(expected, [&](const auto& one) { return room.properties.Get(one.first) != one.second; })) return;
  const bool isMaster = room.Setting(RoomProperty::MasterClientId) == writer.number;
  bool hasSetting = false;
  std::vector<PropertyKey> forbidden;
  for (auto& [key, value] : changes) {
    bool isSetting = key == RoomProperty::IsOpen || key == RoomProperty::IsVisible || key == RoomProperty::EmptyRoomTtl;
    // The list of players can be written once, by the master. After that it is fixed, and with it
    // the result of IsPlayer.
    const bool namesPlayers = key == RoomProperty::Players && isMaster && !room.properties.Contains(key);
    if (!isSetting && !namesPlayers && key.IsReserved()) forbidden.push_back(key);
    hasSetting |= isSetting;
  }
  // Erased only now, because erasing inside the loop above would disturb its iteration.
  for (const PropertyKey& key : forbidden) changes.Erase(key);
  const RoomsMessage news{.kind = Kind::RoomProperties, .actor = writer.number, .table = std::move(changes)};
  if (news.table.empty()) return;
  if (!Store(room, room.properties, news.table)) return Disconnect(writer.connection, OverLimit);
  if (!expected.empty()) HurryToSave(room);
  // True for the master's first write after a silence of at least LongestQuiet. If that were 10
  // seconds, writes at 0 and 5 would move `quietFrom` to 10 and 15, and one at 20 would find the
  // room quiet. Writes of others leave the time alone.
  const bool wasQuiet = isMaster && std::exchange(room.quietFrom, now + LongestQuiet) <= now;
  if (hasSetting || wasQuiet) File(room);
  // A writer who named expected values also gets the news and so learns that the change took
  // effect. The 0 leaves nobody out.
  Tell(room, news, expected.empty() ? writer.number : 0);
}

bool RoomsCore::Store(Room& room, PropertyTable& table, const PropertyTable& changes) {
  // Everything is added up before anything is written, so a refused change leaves the table as it
  // was. Replacing a text of 5 bytes by one of 8 makes the room grow by 3.
  size_t count = table.size(), added = BytesOf(changes), removed = 0;
  for (auto& [key, value] : changes) {
    const Scalar* former = table.Find(key);
    former ? removed += BytesOf(key, *former) : count++;
  }
  // Once the service as a whole has reached `totalBytes`, the other limit for a room applies. A
  // change that doesn't make the room larger passes this check even if the room is over its limit.
  const size_t largest = totalBytes < limits.totalBytes ? limits.roomBytes : limits.matchBytes;
  if (count > limits.properties || (added > removed && room.bytes + added - removed > largest)) return false;
  // Other players can't remove a player's properties, so these have a limit of their own. Otherwise one player could fill the room.
  if (&table != &room.properties && BytesOf(table) + added - removed > limits.playerBytes) return false;
  MergeInto(table, changes);
  // Uses the sums from above, because the former values are gone after the merge.
  CountBytes(room, added, removed);
  NoteChange(room);
  return true;
}

}  // namespace ludo
