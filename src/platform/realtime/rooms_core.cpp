#include "platform/realtime/rooms_core.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "platform/base/guid.h"
#include "platform/base/unicode.h"
#include "platform/realtime/room_options.h"
#include "platform/realtime/wire.h"

namespace ludo {

namespace {

constexpr int64_t longestSilenceMicros = 10'000'000, longestSetUpMicros = 2'000'000, longestStepMicros = 2'000'000;
constexpr char saveVersion = 1;
// The master of a real match writes every second until it begins, which takes some twelve.
constexpr int64_t longestQuietMicros = 5'000'000, longestSearchMicros = 15'000'000, vainSearchMicros = 300'000'000;
// From so many vain searches on, a player makes a room of their own, which others can find.
constexpr int maxVainSearches = 3;
// What a wrong name costs an address and its network, and how much of that may be open: sixty names at once, then three a minute. So ten
// addresses need more than a day to find one of twenty friends' rooms among a million codes.
constexpr int64_t guessMicros[] = {20'000'000, 5'000'000}, mostGuessMicros = 1'200'000'000;
constexpr auto overLimit = EDisconnectionReason::DisconnectByOperationLimit;
// For a room that a service before this one has left. Somebody may have begun its match already, though the room says nothing of that.
constexpr int64_t shortestLifeAfterRestart = 60'000;
constexpr int64_t forever = std::numeric_limits<int64_t>::max();

RoomActor Describe(const auto& actor) { return {actor.number, actor.connection == 0, actor.hasRejoined, actor.properties}; }

// Once a match has begun, nobody new gets in, and its room is to be kept.
bool IsMatch(const auto& room) { return !room.Setting(RoomProperty::IsOpen) && room.Setting(RoomProperty::EmptyRoomTtl) > 0; }

// Clients choose the time, so it may be anything.
int64_t After(int64_t now, int64_t milliseconds) {
  return now + std::min<int64_t>(milliseconds, std::numeric_limits<int32_t>::max()) * 1000;
}

size_t BytesOf(const PropertyKey& key, const Scalar& value) { return sizeof key + sizeof value + key.Text().size() + value.Text().size(); }

size_t BytesOf(const PropertyTable& table) {
  size_t bytes = 0;
  for (auto& [key, value] : table) bytes += BytesOf(key, value);
  return bytes;
}

// 0 for anything else than a number.
int VersionOf(std::string_view text) {
  int version = 0;
  std::from_chars(text.data(), text.data() + text.size(), version);
  return version;
}

// Equal for the same properties in any order.
std::string QueueOf(const auto& roomOrClient, const PropertyTable& wanted) {
  std::vector<std::string> entries;
  for (auto& [key, value] : wanted)
    entries.push_back(std::to_string(static_cast<int>(key.Property())) + ' ' + key.Text() + '=' + value.AsText().value_or(""));
  std::ranges::sort(entries);
  std::string queue = roomOrClient.realm + '\n' + std::to_string(roomOrClient.version);
  for (const std::string& entry : entries) queue += '\n' + entry;
  return queue;
}

// Of those who ask for what a room shows in the lobby. One that shows nothing is for friends, and has none.
std::string LobbyQueueOf(const auto& room) {
  const PropertyTable& properties = room.properties;
  if (properties.Get(RoomProperty::NamesForLobby).Text().empty()) return "";
  PropertyTable shown{{RoomProperty::MaxPlayers, properties.Get(RoomProperty::MaxPlayers)}};
  for (const std::string& name : NetworkRoomOptions::FromProperties(properties).CustomRoomPropertiesForLobby)
    shown[name] = properties.Get(name);
  return QueueOf(room, shown);
}

}  // namespace

RoomsCore::RoomsCore(std::vector<std::string> regions, Sender send, RoomsLimits limits)
    : memoryId(NewGuid()), regions(std::move(regions)), send(std::move(send)), limits(limits) {
  for (std::string& region : this->regions) region = ToLowerAscii(region);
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

bool RoomsCore::HasFreeSeat(const Room& room) const {
  auto seats = static_cast<size_t>(room.Setting(RoomProperty::MaxPlayers));
  return room.actors.size() + room.waiting.size() < (seats == 0 ? limits.seats : std::min(seats, limits.seats));
}

// --- finding rooms ---

RoomsCore::Room* RoomsCore::FindRoom(const std::string& realm, const std::string& name) {
  auto found = rooms.find(realm + '\n' + name);
  return found == rooms.end() ? nullptr : &found->second;
}

uint64_t RoomsCore::RoomOf(const std::string& userId, const std::string& name) const {
  auto user = users.find(userId);
  if (user == users.end()) return 0;
  auto found = std::ranges::find(user->second.seats, name, &Room::name);
  return found == user->second.seats.end() ? 0 : (*found)->number;
}

RoomsCore::Room* RoomsCore::FindMatch(const Client& client, const PropertyTable& expected) {
  auto queue = queues.find(QueueOf(client, expected));
  if (queue == queues.end() || WasOftenLetDown(client.userId)) return nullptr;
  for (auto& [number, room] : queue->second)
    if (!room->FindUser(client.userId) && !vainSearches.contains({client.userId, room->origin})) return room;
  return nullptr;
}

void RoomsCore::NoteVainSearch(const std::string& userId, const Room& room) {
  const std::pair search(userId, room.origin);
  vainSearches[search] = now + vainSearchMicros;
  byAge.emplace_back(now + vainSearchMicros, search);
}

void RoomsCore::NoteVainSearches(const std::vector<Waiting>& searchers, const Room& room) {
  for (const Waiting& one : searchers)
    if (const auto client = clients.find(one.connection); one.request.kind == Kind::JoinRandomOrCreateRoom && client != clients.end())
      NoteVainSearch(client->second.userId, room);
}

// Whoever loses the connection in the first seconds may only have a bad line.
void RoomsCore::NoteIfVain(const Actor& leaver, const Room& room, bool isGivenUp) {
  const bool neverBegan =
      room.Setting(RoomProperty::IsOpen) || room.quietFrom < leaver.enteredAt + longestSearchMicros + longestQuietMicros;
  if (leaver.isSearcher && neverBegan && (isGivenUp || now - leaver.enteredAt > longestSearchMicros)) NoteVainSearch(leaver.userId, room);
}

bool RoomsCore::WasOftenLetDown(const std::string& userId) const {
  int count = 0;
  for (auto search = vainSearches.lower_bound({userId, ""}); search != vainSearches.end() && search->first.first == userId; search++)
    if (++count == maxVainSearches) return true;
  return false;
}

void RoomsCore::File(Room& room) {
  const bool isAlive = room.heldUntil || (room.isSetUp && room.quietFrom > now);
  SetQueued(room, !room.queue.empty() && room.Setting(RoomProperty::IsOpen) && room.Setting(RoomProperty::IsVisible) && isAlive &&
                      HasFreeSeat(room));
  int64_t due = std::min(room.heldUntil ? room.heldUntil : forever, room.keptUntil ? room.keptUntil : forever);
  if (room.isQueued && !room.heldUntil) due = std::min(due, room.quietFrom);
  for (const Actor& actor : room.actors)
    if (!actor.connection) due = std::min(due, actor.keptUntil);
  SetDue(room, due == forever ? 0 : due);
}

void RoomsCore::SetQueued(Room& room, bool isQueued) {
  if (std::exchange(room.isQueued, isQueued) == isQueued) return;
  auto& queue = queues[room.queue];
  if (isQueued)
    queue[room.number] = &room;
  else
    queue.erase(room.number);
  if (queue.empty()) queues.erase(room.queue);
}

void RoomsCore::SetDue(Room& room, int64_t due) {
  if (room.due == due) return;
  deadlines.erase({std::exchange(room.due, due), room.number});
  if (due) deadlines[{due, room.number}] = &room;
}

void RoomsCore::Tell(Room& room, const RoomsMessage& message, int32_t exceptActor) {
  receivers.clear();
  for (const Actor& actor : room.actors)
    if (actor.connection && actor.number != exceptActor) receivers.push_back(actor.connection);
  if (!receivers.empty()) send(receivers, message);
}

// --- time and connections ---

void RoomsCore::Update(int64_t newNow) {
  if (int64_t passed = newNow - std::exchange(now, newNow); passed <= longestStepMicros) awake += passed;
  for (; !byAge.empty() && byAge.front().first <= now; byAge.pop_front())
    if (const auto search = vainSearches.find(byAge.front().second); search != vainSearches.end() && search->second <= now)
      vainSearches.erase(search);
  // The one player is silent only while the service sleeps too.
  while (!isForOnePlayer && !bySilence.empty() && awake - clients.at(bySilence.front()).lastHeard > longestSilenceMicros)
    Disconnect(bySilence.front(), EDisconnectionReason::ServerTimeout);
  while (!deadlines.empty() && deadlines.begin()->second->due <= now) {
    Room& room = *deadlines.begin()->second;
    if (room.heldUntil && room.heldUntil <= now) {
      LetOthersIn(room);  // which can be the end of it
      continue;
    }
    RemoveExpiredActors(room);
    if (!room.actors.empty() && (!room.keptUntil || room.keptUntil > now))
      File(room);
    else if (room.actors.size() > 1)
      Abandon(room);
    else
      Remove(room);  // with a match that nobody else could have won: staying away must not pay for whoever is losing
  }
  EnterWhoWaited();
}

void RoomsCore::RemoveExpiredActors(Room& room) {
  auto isExpired = [&](const Actor& actor) { return !actor.connection && actor.keptUntil <= now; };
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
  // A player without an id could not be told from the next one.
  if (userId.empty()) return Disconnect(connection, EDisconnectionReason::InvalidAuthentication);
  if (std::max(realm.size(), userId.size()) > limits.nameBytes) return Disconnect(connection, overLimit);
  End(connection);
  std::string origin = originOf ? originOf(connection) : "";
  if (origin.empty()) origin = userId;
  const int version = VersionOf(detail("appVersion"));
  clients[connection] = {.realm = realm,
                         .userId = userId,
                         .origin = std::move(origin),
                         .version = version,
                         .oldestVersion = hello.table.Find("oldestVersion") ? VersionOf(detail("oldestVersion")) : version,
                         .lastHeard = awake,
                         .placeBySilence = bySilence.insert(bySilence.end(), connection)};
  Send(connection, {.kind = Kind::Connected, .text = memoryId});
}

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
  bySilence.splice(bySilence.end(), bySilence, client.placeBySilence);
  switch (message.kind) {
    case Kind::Ping:
      return Send(connection, {Kind::Pong});
    case Kind::CreateRoom:
    case Kind::JoinRoom:
    case Kind::RejoinRoom:
    case Kind::JoinRandomOrCreateRoom:
      return Enter(connection, message);
    case Kind::LeaveRoom:
      if (client.room) Leave(client, Leaving::ByRequest, message.flag);
      return Send(connection, {Kind::LeftRoom});
    default:
      if (client.room) HandleInRoom(client, std::move(message));
  }
}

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
  const auto user = users.find(client.userId);
  const bool hasTooMany = user != users.end() && std::max(user->second.seats.size(), user->second.roomsMade) >= limits.roomsOfUser;
  if (isTooLarge || (hasTooMany && request.kind != Kind::RejoinRoom)) return Disconnect(connection, overLimit);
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
  if (!actor && !MayGuess(client)) return Disconnect(connection, overLimit);
  if (!room) {
    if (WasAbandoned(client, request.text)) return Refuse(connection, EFailToJoinReason::GameUndecided);
    NoteWrongGuess(client);
    return Refuse(connection, EFailToJoinReason::GameDoesNotExist);
  }
  // Who plays alone goes on after every update of the game.
  if (room->version > client.version && !isForOnePlayer) return Refuse(connection, EFailToJoinReason::RoomOfNewerVersion);
  if (room->version < client.oldestVersion && !isForOnePlayer) return Refuse(connection, EFailToJoinReason::RoomOfOlderVersion);
  if (actor && actor->connection && actor->connection != connection) {
    // Their former connection: a dead line that only the device has noticed yet, or a device that has lost the account to this one.
    Disconnect(actor->connection, EDisconnectionReason::DisconnectByServerLogic);
    return EnterNamed(connection, request);
  }
  if (request.kind == Kind::RejoinRoom) {
    // Every running match is closed and full, which keeps out others only.
    // A service that was killed can have forgotten who came last, and that the match then began.
    if (!actor && !room->isRestored) {
      NoteWrongGuess(client);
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

bool RoomsCore::MayGuess(const Client& client) const {
  return std::ranges::none_of(GroupsOfAddress(client.origin), [this](const std::string& group) {
    const auto found = guesses.find(group);
    return found != guesses.end() && found->second - now > mostGuessMicros;
  });
}

void RoomsCore::NoteWrongGuess(const Client& client) {
  const ClientGroups groups = GroupsOfAddress(client.origin);
  for (size_t i = 0; i < groups.size(); i++) {
    int64_t& until = guesses[groups[i]];
    until = std::max(until, now) + guessMicros[std::min(i, std::size(guessMicros) - 1)];
  }
  if (guesses.size() < mostGuesses) return;
  std::erase_if(guesses, [this](const auto& entry) { return entry.second <= now; });
  mostGuesses = std::max<size_t>(1000, 2 * guesses.size());
}

void RoomsCore::Create(ConnectionId connection, const RoomsMessage& request) {
  const Client& client = clients.at(connection);
  // Whoever knows the name of a room can enter it and read its chat, so it must not be guessable.
  std::string name = request.text.empty() ? NewGuid() : request.text;
  // The players' records keep the name, and a backend takes no others there.
  const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~'; };
  if (!std::ranges::all_of(name, isPlain)) return Disconnect(connection, overLimit);
  if (FindRoom(client.realm, name)) return Refuse(connection, EFailToJoinReason::GameIdAlreadyExists);
  while (rooms.size() >= limits.rooms || totalBytes >= limits.totalBytes)
    if (!MakeWay(GroupsOf(client.userId, client.origin))) return Disconnect(connection, EDisconnectionReason::MaxCcuReached);
  Room& room = rooms[client.realm + '\n' + name] = {.number = ++lastRoom,
                                                    .realm = client.realm,
                                                    .name = name,
                                                    .maker = client.userId,
                                                    .origin = client.origin,
                                                    .version = client.version};
  users[room.maker].roomsMade++;
  roomsByNumber[room.number] = &room;
  CountShare(room);
  room.properties = request.table;
  room.properties[RoomProperty::MasterClientId] = 1;
  room.queue = LobbyQueueOf(room);
  CountBytes(room, BytesOf(room.properties) + 2 * room.queue.size());
  AddActor(connection, room, request);
  room.heldUntil = now + longestSetUpMicros;
  File(room);
}

void RoomsCore::CountBytes(Room& room, size_t added, size_t removed) {
  const size_t before = room.bytes / limits.matchBytes;
  for (size_t* sum : {&room.bytes, &totalBytes}) *sum += added - removed;
  if (room.bytes / limits.matchBytes != before) CountShare(room);
}

ClientGroups RoomsCore::GroupsOf(const std::string& userId, const std::string& origin) {
  ClientGroups groups = GroupsOfAddress(origin);
  if (groups.empty()) groups.push_back(origin);
  groups.insert(groups.begin(), userId);
  return groups;
}

void RoomsCore::CountShare(const Room& room, bool isGone) {
  const size_t amount = 1 + room.bytes / limits.matchBytes + (room.keptUntil ? 1 : 0);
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
  users[actor.userId].seats.push_back(&room);
  if (!request.actors.empty()) actor.properties = request.actors[0].properties;
  CountBytes(room, BytesOf(actor.properties));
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

  // In a room that everybody had left, nobody else could do the master's work.
  Actor* master = room.FindActor(room.Setting(RoomProperty::MasterClientId));
  if (!master || !master->connection) room.properties[RoomProperty::MasterClientId] = actor.number;

  RoomsMessage welcome{.kind = Kind::EnteredRoom, .actor = actor.number, .flag = room.lastActor == 1 && !actor.hasRejoined};
  welcome.text = room.name;
  welcome.table = room.properties;
  for (const Actor& one : room.actors) welcome.actors.push_back(Describe(one));
  Send(connection, welcome);

  RoomsMessage news{Kind::PlayerEntered};
  news.actors.push_back(Describe(actor));
  Tell(room, news, actor.number);
}

void RoomsCore::LetOthersIn(Room& room) {
  room.heldUntil = 0;
  std::vector<Waiting> waiting = std::exchange(room.waiting, {});
  if (!room.isSetUp) NoteVainSearches(waiting, room);
  File(room);
  std::ranges::move(waiting, std::back_inserter(entering));
}

// Only once all else is done: whoever enters can make a room for which another one has to go, where somebody waits, and so on.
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
    // After the news of the leaving: both make the others look who plays next, and only one of them may see the new master.
    if (room.Setting(RoomProperty::MasterClientId) == client.actor) SetMaster(room, next->number);
    return File(room);
  }
  room.isGivenUp = !keepsSeat;
  KeepEmpty(room);
}

int64_t RoomsCore::SeatKeptUntil(const Room& room) const {
  const int64_t playerTtl = room.Setting(RoomProperty::PlayerTtl);
  return playerTtl < 0 ? forever : After(now, playerTtl);
}

void RoomsCore::KeepEmpty(Room& room, int64_t leastMilliseconds) {
  int64_t emptyRoomTtl = std::min(std::max(room.Setting(RoomProperty::EmptyRoomTtl), leastMilliseconds), limits.longestEmptyMilliseconds);
  if (IsMatch(room)) emptyRoomTtl = limits.matchMilliseconds;
  // Or one stranger could fill the service with swollen rooms that nobody is in.
  const bool isBurden = room.bytes > limits.matchBytes && totalBytes > limits.totalBytes / 4;
  // Nor is it kept for nobody.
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
  CountBytes(room, 0, BytesOf(actor->properties));
  std::erase(users.at(actor->userId).seats, &room);
  ForgetIfIdle(actor->userId);
  room.actors.erase(actor);
}

void RoomsCore::ForgetIfIdle(const std::string& userId) {
  if (const User& user = users.at(userId); user.seats.empty() && user.roomsMade == 0) users.erase(userId);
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
  if (abandonedByAge.size() <= limits.rooms) return;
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
  users.at(room.maker).roomsMade--;
  CountBytes(room, 0, room.bytes);
  CountShare(room, true);
  roomsByNumber.erase(room.number);
  ForgetIfIdle(room.maker);
  SetQueued(room, false);
  SetDue(room, 0);
  rooms.erase(room.realm + '\n' + room.name);
  for (Waiting& one : waiting)
    if (one.request.kind != Kind::JoinRoom)
      entering.push_back(std::move(one));
    else if (StopWaiting(one.connection))
      Refuse(one.connection, EFailToJoinReason::GameWasRemoved);
}

// --- in a room ---

void RoomsCore::SetMaster(Room& room, int32_t actor) {
  room.properties[RoomProperty::MasterClientId] = actor;
  NoteChange(room);
  Tell(room, {.kind = Kind::Master, .actor = actor});
}

void RoomsCore::HandleInRoom(Client& client, RoomsMessage message) {
  Room& room = *client.room;
  Actor& actor = *room.FindActor(client.actor);
  switch (message.kind) {
    case Kind::Settled:
      if (room.isSetUp || room.Setting(RoomProperty::MasterClientId) != actor.number) return;
      room.isSetUp = room.quietFrom > now;  // without a word there is no match
      return room.heldUntil ? LetOthersIn(room) : File(room);
    case Kind::RoomProperties:
      return ChangeProperties(room, actor, std::move(message.table), message.expected);
    case Kind::PlayerProperties:
      if (!Store(room, actor.properties, message.table)) return Disconnect(actor.connection, overLimit);
      return Tell(room, {.kind = Kind::PlayerProperties, .actor = actor.number, .table = std::move(message.table)}, actor.number);
    case Kind::Event:
      return Tell(room, {.kind = Kind::Event, .actor = actor.number, .number = message.number, .table = std::move(message.table)},
                  actor.number);
    case Kind::Master: {
      Actor* next = room.FindActor(message.actor);
      if (room.Setting(RoomProperty::MasterClientId) == actor.number && next && next->connection) SetMaster(room, next->number);
      return;
    }
    default:
      return;
  }
}

void RoomsCore::ChangeProperties(Room& room, const Actor& writer, PropertyTable changes, const PropertyTable& expected) {
  // Somebody was quicker, and the writer is about to hear of it.
  if (std::ranges::any_of(expected, [&](const auto& one) { return room.properties.Get(one.first) != one.second; })) return;
  bool hasSetting = false;
  std::vector<PropertyKey> forbidden;
  for (auto& [key, value] : changes) {
    bool isSetting = key == RoomProperty::IsOpen || key == RoomProperty::IsVisible || key == RoomProperty::EmptyRoomTtl;
    if (!isSetting && key.IsReserved()) forbidden.push_back(key);
    hasSetting |= isSetting;
  }
  for (const PropertyKey& key : forbidden) changes.Erase(key);
  const RoomsMessage news{.kind = Kind::RoomProperties, .table = std::move(changes)};
  if (news.table.empty()) return;
  if (!Store(room, room.properties, news.table)) return Disconnect(writer.connection, overLimit);
  if (!expected.empty()) HurryToSave(room);
  const bool isMaster = room.Setting(RoomProperty::MasterClientId) == writer.number;
  const bool wasQuiet = isMaster && std::exchange(room.quietFrom, now + longestQuietMicros) <= now;
  if (hasSetting || wasQuiet) File(room);
  Tell(room, news, expected.empty() ? writer.number : 0);
}

bool RoomsCore::Store(Room& room, PropertyTable& table, const PropertyTable& changes) {
  size_t count = table.size(), added = BytesOf(changes), removed = 0;
  for (auto& [key, value] : changes) {
    const Scalar* former = table.Find(key);
    former ? removed += BytesOf(key, *former) : count++;
  }
  const size_t largest = totalBytes < limits.totalBytes ? limits.roomBytes : limits.matchBytes;
  if (count > limits.properties || (added > removed && room.bytes + added - removed > largest)) return false;
  // So that nobody fills a room with what the others can't take away.
  if (&table != &room.properties && BytesOf(table) + added - removed > limits.playerBytes) return false;
  MergeInto(table, changes);
  CountBytes(room, added, removed);
  NoteChange(room);
  return true;
}

// --- from one service to the next ---

// A room is the welcome that its players get, with what they don't need to know in `expected`.
void RoomsCore::Save(const Room& room, std::string& bytes) {
  RoomsMessage saved{.kind = Kind::EnteredRoom, .actor = room.lastActor, .text = room.name, .table = room.properties};
  const size_t region = room.realm.find('\n') + 1;
  saved.expected = {{"realm", std::string(room.realm).insert(region, std::to_string(room.version) + '\n')},
                    {"maker", room.maker},
                    {"origin", room.origin}};
  if (room.isGivenUp) saved.expected["isGivenUp"] = true;
  for (const Actor& actor : room.actors) {
    saved.actors.push_back(Describe(actor));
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

// The memory's id is saved like a room without a name.
void RoomsCore::RememberChanges() {
  remembersChanges = true;
  changed.emplace_front(0, "");
}

void RoomsCore::NoteChange(Room& room) {
  changes++;
  if (remembersChanges && !std::exchange(room.isChanged, true)) changed.emplace_back(now, room.realm + '\n' + room.name);
}

void RoomsCore::HurryToSave(const Room& room) {
  if (remembersChanges) changed.emplace_front(0, room.realm + '\n' + room.name);
}

std::vector<RoomsCore::SavedRoom> RoomsCore::TakeChanges(int64_t before, size_t most) {
  std::vector<SavedRoom> taken;
  for (; !changed.empty() && changed.front().first < before && taken.size() < most; changed.pop_front()) {
    const auto room = rooms.find(changed.front().second);
    if (room != rooms.end() && !std::exchange(room->second.isChanged, false)) continue;  // it was in a hurry
    taken.push_back({std::move(changed.front().second), ""});
    SavedRoom& one = taken.back();
    if (one.key.empty()) SaveMemoryId(one.bytes = saveVersion);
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
    if (actor.number <= before || actor.number > room.lastActor || actor.userId.empty() || room.FindUser(actor.userId)) return false;
    room.bytes += BytesOf(actor.properties);
    room.actors.push_back(std::move(actor));
  }
  const bool isServed = std::ranges::find(regions, room.realm.substr(room.realm.rfind('\n') + 1)) != regions.end();
  const bool isPossible = isServed && !room.actors.empty() && room.actors.size() <= limits.seats && !FindRoom(room.realm, room.name);
  if (!isPossible || rooms.size() >= limits.rooms) return false;

  room.number = ++lastRoom;
  room.queue = LobbyQueueOf(room);
  room.isSetUp = true;
  const size_t bytes = std::exchange(room.bytes, 0) + BytesOf(room.properties) + 2 * room.queue.size();
  Room& kept = rooms[room.realm + '\n' + room.name] = std::move(room);
  users[kept.maker].roomsMade++;
  roomsByNumber[kept.number] = &kept;
  CountShare(kept);
  CountBytes(kept, bytes);
  for (const Actor& actor : kept.actors) users[actor.userId].seats.push_back(&kept);
  NoteChange(kept);
  KeepEmpty(kept, isForOnePlayer ? 0 : shortestLifeAfterRestart);
  return true;
}

}  // namespace ludo
