#include "server/services.h"

#include <malloc.h>

#include <chrono>
#include <ctime>

#include "platform/base/guard.h"
#include "platform/base/secrets.h"
#include "platform/base/unicode.h"
#include "platform/realtime/wire.h"
#include "server/backend/data_limit.h"
#include "server/backend/logins.h"

namespace ludo {
namespace {

using backend::Standing;

constexpr int64_t Second = 1'000'000, LongestGreeting = 10 * Second;
constexpr size_t MaxEarlyBytes = 2048;
constexpr int MaxConnectionsOfUser = 8;
// For each so many bytes, a frame costs as much as one more message. So all that a player can send at once fits into the queues of the
// other players.
constexpr size_t FrameBytesPerUnit = 512;
constexpr size_t MostStrain = 32;

// The player whom the first message of a connection names. None if it is no greeting.
std::optional<std::string> GreetedAs(std::string_view bytes, bool isChat) {
  if (ChatMessage hello; isChat && wire::Read(bytes, hello) && hello.kind == ChatMessage::Kind::Connect) return hello.user;
  if (RoomsMessage hello; !isChat && wire::Read(bytes, hello) && hello.kind == RoomsMessage::Kind::Connect)
    return hello.table.Get("userId").AsText();
  return std::nullopt;
}

size_t EntriesOf(const ChatMessage&) { return 0; }
size_t EntriesOf(const RoomsMessage& message) {
  size_t entries = message.table.size() + message.expected.size();
  for (const RoomActor& actor : message.actors) entries += actor.properties.size();
  return entries;
}

// Whether it is the request with which games measure how far away a region is. It is answered at once, even when the database is busy.
bool IsProbe(const HttpRequest& request) { return request.method == "GET" && request.url == "/generate_204"; }

// Longer answers leave one after the other, at the pace below.
constexpr size_t ShortAnswerBytes = 4096;
constexpr int64_t LineNanosPerByte = 60;  // 16 MB a second

int64_t MicrosOfThisThread() {
  timespec spent{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
  return spent.tv_sec * Second + spent.tv_nsec / 1000;
}

}  // namespace

Services::Services(WebServer& web, Options options)
    : web(web),
      region(ToLowerAscii(options.region)),
      readContent(std::move(options.readContent)),
      rooms({region}, [this](std::span<const Id> ids, const RoomsMessage& message) { Send(ids, message); }),
      chat([this](const std::string& user, const std::string& room) { return rooms.RoomOf(user, room); },
           [this](Id id, const ChatMessage& message) {
             Send({&id, 1}, message);
           }) {
  if (options.home.empty())
    backend.emplace(std::move(options.backend));
  else
    home.emplace(options.home);
  if (backend)
    for (const std::string& device : backend->DevicesOfRegulars()) regulars.insert(KeyOf(device));
  // The name of an IPv6 address ends in "/64", which is cut off here.
  rooms.originOf = [this](Id id) {
    const Group* address = peers.at(id).address;
    return address ? address->name.substr(0, address->name.find('/')) : "";
  };
  rooms.isRegular = [this](Id id) { return peers.at(id).isRegular; };
  SetTime();
  if (!options.roomsFile.empty()) RestoreRooms(options.roomsFile);
  nextReport = now + 60 * Second;
}

Services::~Services() {
  for (WorkQueue* queue : {&backendThread, &phraseThread, &line}) queue->Stop();
  SaveRoomsForGood();
}

void Services::SetTime() {
  now = std::chrono::steady_clock::now().time_since_epoch() / std::chrono::microseconds(1);
  rooms.Update(now);
  chat.Update(now);
  SaveChangedRooms();
}

// --- the rooms' file ---

void Services::RestoreRooms(const std::filesystem::path& file) {
  rooms.RememberChanges();
  size_t lost = 0;
  roomsFile.emplace(file, [&](const std::string& room) { lost += !rooms.Restore(room); });
  if (lost > 0) Log::Warning(std::to_string(lost) + " of the saved rooms can't be used, and are gone");
  roomsFile->Write(rooms.TakeChanges());
}

// Saves only a few rooms at a time, so that no message has to wait until hundreds of them are saved.
void Services::SaveChangedRooms() {
  constexpr int64_t microsOfRoom = 100, fewest = 20, most = 200;
  const int64_t count = std::min((now - savedAt) / microsOfRoom, most);
  if (!roomsFile || count < fewest) return;
  savedAt = now;
  if (roomsFile->WasBegunAnew()) rooms.RememberChanges();
  roomsFile->Write(rooms.TakeChanges(now - Second / 2, static_cast<size_t>(count)));
}

void Services::SaveRoomsForGood() {
  if (!roomsFile) return;
  roomsFile->Write(rooms.TakeChanges());
  roomsFile.reset();
}

// --- requests ---

std::string Services::OwnDevice(const HttpRequest& head) {
  std::string device = DeviceOf(head);
  return regulars.contains(device) ? device : "";
}

std::string Services::DeviceOf(const HttpRequest& request) {
  const std::string secret = request.Header("ludo-device");
  return Secrets::IsWellFormed(secret) ? KeyOf(Secrets::Hash(secret)) : "";
}

Services::Group* Services::AddressOf(const Client& client) {
  if (client.groups.empty()) return nullptr;
  Group& address = groups[client.groups.front()];
  if (address.network) return &address;
  address.name = client.groups.front();
  address.network = &groups[client.groups.back()];
  address.network->name = client.groups.back();
  address.network->members++;
  return &address;
}

void Services::Note(Group* address) {
  if (address) address->asked++, address->network->asked++;
}

void Services::Refuse(const std::string& reason, Group* address) {
  refusals[reason]++;
  Note(address);
}

void Services::Displaced(const Client& client) { Refuse("TooManyConnections", AddressOf(client)); }

void Services::Requested(Id id, const Client& client, HttpRequest request) {
  SetTime();
  requests++;
  Note(AddressOf(client));
  if (IsProbe(request)) return web.Answer(id, {.code = 204});
  if (!backend) return web.Answer(id, {.code = 404});
  // Clients on other machines get packed answers even if they don't ask for them. Unpacked, the configuration is twenty times as long.
  if (!client.groups.empty()) request.headers.insert(request.headers.begin(), {"Accept-Encoding", "gzip"});
  const size_t bytes = request.body.size();
  const std::string device = DeviceOf(request);
  if (newcomers.contains(device)) web.Introduce(id, device);
  const Asker asker{id, client, device, TurnOf(id, client, device)};
  Queue(backendThread, asker, bytes, [this, asker, bytes, request = std::move(request)] {
    const auto check = backend->PhraseToCheck(request, asker.client.address);
    if (!check) return Respond(asker, request);
    // A regular who signs in on a new phone takes turns with the regulars, although the phone still counts as a stranger's.
    Asker signer = asker;
    if (check->isOfRegular) signer.turn.back() = "regulars";
    Queue(phraseThread, signer, bytes, [=, this] {
      check->CarryOut();
      Queue(backendThread, asker, bytes, [=, this] { Respond(asker, request, check.get()); });
    });
  });
}

// The groups by which a request takes turns. Regulars, newcomers and devices without a player take turns, within each of these the
// networks, and within a network the devices. A device without a player could pose as any other device, so its connections count one by
// one. So do those of programs on this machine.
ClientGroups Services::TurnOf(Id id, const Client& client, const std::string& device) const {
  const std::string connection = "#" + std::to_string(id);
  if (client.groups.empty()) return {connection, "", "regulars"};
  if (!client.device.empty()) return {client.device, client.groups.back(), "regulars"};
  if (newcomers.contains(device)) return {device, client.groups.back(), "newcomers"};
  return {connection, client.groups.back(), ""};
}

void Services::Queue(WorkQueue& queue, const Asker& asker, size_t bytes, std::function<void()> work) {
  const std::vector<Id> refused = queue.Add(asker.turn, asker.id, bytes, std::move(work));
  if (refused.empty()) return;
  web.Post([this, refused] {
    refusals["BackendBusy"] += refused.size();
    for (const Id one : refused) web.Answer(one, {.code = 503});
  });
}

void Services::Abandoned(Id id) {
  for (WorkQueue* queue : {&backendThread, &phraseThread, &line}) queue->Drop(id);
}

void Services::Respond(const Asker& asker, const HttpRequest& request, const backend::PhraseCheck* check) {
  const auto response =
      std::make_shared<HttpResponse>(check ? backend->Handle(request, asker.client.address, check) : Answer(request, asker.client.address));
  Standing standing{};
  if (asker.client.device.empty() && response->code == 200 && !asker.device.empty())
    Guarded("Looking for a player", [&] { standing = backend->StandingOf(request.Header("ludo-device")); });
  const auto answer = [this, asker, standing, response] {
    web.Post([=, this] {
      if (response->code == 507) Refuse("DataLimit", AddressOf(asker.client));
      if (response->code == 429) Refuse("TooManyTries", AddressOf(asker.client));
      if (standing == Standing::Regular) regulars.insert(asker.device);
      if (standing == Standing::Newcomer) newcomers.insert(asker.device);
      web.Answer(asker.id, std::move(*response));
    });
  };
  const size_t bytes = response->body.size();
  if (bytes <= ShortAnswerBytes || asker.client.groups.empty()) return answer();
  Queue(line, asker, bytes, [bytes, answer] {
    std::this_thread::sleep_for(std::chrono::nanoseconds(static_cast<int64_t>(bytes) * LineNanosPerByte));
    answer();
  });
}

HttpResponse Services::Answer(const HttpRequest& request, const std::string& address) {
  if (request.url != HomeServer::Path) return backend->Handle(request, address);
  const HomeServer::Verdict verdict = MaySpeakAs(request.Header("ludo-device"), request.Header("ludo-player"));
  if (verdict == Standing::Regular) return {.code = 204, .headers = {{HomeServer::RegularHeader, "yes"}}};
  return {.code = !verdict ? 500 : verdict == Standing::Newcomer ? 204 : 403};
}

HomeServer::Verdict Services::MaySpeakAs(const std::string& deviceSecret, const std::string& user) {
  HomeServer::Verdict verdict;
  Guarded("Checking a player", [&] {
    verdict = !backend->MaySpeakAs(deviceSecret, user) ? Standing::Nobody
              : backend->IsRegular(user)               ? Standing::Regular
                                                       : Standing::Newcomer;
  });
  return verdict;
}

// --- rooms and chat ---

bool Services::Opens(Id id, const Client& client, const HttpRequest& request) {
  const bool isChat = request.url == "/chat/" + region;
  if (!isChat && request.url != "/rooms/" + region) return false;
  Group* const from = AddressOf(client);
  if (from) from->members++;
  const std::string secret = request.Header("ludo-device"), device = KeyOf(Secrets::Hash(secret));
  if (newcomers.contains(device)) web.Introduce(id, device);
  peers[id] = {.isChat = isChat, .address = from, .device = device, .deviceSecret = secret, .openedAt = now};
  return true;
}

// The clients of an address that has sent too much have to wait. The first message of a new connection never waits, so that other players
// at this address can begin to play.
bool Services::HasTurn(Id id) {
  const Peer& peer = peers.at(id);
  return !peer.address || !peer.user || peer.user->relays.HasLeft(now) ||
         (peer.address->relays.HasLeft(now) && peer.address->network->relays.HasLeft(now));
}

// Handles the wait like a ping. Otherwise both sides would take the connection for lost.
void Services::IsWaiting(Id id) {
  const Peer& peer = peers.at(id);
  if (peer.stage != Peer::Stage::Admitted) return;
  peer.isChat ? chat.Receive(id, {ChatMessage::Kind::Ping}) : rooms.Receive(id, {RoomsMessage::Kind::Ping});
}

void Services::ChargeRelays(Peer& peer, size_t units) {
  if (!peer.address) return;
  peer.address->relays.Owe(now, units * strain * AddressesOfNetwork);
  peer.address->network->relays.Owe(now, units * strain);
  if (peer.user) peer.user->relays.Owe(now, units * strain);
}

void Services::Received(Id id, std::string_view frame) {
  SetTime();
  Peer& peer = peers.at(id);
  if (peer.stage == Peer::Stage::Dropped) return;
  const size_t cost = frame.empty() + frame.size() / FrameBytesPerUnit;
  ChargeRelays(peer, cost);
  if (!peer.Messages().Take(now, cost)) return Drop(id, Reason::DisconnectByOperationLimit);
  if (!peer.isChat && peer.user && !peer.user->speech.Take(now, frame.size())) return Drop(id, Reason::DisconnectByOperationLimit);
  if (frame.empty()) return;
  if (peer.stage == Peer::Stage::Admitted)
    return peer.isChat ? Pass<ChatMessage>(id, peer, frame, chat) : Pass<RoomsMessage>(id, peer, frame, rooms);
  if (peer.early.size() + frame.size() > MaxEarlyBytes) return Drop(id, Reason::DisconnectByOperationLimit);
  peer.early += frame;
  if (peer.stage == Peer::Stage::Greeting) Check(id, peer);
}

void Services::Check(Id id, Peer& peer) {
  const std::optional<std::string> user = GreetedAs(peer.early, peer.isChat);
  if (!user) return Drop(id, Reason::InvalidAuthentication);
  peer.stage = Peer::Stage::BeingChecked;
  const auto tell = [this, id, user = *user](HomeServer::Verdict verdict) {
    web.Post([this, id, user, verdict] { Checked(id, user, verdict); });
  };
  std::string secret = std::move(peer.deviceSecret);
  if (home) {
    const bool isOwn = !peer.address || regulars.contains(peer.device);
    return home->Ask(isOwn ? peer.device : peer.address->network->name, std::move(secret), *user, tell);
  }
  if (!backendThread.AddUrgent([this, tell, user = *user, secret] { tell(MaySpeakAs(secret, user)); })) Drop(id, Reason::MaxCcuReached);
}

void Services::Checked(Id id, const std::string& user, HomeServer::Verdict verdict) {
  SetTime();
  const auto found = peers.find(id);
  if (found == peers.end() || found->second.stage == Peer::Stage::Dropped) return;
  Peer& peer = found->second;
  if (!verdict) return Drop(id, Reason::CustomAuthenticationFailed);
  if (verdict == Standing::Nobody) return Drop(id, Reason::InvalidAuthentication);
  peer.isRegular = verdict == Standing::Regular;
  peer.user = &users[user];
  if (++peer.user->connections > MaxConnectionsOfUser) return Drop(id, Reason::DisconnectByOperationLimit);
  web.Introduce(id, user);
  // A region's server has no accounts, so it treats all players whom the home server confirms as regulars, and keeps connections for them.
  if (home) regulars.insert(peer.device);
  const std::string early = std::exchange(peer.early, {});
  peer.isChat ? Pass<ChatMessage>(id, peer, early, chat) : Pass<RoomsMessage>(id, peer, early, rooms);
}

template <class Message, class Core>
void Services::Pass(Id id, Peer& peer, std::string_view frame, Core& core) {
  for (Message message; !frame.empty() && peer.stage != Peer::Stage::Dropped;) {
    if (!wire::Read(frame, message)) return Drop(id, Reason::DisconnectByServerLogic);
    // Only the first greeting was checked. A second one could name another player.
    if (std::exchange(peer.stage, Peer::Stage::Admitted) == Peer::Stage::Admitted && message.kind == Message::Kind::Connect)
      return Drop(id, Reason::OperationNotAllowedInCurrentState);
    if (!peer.Messages().Take(now, 1 + EntriesOf(message) / 8)) return Drop(id, Reason::DisconnectByOperationLimit);
    relayed = 1;
    core.Receive(id, std::move(message));
    ChargeRelays(peer, relayed);
  }
}

template <class Message>
void Services::Send(std::span<const Id> ids, const Message& message) {
  encoded.clear();
  wire::Write(encoded, message);
  relayed += ids.size() * (1 + encoded.size() / FrameBytesPerUnit);
  for (const Id id : ids) {
    web.Send(id, encoded);
    if (message.kind != Message::Kind::Disconnected) continue;
    Peer& peer = peers.at(id);
    Refuse(std::string(EnumName(static_cast<Reason>(message.number))), peer.address);
    peer.stage = Peer::Stage::Dropped;
    web.Close(id);
  }
}

void Services::Drop(Id id, Reason reason) {
  const Peer& peer = peers.at(id);
  if (peer.stage == Peer::Stage::Dropped) return;
  const auto number = static_cast<int32_t>(reason);
  if (peer.isChat) {
    Send({&id, 1}, ChatMessage{.kind = ChatMessage::Kind::Disconnected, .number = number});
    chat.Closed(id);
  } else {
    Send({&id, 1}, RoomsMessage{.kind = RoomsMessage::Kind::Disconnected, .number = number});
    rooms.Closed(id);
  }
}

void Services::Dismissed(Id id, WebServer::Dismissal why) {
  using enum WebServer::Dismissal;
  // When the server stops, it sends no message: a game that just loses its connection returns to its match by itself.
  if (why == Stopping) return SaveRoomsForGood();
  Drop(id, why == TooLarge || why == TooSlow ? Reason::DisconnectByOperationLimit : Reason::DisconnectByServerLogic);
}

void Services::Closed(Id id) {
  SetTime();
  const Peer& peer = peers.at(id);
  peer.isChat ? chat.Closed(id) : rooms.Closed(id);
  if (peer.user) peer.user->connections--;
  if (peer.address) peer.address->members--;
  peers.erase(id);
}

// --- now and then ---

void Services::Tick() {
  SetTime();
  MeasureStrain();
  if (now >= nextReport) Report();
  if (now < nextSweep) return;
  nextSweep = now + 2 * Second;
  std::erase_if(groups, [this](const auto& entry) {
    const Group& one = entry.second;
    const bool isIdle = one.members == 0 && one.asked == 0 && one.relays.IsWhole(now);
    if (isIdle && one.network) one.network->members--;
    return isIdle;
  });
  constexpr size_t mostRemembered = 200'000;
  if (home && regulars.size() > mostRemembered) regulars.clear();
  if (newcomers.size() > mostRemembered) newcomers.clear();
  std::erase_if(users, [this](const auto& entry) {
    const User& one = entry.second;
    return one.connections == 0 && one.messages.IsWhole(now) && one.speech.IsWhole(now) && one.relays.IsWhole(now);
  });
  for (const auto& [id, peer] : peers)
    if (peer.stage < Peer::Stage::Admitted && now - peer.openedAt > LongestGreeting) Drop(id, Reason::AuthenticationTicketExpired);
}

void Services::MeasureStrain() {
  const int64_t busy = MicrosOfThisThread(), passed = now - std::exchange(measuredAt, now), spent = busy - std::exchange(busyBefore, busy);
  if (spent * 10 > passed * 6)
    strain = std::min(MostStrain, strain * 2);
  else if (spent * 10 < passed * 4)
    strain = std::max<size_t>(1, strain / 2);
}

void Services::HungUp() {
  if (!readContent || !backend) return;
  // Reading takes long, so it is done on the thread that checks phrases, whose other work takes long as well.
  (void)phraseThread.AddUrgent([this] {
    Log::Info("The configuration is read anew");
    const std::shared_ptr<const BackendContent> content = readContent();
    (void)backendThread.AddUrgent([this, content] {
      backend->Use(content);
      Log::Info("The new configuration is in use");
    });
  });
}

// The three addresses or networks that have asked for most, which the operator could block. A single player never asks for enough to be
// named.
std::string Services::AskedMost() {
  constexpr size_t worthNaming = 1000;
  std::vector<std::pair<size_t, std::string>> worst;
  for (auto& [name, group] : groups) {
    // If one address has sent most of its network's requests, name the address instead of the network.
    if (!group.network || group.asked * 2 <= group.network->asked) continue;
    worst.emplace_back(group.asked, name);
    group.network->asked = 0;
  }
  for (auto& [name, group] : groups)
    if (const size_t count = std::exchange(group.asked, 0); count && !group.network) worst.emplace_back(count, name);
  std::erase_if(worst, [](const auto& one) { return one.first < worthNaming; });
  std::ranges::sort(worst, std::greater());
  std::string text;
  for (const auto& [count, name] : std::span(worst).first(std::min<size_t>(worst.size(), 3)))
    text += " " + name + " (" + std::to_string(count) + ")";
  return text;
}

// One line a minute, so that no stranger can flood the log.
void Services::Report() {
  nextReport = now + 60 * Second;
  (void)backendThread.AddUrgent([this] {
    if (backend) backend->LetBackupsIn();
    malloc_trim(0);  // gives memory that was only needed for many requests at once back to the system
  });
  if (peers.empty() && refusals.empty() && requests == 0) return;
  std::string line = std::to_string(users.size()) + " players, " + std::to_string(rooms.RoomCount()) + " rooms, " +
                     std::to_string(std::exchange(requests, 0)) + " requests in the last minute";
  for (const auto& [reason, count] : std::exchange(refusals, {})) line += "; " + reason + " " + std::to_string(count);
  if (const std::string most = AskedMost(); !most.empty()) line += "; most of" + most;
  Log::Info(line);
}

}  // namespace ludo
