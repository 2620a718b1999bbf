#include "platform/realtime/rooms_core.h"

#include <algorithm>
#include <utility>

#include "platform/base/guid.h"

namespace ludo {

static constexpr int64_t longestSetUpMicros = 2'000'000;

// Clients choose the number of milliseconds, so it can be far too large.
static int64_t After(int64_t now, int64_t milliseconds) {
  return now + std::min<int64_t>(milliseconds, std::numeric_limits<int32_t>::max()) * 1000;
}

// Whether the match has begun: its room is then closed to new players, and is kept while all players are away.
static bool IsMatch(const auto& room) { return !room.Setting(RoomProperty::IsOpen) && room.Setting(RoomProperty::EmptyRoomTtl) > 0; }

// --- entering ---

void RoomsCore::Refuse(ConnectionId connection, EFailToJoinReason reason, std::string text) {
  RoomsMessage answer{.kind = Kind::EnterFailed, .number = static_cast<int32_t>(reason)};
  answer.text = std::move(text);
  Send(connection, answer);
}

void RoomsCore::Enter(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  if (client.room || client.isWaiting) return Refuse(connection, EFailToJoinReason::PeerAlreadyJoined);
  const bool isTooLarge = request.text.size() > limits.nameBytes || request.actors.size() > 1 ||
                          request.table.size() >= limits.properties ||
                          request.table.Get(RoomProperty::NamesForLobby).Text().size() > limits.nameBytes ||
                          BytesOf(request.table) + BytesOf(request.expected) > limits.playerBytes ||
                          (!request.actors.empty() && BytesOf(request.actors[0].properties) > limits.playerBytes);
  const auto own = seatsByUser.find(client.userId);
  const bool hasTooMany = own != seatsByUser.end() && own->second.size() >= limits.roomsOfUser;
  if (isTooLarge || (hasTooMany && request.kind != Kind::RejoinRoom)) return Disconnect(connection, OverLimit);
  if (refuseEntry)
    if (auto refusal = refuseEntry(client.userId, request.text)) return Refuse(connection, refusal->reason, refusal->text);

  const bool isForAnyRoom = request.kind == Kind::JoinRandomOrCreateRoom;
  if (isForOnePlayer && (isForAnyRoom || request.kind == Kind::CreateRoom)) RemoveEmptyRooms();
  if (request.kind == Kind::CreateRoom) return Create(connection, request);
  if (!isForAnyRoom) return EnterNamed(connection, request);
  Room* room = FindMatch(client, request.expected);
  room ? AddActor(connection, *room, request) : Create(connection, request);
}

void RoomsCore::EnterNamed(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  Room* room = FindRoom(client.realm, request.text);
  Actor* actor = room ? room->FindUser(client.userId) : nullptr;
  const NameGuesses::Guesser guesser{client.origin, client.isRegular ? client.userId : ""};
  if (!actor && !guesses.MayGuess(request.text, guesser, now)) return Disconnect(connection, OverLimit);
  if (!room) {
    if (WasAbandoned(client, request.text)) return Refuse(connection, EFailToJoinReason::GameUndecided);
    guesses.NoteWrong(request.text, guesser, now);
    return Refuse(connection, EFailToJoinReason::GameDoesNotExist);
  }
  // The single player of a local service can go on after every update of the game.
  if (room->version > client.version && !isForOnePlayer) return Refuse(connection, EFailToJoinReason::RoomOfNewerVersion);
  if (room->version < client.oldestVersion && !isForOnePlayer) return Refuse(connection, EFailToJoinReason::RoomOfOlderVersion);
  if (actor && actor->connection && actor->connection != connection) {
    // Ends the player's former connection. Either it is broken, and the service hasn't noticed yet, or it belongs to another device, from
    // which the player has moved to this one.
    Disconnect(actor->connection, EDisconnectionReason::DisconnectByServerLogic);
    return EnterNamed(connection, request);
  }
  if (request.kind == Kind::RejoinRoom) {
    // A running match is closed and full, but its own players can return. A service that was killed may have lost the seat of the last
    // player who entered, and the start of the match. So in a restored room, a player without a seat can still enter as a new one.
    if (!actor && !room->isRestored) {
      guesses.NoteWrong(request.text, guesser, now);
      return Refuse(connection, EFailToJoinReason::RejoinerNotFound);
    }
    if (actor) {
      actor->hasRejoined = true;
      return Seat(connection, *room, *actor);
    }
  }
  if (actor) return Refuse(connection, EFailToJoinReason::FoundInactiveJoiner);
  if (!room->Setting(RoomProperty::IsOpen)) return Refuse(connection, EFailToJoinReason::GameClosed);
  if (!HasFreeSeat(*room)) return Refuse(connection, EFailToJoinReason::GameFull);
  AddActor(connection, *room, request);
}

void RoomsCore::Create(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  // A player who knows the name of a room can enter it and read its chat, so the name must not be guessable.
  std::string name = request.text.empty() ? NewGuid() : request.text;
  // The players' records keep the name, and the backend accepts only printable ASCII characters there.
  const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~'; };
  if (!std::ranges::all_of(name, isPlain)) return Disconnect(connection, OverLimit);
  if (FindRoom(client.realm, name)) return Refuse(connection, EFailToJoinReason::GameIdAlreadyExists);
  while (totalBytes >= limits.totalBytes)
    if (!MakeWay(GroupsOf(client.userId, client.origin))) return Disconnect(connection, EDisconnectionReason::MaxCcuReached);
  Room& room = rooms[client.realm + '\n' + name] = {.number = ++lastRoom,
                                                    .realm = client.realm,
                                                    .name = name,
                                                    .maker = client.userId,
                                                    .origin = client.origin,
                                                    .version = client.version};
  roomsByNumber[room.number] = &room;
  CountShare(room);
  room.properties = request.table;
  room.properties[RoomProperty::MasterClientId] = 1;
  room.queue = LobbyQueueOf(room);
  CountBytes(room, RoomBytes + BytesOf(room.properties) + 2 * room.queue.size());
  AddActor(connection, room, request);
  room.heldUntil = now + longestSetUpMicros;
  File(room);
}

bool RoomsCore::HasFreeSeat(const Room& room) const {
  auto seats = static_cast<size_t>(room.Setting(RoomProperty::MaxPlayers));
  return room.actors.size() + room.waiting.size() < (seats == 0 ? limits.seats : std::min(seats, limits.seats));
}

void RoomsCore::AddActor(ConnectionId connection, Room& room, const RoomsMessage& request) {
  Client& client = clients.at(connection);
  if (room.heldUntil) {
    client.isWaiting = true;
    room.waiting.push_back({connection, request});
    return File(room);
  }
  Actor& actor = room.actors.emplace_back();
  actor.number = ++room.lastActor;
  actor.userId = client.userId;
  actor.isSearcher = request.kind == Kind::JoinRandomOrCreateRoom && client.userId != room.maker;
  actor.enteredAt = now;
  seatsByUser[actor.userId].push_back(&room);
  if (!request.actors.empty()) actor.properties = request.actors[0].properties;
  CountBytes(room, BytesOf(actor));
  Seat(connection, room, actor);
}

void RoomsCore::Seat(ConnectionId connection, Room& room, Actor& actor) {
  actor.connection = connection;
  room.isGivenUp = false;
  if (std::exchange(room.keptUntil, 0)) CountShare(room);
  NoteChange(room);
  HurryToSave(room);
  Client& client = clients.at(connection);
  client.room = &room;
  client.actor = actor.number;
  File(room);

  // If the master is away, or doesn't play, this player becomes the master. Otherwise no device would do the master's work.
  Actor* master = room.FindActor(room.Setting(RoomProperty::MasterClientId));
  if (!master || !master->connection || !room.IsPlayer(*master)) room.properties[RoomProperty::MasterClientId] = actor.number;

  RoomsMessage welcome{.kind = Kind::EnteredRoom, .actor = actor.number, .flag = room.lastActor == 1 && !actor.hasRejoined};
  welcome.text = room.name;
  welcome.table = room.properties;
  for (const Actor& one : room.actors) welcome.actors.push_back(one.Describe());
  Send(connection, welcome);

  RoomsMessage news{Kind::PlayerEntered};
  news.actors.push_back(actor.Describe());
  Tell(room, news, actor.number);
}

void RoomsCore::LetOthersIn(Room& room) {
  room.heldUntil = 0;
  std::vector<Waiting> waiting = std::exchange(room.waiting, {});
  if (!room.isSetUp) NoteVainSearches(waiting, room);
  File(room);
  std::ranges::move(waiting, std::back_inserter(entering));
}

// Called only after everything else is done, because each entry can cause further entries: a player who opens a room can displace another
// room, in which further players wait.
void RoomsCore::EnterWhoWaited() {
  while (!entering.empty()) {
    const Waiting one = std::move(entering.front());
    entering.pop_front();
    if (StopWaiting(one.connection)) Enter(one.connection, one.request);
  }
}

bool RoomsCore::StopWaiting(ConnectionId connection) {
  auto found = clients.find(connection);
  return found != clients.end() && std::exchange(found->second.isWaiting, false);
}

// --- leaving ---

void RoomsCore::Leave(Client& client, Leaving how, bool keepsSeat) {
  Room& room = *std::exchange(client.room, nullptr);
  Actor& actor = *room.FindActor(client.actor);
  NoteIfVain(actor, room, how == Leaving::ByRequest);
  actor.connection = 0;
  actor.keptUntil = SeatKeptUntil(room);
  keepsSeat = keepsSeat && actor.keptUntil > now;
  if (!keepsSeat) RemoveActor(room, client.actor);
  Tell(room, {.kind = Kind::PlayerLeft, .actor = client.actor, .flag = keepsSeat});

  if (Actor* next = room.FirstActive()) {
    // The new master is named after the news that the player has left. After each of the two messages, the devices check who plays next. In
    // the other order, the new master would act both times.
    if (room.Setting(RoomProperty::MasterClientId) == client.actor) SetMaster(room, next->number);
    return File(room);
  }
  room.isGivenUp = !keepsSeat;
  KeepEmpty(room);
}

int64_t RoomsCore::SeatKeptUntil(const Room& room) const {
  const int64_t playerTtl = room.Setting(RoomProperty::PlayerTtl);
  return playerTtl < 0 ? Forever : After(now, playerTtl);
}

void RoomsCore::KeepEmpty(Room& room, int64_t leastMilliseconds) {
  int64_t emptyRoomTtl = std::min(std::max(room.Setting(RoomProperty::EmptyRoomTtl), leastMilliseconds), limits.longestEmptyMilliseconds);
  if (IsMatch(room)) emptyRoomTtl = limits.matchMilliseconds;
  // When memory gets scarce, a large room isn't kept without players. Otherwise one stranger could fill the service with such rooms.
  const bool isBurden = room.bytes > limits.matchBytes && totalBytes > limits.totalBytes / 4;
  // A room without seats isn't kept either, because no player could come back to it.
  if (emptyRoomTtl <= 0 || isBurden || room.actors.empty()) return Remove(room);
  room.keptUntil = isForOnePlayer ? 0 : After(now, emptyRoomTtl);
  CountShare(room);
  room.heldUntil ? LetOthersIn(room) : File(room);
}

void RoomsCore::RemoveEmptyRooms() {
  std::vector<Room*> empty;
  for (auto& [name, room] : rooms)
    if (!room.FirstActive()) empty.push_back(&room);
  for (Room* room : empty) Remove(*room);
}

void RoomsCore::RemoveActor(Room& room, int32_t number) {
  NoteChange(room);
  const auto actor = std::ranges::find(room.actors, number, &Actor::number);
  CountBytes(room, 0, BytesOf(*actor));
  const auto own = seatsByUser.find(actor->userId);
  std::erase(own->second, &room);
  if (own->second.empty()) seatsByUser.erase(own);
  room.actors.erase(actor);
}

void RoomsCore::Abandon(Room& room) {
  RoomsMessage match{.kind = Kind::EnterFailed, .text = room.realm + '\n' + room.name};
  for (const Actor& actor : room.actors) match.table[actor.userId] = true;
  const bool isUndecided = IsMatch(room) && !room.isGivenUp;
  Remove(room);
  if (isUndecided) NoteAbandoned(match);
}

void RoomsCore::NoteAbandoned(const RoomsMessage& match) {
  const auto noteChange = [this](const std::string& key) {
    if (remembersChanges) changed.emplace_front(0, key);
  };
  if (abandoned.insert_or_assign(match.text, match).second) abandonedByAge.push_back(match.text);
  noteChange(match.text);
  if (abandonedByAge.size() <= limits.abandonedMatches) return;
  abandoned.erase(abandonedByAge.front());
  noteChange(abandonedByAge.front());
  abandonedByAge.pop_front();
}

bool RoomsCore::WasAbandoned(const Client& client, const std::string& name) const {
  const auto match = abandoned.find(client.realm + '\n' + name);
  return match != abandoned.end() && match->second.table.Contains(client.userId);
}

void RoomsCore::Remove(Room& room) {
  NoteChange(room);
  std::vector<Waiting> waiting = std::move(room.waiting);
  NoteVainSearches(waiting, room);
  while (!room.actors.empty()) RemoveActor(room, room.actors.back().number);
  CountBytes(room, 0, room.bytes);
  CountShare(room, true);
  roomsByNumber.erase(room.number);
  SetQueued(room, false);
  SetDue(room, 0);
  rooms.erase(room.realm + '\n' + room.name);
  for (Waiting& one : waiting)
    if (one.request.kind != Kind::JoinRoom)
      entering.push_back(std::move(one));
    else if (StopWaiting(one.connection))
      Refuse(one.connection, EFailToJoinReason::GameWasRemoved);
}

// --- what all share ---

void RoomsCore::CountBytes(Room& room, size_t added, size_t removed) {
  const size_t before = room.bytes / OrdinaryMatchBytes;
  for (size_t* sum : {&room.bytes, &totalBytes}) *sum += added - removed;
  if (room.bytes / OrdinaryMatchBytes != before) CountShare(room);
}

ClientGroups RoomsCore::GroupsOf(const std::string& userId, const std::string& origin) {
  ClientGroups groups = GroupsOfAddress(origin);
  if (groups.empty()) groups.push_back(origin);
  groups.insert(groups.begin(), userId);
  return groups;
}

void RoomsCore::CountShare(const Room& room, bool isGone) {
  const size_t amount = 1 + room.bytes / OrdinaryMatchBytes + (room.keptUntil ? 1 : 0);
  shares.Set(GroupsOf(room.maker, room.origin), room.number, isGone ? 0 : amount);
}

bool RoomsCore::MakeWay(const ClientGroups& newcomer) {
  const std::optional<uint64_t> next = shares.NextToGo(newcomer);
  if (!next) return false;
  Room* room = roomsByNumber.at(*next);
  const std::string realm = room->realm, name = room->name;
  while (room && room->FirstActive()) {
    Disconnect(room->FirstActive()->connection, EDisconnectionReason::MaxCcuReached);
    room = FindRoom(realm, name);
  }
  if (room) Abandon(*room);
  return true;
}

}  // namespace ludo
