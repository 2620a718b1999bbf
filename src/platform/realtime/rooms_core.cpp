#include "platform/realtime/rooms_core.h"

#include <algorithm>
#include <limits>

#include "platform/base/guid.h"

namespace ludo {

namespace {

constexpr int64_t longestSilenceMicros = 10'000'000, longestSetUpMicros = 2'000'000, longestStepMicros = 2'000'000;
constexpr int64_t forever = std::numeric_limits<int64_t>::max();

RoomActor Describe(const auto& actor) { return {actor.number, actor.connection == 0, actor.hasRejoined, actor.properties}; }

// Clients choose the time, so it may be anything.
int64_t After(int64_t now, int64_t milliseconds) {
  return now + std::min<int64_t>(milliseconds, std::numeric_limits<int32_t>::max()) * 1000;
}

std::string LowerCase(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
  return text;
}

}  // namespace

RoomsCore::RoomsCore(std::vector<std::string> regions, Sender send) : regions(std::move(regions)), send(std::move(send)) {
  for (std::string& region : this->regions) region = LowerCase(region);
}

RoomsCore::Actor* RoomsCore::Room::FindActor(int64_t number) {
  auto found = std::find_if(actors.begin(), actors.end(), [&](const Actor& actor) { return actor.number == number; });
  return found == actors.end() ? nullptr : &*found;
}

RoomsCore::Actor* RoomsCore::Room::FindUser(const std::string& userId) {
  auto found = std::find_if(actors.begin(), actors.end(), [&](const Actor& actor) { return actor.userId == userId; });
  return found == actors.end() ? nullptr : &*found;
}

RoomsCore::Actor* RoomsCore::Room::FirstActive() {
  auto found = std::find_if(actors.begin(), actors.end(), [](const Actor& actor) { return actor.connection != 0; });
  return found == actors.end() ? nullptr : &*found;
}

bool RoomsCore::Room::HasFreeSeat() const {
  auto seats = static_cast<size_t>(Setting(RoomProperty::MaxPlayers));
  return seats == 0 || actors.size() + waiting.size() < seats;
}

RoomsCore::Room* RoomsCore::FindRoom(const std::string& realm, const std::string& name) {
  for (auto [entry, end] = roomsByName.equal_range(name); entry != end; ++entry)
    if (entry->second->realm == realm) return entry->second;
  return nullptr;
}

uint64_t RoomsCore::RoomOf(const std::string& userId, const std::string& name) const {
  for (auto [entry, end] = roomsByName.equal_range(name); entry != end; ++entry)
    if (entry->second->FindUser(userId)) return entry->second->number;
  return 0;
}

RoomsCore::Room* RoomsCore::FindMatch(const Client& client, const PropertyTable& expected) {
  for (Room& room : rooms) {
    bool fits = room.realm == client.realm && room.Setting(RoomProperty::IsOpen) && room.Setting(RoomProperty::IsVisible) &&
                room.HasFreeSeat() && !room.FindUser(client.userId);
    for (auto& [key, value] : expected) fits = fits && room.properties.Get(key) == value;
    if (fits) return &room;
  }
  return nullptr;
}

void RoomsCore::Tell(Room& room, const RoomsMessage& message, int32_t exceptActor) {
  for (const Actor& actor : room.actors)
    if (actor.connection && actor.number != exceptActor) send(actor.connection, message);
}

// --- time and connections ---

void RoomsCore::Update(int64_t newNow) {
  int64_t passed = newNow - std::exchange(now, newNow);
  std::vector<ConnectionId> silent;
  for (auto& [connection, client] : clients) {
    // What the service itself slept through is nobody's silence.
    if (passed > longestStepMicros) client.lastHeard += passed;
    if (now - client.lastHeard > longestSilenceMicros) silent.push_back(connection);
  }
  for (ConnectionId connection : silent) {
    send(connection, {.kind = Kind::Disconnected, .number = static_cast<int32_t>(EDisconnectionReason::ServerTimeout)});
    Closed(connection);
  }
  for (auto next = rooms.begin(); next != rooms.end();) {
    Room& room = *next++;
    if (room.heldUntil && room.heldUntil <= now) LetOthersIn(room);
    RemoveExpiredActors(room);
    if (room.keptUntil && room.keptUntil <= now) Remove(room);
  }
}

void RoomsCore::RemoveExpiredActors(Room& room) {
  for (size_t i = 0; i < room.actors.size();) {
    const Actor& actor = room.actors[i];
    if (actor.connection || actor.keptUntil > now) {
      i++;
      continue;
    }
    int32_t number = actor.number;
    room.actors.erase(room.actors.begin() + static_cast<std::ptrdiff_t>(i));
    Tell(room, {.kind = Kind::PlayerLeft, .actor = number});
  }
}

void RoomsCore::Connect(ConnectionId connection, const RoomsMessage& hello) {
  auto detail = [&](const char* key) { return hello.table.Get(key).AsText().value_or(""); };
  std::string region = LowerCase(detail("region")), userId = detail("userId");
  auto refuse = [&](EDisconnectionReason reason) {
    send(connection, {.kind = Kind::Disconnected, .number = static_cast<int32_t>(reason)});
  };
  if (std::find(regions.begin(), regions.end(), region) == regions.end()) return refuse(EDisconnectionReason::InvalidRegion);
  // A player without an id could not be told from the next one.
  if (userId.empty()) return refuse(EDisconnectionReason::InvalidAuthentication);
  Closed(connection);
  clients[connection] = {detail("appId") + '\n' + detail("appVersion") + '\n' + region, userId, nullptr, 0, now};
  send(connection, {Kind::Connected});
}

void RoomsCore::Closed(ConnectionId connection) {
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  Client client = found->second;
  clients.erase(found);
  if (client.room) Leave(client, true);
}

void RoomsCore::Receive(ConnectionId connection, const RoomsMessage& message) {
  if (message.kind == Kind::Connect) return Connect(connection, message);
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  Client& client = found->second;
  client.lastHeard = now;
  switch (message.kind) {
    case Kind::Ping:
      return send(connection, {Kind::Pong});
    case Kind::CreateRoom:
    case Kind::JoinRoom:
    case Kind::RejoinRoom:
    case Kind::JoinRandomOrCreateRoom:
      return Enter(connection, message);
    case Kind::LeaveRoom:
      if (client.room) Leave(client, message.flag);
      return send(connection, {Kind::LeftRoom});
    default:
      if (client.room) HandleInRoom(client, message);
  }
}

// --- entering ---

void RoomsCore::Refuse(ConnectionId connection, EFailToJoinReason reason, std::string text) {
  RoomsMessage answer{.kind = Kind::EnterFailed, .number = static_cast<int32_t>(reason)};
  answer.text = std::move(text);
  send(connection, std::move(answer));
}

void RoomsCore::Enter(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  if (client.room) return Refuse(connection, EFailToJoinReason::PeerAlreadyJoined);
  if (refuseEntry)
    if (auto refusal = refuseEntry(client.userId, request.text)) return Refuse(connection, refusal->reason, refusal->text);

  if (request.kind == Kind::CreateRoom) return Create(connection, request);
  if (request.kind != Kind::JoinRandomOrCreateRoom) return EnterNamed(connection, request);
  Room* room = FindMatch(client, request.expected);
  room ? AddActor(connection, *room, request) : Create(connection, request);
}

void RoomsCore::EnterNamed(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  Room* room = FindRoom(client.realm, request.text);
  if (!room) return Refuse(connection, EFailToJoinReason::GameDoesNotExist);
  Actor* actor = room->FindUser(client.userId);
  if (actor && actor->connection) return Refuse(connection, EFailToJoinReason::FoundActiveJoiner);
  if (request.kind == Kind::RejoinRoom) {
    // Every running match is closed and full, which keeps out others only.
    if (!actor) return Refuse(connection, EFailToJoinReason::RejoinerNotFound);
    actor->hasRejoined = true;
    return Seat(connection, *room, *actor);
  }
  if (actor) return Refuse(connection, EFailToJoinReason::FoundInactiveJoiner);
  if (!room->Setting(RoomProperty::IsOpen)) return Refuse(connection, EFailToJoinReason::GameClosed);
  if (!room->HasFreeSeat()) return Refuse(connection, EFailToJoinReason::GameFull);
  AddActor(connection, *room, request);
}

void RoomsCore::Create(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  // Whoever knows the name of a room can enter it and read its chat, so it must not be guessable.
  std::string name = request.text.empty() ? NewGuid() : request.text;
  if (FindRoom(client.realm, name)) return Refuse(connection, EFailToJoinReason::GameIdAlreadyExists);
  Room& room = rooms.emplace_back();
  room.realm = client.realm;
  room.name = name;
  room.number = ++lastRoom;
  roomsByName.emplace(name, &room);
  room.properties = request.table;
  AddActor(connection, room, request);
  room.heldUntil = now + longestSetUpMicros;
}

void RoomsCore::AddActor(ConnectionId connection, Room& room, const RoomsMessage& request) {
  if (room.heldUntil) return room.waiting.push_back({connection, request});
  Actor& actor = room.actors.emplace_back();
  actor.number = ++room.lastActor;
  actor.userId = clients.at(connection).userId;
  if (!request.actors.empty()) actor.properties = request.actors[0].properties;
  Seat(connection, room, actor);
}

void RoomsCore::Seat(ConnectionId connection, Room& room, Actor& actor) {
  actor.connection = connection;
  room.keptUntil = 0;
  Client& client = clients.at(connection);
  client.room = &room;
  client.actor = actor.number;

  // In a room that everybody had left, nobody else could do the master's work.
  Actor* master = room.FindActor(room.Setting(RoomProperty::MasterClientId));
  if (!master || !master->connection) room.properties[RoomProperty::MasterClientId] = actor.number;

  RoomsMessage welcome{.kind = Kind::EnteredRoom, .actor = actor.number, .flag = room.lastActor == 1 && !actor.hasRejoined};
  welcome.text = room.name;
  welcome.table = room.properties;
  for (const Actor& one : room.actors) welcome.actors.push_back(Describe(one));
  send(connection, std::move(welcome));

  RoomsMessage news{Kind::PlayerEntered};
  news.actors.push_back(Describe(actor));
  Tell(room, news, actor.number);
}

void RoomsCore::LetOthersIn(Room& room) {
  room.heldUntil = 0;
  for (Waiting& one : std::exchange(room.waiting, {}))
    if (clients.contains(one.connection)) Enter(one.connection, one.request);
}

// --- leaving ---

void RoomsCore::Leave(Client& client, bool keepsSeat) {
  Room& room = *std::exchange(client.room, nullptr);
  Actor& actor = *room.FindActor(client.actor);
  actor.connection = 0;
  int64_t playerTtl = room.Setting(RoomProperty::PlayerTtl);
  keepsSeat = keepsSeat && playerTtl != 0;
  if (keepsSeat)
    actor.keptUntil = playerTtl < 0 ? forever : After(now, playerTtl);
  else
    std::erase_if(room.actors, [&](const Actor& one) { return one.number == client.actor; });
  Tell(room, {.kind = Kind::PlayerLeft, .actor = client.actor, .flag = keepsSeat});

  if (Actor* next = room.FirstActive()) {
    // After the news of the leaving: both make the others look who plays next, and only one of them may see the new master.
    if (room.Setting(RoomProperty::MasterClientId) == client.actor) SetMaster(room, next->number);
    return;
  }
  int64_t emptyRoomTtl = room.Setting(RoomProperty::EmptyRoomTtl);
  if (emptyRoomTtl <= 0) return Remove(room);
  room.keptUntil = After(now, emptyRoomTtl);
  if (room.heldUntil) LetOthersIn(room);
}

void RoomsCore::Remove(Room& room) {
  std::vector<Waiting> waiting = std::move(room.waiting);
  auto [first, last] = roomsByName.equal_range(room.name);
  roomsByName.erase(std::find_if(first, last, [&](const auto& entry) { return entry.second == &room; }));
  std::erase_if(rooms, [&](const Room& one) { return &one == &room; });
  for (Waiting& one : waiting) {
    if (!clients.contains(one.connection)) continue;
    if (one.request.kind == Kind::JoinRoom)
      Refuse(one.connection, EFailToJoinReason::GameWasRemoved);
    else
      Enter(one.connection, one.request);
  }
}

// --- in a room ---

void RoomsCore::SetMaster(Room& room, int32_t actor) {
  room.properties[RoomProperty::MasterClientId] = actor;
  Tell(room, {.kind = Kind::Master, .actor = actor});
}

void RoomsCore::HandleInRoom(Client& client, const RoomsMessage& message) {
  Room& room = *client.room;
  Actor& actor = *room.FindActor(client.actor);
  switch (message.kind) {
    case Kind::Settled:
      if (room.heldUntil) LetOthersIn(room);
      return;
    case Kind::RoomProperties:
      return ChangeProperties(client, message.table);
    case Kind::PlayerProperties:
      MergeInto(actor.properties, message.table);
      return Tell(room, {.kind = Kind::PlayerProperties, .actor = actor.number, .table = message.table}, actor.number);
    case Kind::Event:
      return Tell(room, {.kind = Kind::Event, .actor = actor.number, .number = message.number, .table = message.table}, actor.number);
    case Kind::Master: {
      Actor* next = room.FindActor(message.actor);
      if (room.Setting(RoomProperty::MasterClientId) == actor.number && next && next->connection) SetMaster(room, next->number);
      return;
    }
    default:
      return;
  }
}

void RoomsCore::ChangeProperties(Client& client, const PropertyTable& changes) {
  PropertyTable allowed;
  for (auto& [key, value] : changes) {
    bool isSetting = key == RoomProperty::IsOpen || key == RoomProperty::IsVisible || key == RoomProperty::EmptyRoomTtl;
    if (isSetting || !key.IsReserved()) allowed[key] = value;
  }
  if (allowed.empty()) return;
  MergeInto(client.room->properties, allowed);
  Tell(*client.room, {.kind = Kind::RoomProperties, .table = allowed}, client.actor);
}

}  // namespace ludo
