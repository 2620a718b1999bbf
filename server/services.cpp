#include "server/services.h"

#include <chrono>

#include "data/models/api_paths.h"
#include "platform/base/guard.h"
#include "platform/base/unicode.h"
#include "platform/realtime/wire.h"

namespace ludo {
namespace {

constexpr int64_t Second = 1'000'000, LongestGreeting = 10 * Second;
constexpr size_t MaxEarlyBytes = 2048;
constexpr int MaxConnectionsOfUser = 8;
// In plain requests: hashing a phrase takes long, and a room stays for minutes.
constexpr size_t SignInCost = 40, EntryCost = 10, BodyBytesPerUnit = 8 << 10;
// Each WebSocket has its name checked, perhaps by another machine.
constexpr size_t OpeningCost = 5, FalseNameCost = 40;
// So that all a member can say at once fits into what may wait for the others.
constexpr size_t FrameBytesPerUnit = 512;

// The name under which the first message wants to speak.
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

bool IsEntry(const ChatMessage&) { return false; }
bool IsEntry(const RoomsMessage& message) {
  using enum RoomsMessage::Kind;
  return message.kind == CreateRoom || message.kind == JoinRoom || message.kind == RejoinRoom || message.kind == JoinRandomOrCreateRoom;
}

}  // namespace

Services::Services(WebServer& web, Options options)
    : web(web),
      region(ToLowerAscii(options.region)),
      rooms({region}, [this](std::span<const Id> ids, const RoomsMessage& message) { Send(ids, message); }),
      chat([this](const std::string& user, const std::string& room) { return rooms.RoomOf(user, room); },
           [this](Id id, const ChatMessage& message) {
             Send({&id, 1}, message);
           }) {
  if (options.home.empty())
    backend.emplace(std::move(options.backend));
  else
    home.emplace(options.home);
  SetTime();
  nextReport = now + 60 * Second;
}

void Services::SetTime() {
  now = std::chrono::steady_clock::now().time_since_epoch() / std::chrono::microseconds(1);
  rooms.Update(now);
  chat.Update(now);
}

bool Services::Charge(const std::string& address, size_t units) { return address.empty() || addresses[address].Take(now, units); }

// --- requests ---

bool Services::Admits(const std::string& address, const HttpRequest& head, size_t bodyBytes) {
  SetTime();
  const bool isSignIn = head.url.find(api::SignIn) != std::string::npos;
  const size_t cost = isSignIn ? SignInCost : head.Header("Upgrade").empty() ? 1 : OpeningCost;
  if (Charge(address, cost + bodyBytes / BodyBytesPerUnit)) return true;
  refusals["TooManyRequests"]++;
  return false;
}

void Services::Requested(Id id, const std::string& address, HttpRequest request) {
  requests++;
  // Games measure the way to a region by it, whatever the database is doing.
  if (request.method == "GET" && request.url == "/generate_204") return web.Answer(id, {.code = 204});
  if (!backend) return web.Answer(id, {.code = 404});
  const auto priority = request.url == HomeServer::Path ? WorkQueue::Priority::Urgent : WorkQueue::Priority::Usual;
  const size_t bytes = request.body.size();
  const bool isQueued = backendThread.Add(priority, bytes, [this, id, address, request = std::move(request)] {
    web.Post([this, id, response = Answer(request, address)]() mutable {
      if (response.code == 507) refusals["DataLimit"]++;
      web.Answer(id, std::move(response));
    });
  });
  if (isQueued) return;
  refusals["BackendBusy"]++;
  web.Answer(id, {.code = 503});
}

HttpResponse Services::Answer(const HttpRequest& request, const std::string& address) {
  if (request.url != HomeServer::Path) return backend->Handle(request, address);
  const std::optional<bool> verdict = MaySpeakAs(request.Header("ludo-device"), request.Header("ludo-player"));
  return {.code = !verdict ? 500 : *verdict ? 204 : 403};
}

std::optional<bool> Services::MaySpeakAs(const std::string& deviceSecret, const std::string& user) {
  std::optional<bool> verdict;
  Guarded("Checking a player", [&] { verdict = home ? home->MaySpeakAs(deviceSecret, user) : backend->MaySpeakAs(deviceSecret, user); });
  return verdict;
}

// --- rooms and chat ---

bool Services::Opens(Id id, const std::string& address, const HttpRequest& request) {
  const bool isChat = request.url == "/chat/" + region;
  if (!isChat && request.url != "/rooms/" + region) return false;
  peers[id] = {.isChat = isChat, .address = address, .deviceSecret = request.Header("ludo-device"), .openedAt = now};
  return true;
}

void Services::Received(Id id, std::string_view frame) {
  SetTime();
  Peer& peer = peers.at(id);
  if (peer.stage == Peer::Stage::Dropped) return;
  if (!peer.Messages().Take(now, frame.empty() + frame.size() / FrameBytesPerUnit)) return Drop(id, Reason::DisconnectByOperationLimit);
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
  const bool isQueued = backendThread.Add(WorkQueue::Priority::Urgent, 0, [this, id, user = *user, secret = std::move(peer.deviceSecret)] {
    web.Post([this, id, user, verdict = MaySpeakAs(secret, user)] { Checked(id, user, verdict); });
  });
  if (!isQueued) Drop(id, Reason::MaxCcuReached);
}

void Services::Checked(Id id, const std::string& user, std::optional<bool> verdict) {
  SetTime();
  const auto found = peers.find(id);
  if (found == peers.end() || found->second.stage == Peer::Stage::Dropped) return;
  Peer& peer = found->second;
  if (verdict == false && !peer.address.empty()) addresses[peer.address].Owe(now, FalseNameCost);
  if (verdict != true) return Drop(id, verdict ? Reason::InvalidAuthentication : Reason::CustomAuthenticationFailed);
  peer.user = &users[user];
  if (++peer.user->connections > MaxConnectionsOfUser) return Drop(id, Reason::DisconnectByOperationLimit);
  const std::string early = std::exchange(peer.early, {});
  peer.isChat ? Pass<ChatMessage>(id, peer, early, chat) : Pass<RoomsMessage>(id, peer, early, rooms);
}

template <class Message, class Core>
void Services::Pass(Id id, Peer& peer, std::string_view frame, Core& core) {
  for (Message message; !frame.empty() && peer.stage != Peer::Stage::Dropped;) {
    if (!wire::Read(frame, message)) return Drop(id, Reason::DisconnectByServerLogic);
    // Only the first greeting was checked.
    if (std::exchange(peer.stage, Peer::Stage::Admitted) == Peer::Stage::Admitted && message.kind == Message::Kind::Connect)
      return Drop(id, Reason::OperationNotAllowedInCurrentState);
    if (!peer.Messages().Take(now, 1 + EntriesOf(message) / 8) || (IsEntry(message) && !Charge(peer.address, EntryCost)))
      return Drop(id, Reason::DisconnectByOperationLimit);
    core.Receive(id, std::move(message));
  }
}

template <class Message>
void Services::Send(std::span<const Id> ids, const Message& message) {
  encoded.clear();
  wire::Write(encoded, message);
  for (const Id id : ids) {
    web.Send(id, encoded);
    if (message.kind != Message::Kind::Disconnected) continue;
    refusals[std::string(EnumName(static_cast<Reason>(message.number)))]++;
    peers.at(id).stage = Peer::Stage::Dropped;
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
  Drop(id, why == TooLarge || why == TooSlow ? Reason::DisconnectByOperationLimit : Reason::DisconnectByServerLogic);
}

void Services::Closed(Id id) {
  SetTime();
  const Peer& peer = peers.at(id);
  peer.isChat ? chat.Closed(id) : rooms.Closed(id);
  if (peer.user) peer.user->connections--;
  peers.erase(id);
}

// --- now and then ---

void Services::Tick() {
  SetTime();
  if (now >= nextReport) Report();
  if (now < nextSweep) return;
  nextSweep = now + 2 * Second;
  std::erase_if(addresses, [this](const auto& entry) { return entry.second.IsWhole(now); });
  std::erase_if(users, [this](const auto& entry) { return entry.second.connections == 0 && entry.second.messages.IsWhole(now); });
  for (const auto& [id, peer] : peers)
    if (peer.stage < Peer::Stage::Admitted && now - peer.openedAt > LongestGreeting) Drop(id, Reason::AuthenticationTicketExpired);
}

// One line a minute, so that no stranger can flood the log.
void Services::Report() {
  nextReport = now + 60 * Second;
  if (peers.empty() && refusals.empty() && requests == 0) return;
  std::string line = std::to_string(users.size()) + " players, " + std::to_string(rooms.RoomCount()) + " rooms, " +
                     std::to_string(std::exchange(requests, 0)) + " requests in the last minute";
  for (const auto& [reason, count] : std::exchange(refusals, {})) line += "; " + reason + " " + std::to_string(count);
  Log::Info(line);
}

}  // namespace ludo
