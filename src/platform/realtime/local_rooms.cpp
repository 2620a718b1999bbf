/*
 * Simulates a rooms service and its network: calls to the core and messages to clients wait in one
 * queue, sorted by arrival time. A client's `Receive` drives it through `Run`, which moves the
 * time forward in steps; each step updates the core, stores changed rooms and handles at most one
 * arrival. Stored rooms are kept outside the core, so that a new core can be filled from them
 * after an end.
 */
#include "platform/realtime/local_rooms.h"

#include "platform/base/guard.h"
#include "platform/loop/engine.h"

namespace ludo {

class LocalRooms::Transport : public IRoomsTransport {
 public:
  explicit Transport(std::shared_ptr<LocalRooms> rooms) : rooms(std::move(rooms)) {}
  ~Transport() override { Close(); }

  void FindRegions() override {
    isLookingForRegions = true;
    // The question and the answer each take the latency: 0.02 seconds give 40,000 microseconds.
    regionsDue = rooms->Now() + static_cast<int64_t>(rooms->latency * 2e6);
  }

  void Open(const std::string&) override {
    Close();
    connection = ++rooms->lastConnection;
    // Listed even when the service can't be reached, so that `Deliver` finds the connection and
    // the failure arrives after the usual delay.
    rooms->transports[connection] = this;
    isConnected = rooms->isReachable;
    if (!isConnected)
      rooms->Deliver(connection, {.kind = RoomsMessage::Kind::Disconnected, .number = int32_t(EDisconnectionReason::ExceptionOnConnect)});
  }

  void Close() override {
    inbox.clear();
    if (!connection) return;
    rooms->transports.erase(connection);
    if (isConnected) rooms->Post([rooms = rooms.get(), lost = connection] { rooms->core.Closed(lost); });
    connection = 0;
  }

  void Send(RoomsMessage message) override {
    if (message.kind == RoomsMessage::Kind::Connect) userId = message.table.Get("userId").AsText().value_or("");
    if (!isConnected) return;
    if (message.kind == RoomsMessage::Kind::Connect && rooms->isKnown && !rooms->isKnown(userId)) {
      // From here on, nothing from this connection goes to the core, not even its closing. It
      // stays listed to get the refusal.
      isConnected = false;
      return rooms->Deliver(connection, {.kind = RoomsMessage::Kind::Disconnected,
                                         .number = static_cast<int32_t>(EDisconnectionReason::InvalidAuthentication)});
    }
    rooms->Post([rooms = rooms.get(), from = connection, message = std::move(message)] { rooms->core.Receive(from, message); });
  }

  void Flush() override {}

  std::vector<RoomsMessage> Receive() override {
    rooms->Run();
    if (isLookingForRegions && regionsDue <= rooms->now) {
      isLookingForRegions = false;
      RoomsMessage answer{RoomsMessage::Kind::Regions};
      if (rooms->isReachable) answer.text = rooms->bestRegion.value_or("");
      inbox.push_back(std::move(answer));
    }
    return std::exchange(inbox, {});
  }

  // Unlike `Close`, this keeps the inbox, so messages that had already arrived are read before the
  // disconnection. After any notice, the client's further messages are dropped in `Send`.
  void Lose(Notice notice) {
    if (!isConnected) return;
    isConnected = false;
    if (notice == Notice::Both) rooms->Post([rooms = rooms.get(), lost = connection] { rooms->core.Closed(lost); });
    rooms->transports.erase(connection);
    if (notice == Notice::Nobody) return;
    inbox.push_back({.kind = RoomsMessage::Kind::Disconnected, .number = static_cast<int32_t>(EDisconnectionReason::Exception)});
  }

  std::string userId;
  std::vector<RoomsMessage> inbox;

 private:
  std::shared_ptr<LocalRooms> rooms;
  ConnectionId connection = 0;
  bool isConnected = false, isLookingForRegions = false;
  int64_t regionsDue = 0;
};

// `bestRegion` is declared before `regions`, so it copies the first region before the list is
// moved away. `core` must come after `regions`, which `MakeCore` reads.
LocalRooms::LocalRooms(std::vector<std::string> regions)
    : bestRegion(regions.empty() ? std::nullopt : std::optional(regions.front())), regions(std::move(regions)), core(MakeCore()) {}

RoomsCore LocalRooms::MakeCore() {
  return RoomsCore(regions, [this](std::span<const ConnectionId> connections, const RoomsMessage& message) {
    for (const ConnectionId connection : connections) Deliver(connection, message);
  });
}

std::shared_ptr<LocalRooms> LocalRooms::Start(std::vector<std::string> regions) {
  return std::shared_ptr<LocalRooms>(new LocalRooms(std::move(regions)));
}

std::unique_ptr<IRoomsTransport> LocalRooms::MakeTransport() { return std::make_unique<Transport>(shared_from_this()); }

void LocalRooms::LoseConnection(const std::string& userId, Notice notice) {
  for (auto& [connection, transport] : transports)
    if (transport->userId == userId) return transport->Lose(notice);
}

void LocalRooms::StoreRooms(double delay) {
  core.RememberChanges();
  storingDelay = static_cast<int64_t>(delay * 1e6);
}

void LocalRooms::StoreChanges() {
  constexpr int64_t pause = 500'000;  // changes within this time are stored together
  // With a `storingDelay` of 100,000, changes taken at 1,000,000 reach `stored` at 1,100,000 or in
  // the first step after it. Until then they are only in `beingStored`, which `End` clears.
  if (auto changes = core.TakeChanges(now - pause); !changes.empty()) beingStored.emplace_back(now + storingDelay, std::move(changes));
  for (; !beingStored.empty() && beingStored.front().first <= now; beingStored.pop_front()) Store(std::move(beingStored.front().second));
}

void LocalRooms::Store(std::vector<RoomsCore::SavedRoom> changes) {
  for (RoomsCore::SavedRoom& room : changes)
    if (room.bytes.empty())
      stored.erase(room.key);
    else
      stored[room.key] = std::move(room.bytes);
}

void LocalRooms::End(Ending ending) {
  if (ending == Ending::Stopped) {
    // The writes under way come first, so that newer bytes of the same room replace older ones.
    for (auto& [due, changes] : beingStored) Store(std::move(changes));
    Store(core.TakeChanges());
  }
  beingStored.clear();
  if (ending == Ending::Wiped) stored.clear();
  for (const auto& [connection, transport] : std::map(transports)) transport->Lose(Notice::Client);
  core = MakeCore();
}

void LocalRooms::Begin() {
  core.Update(Now());
  core.RememberChanges();
  // This empties `stored`. It is filled again from the changes that the core reports, so the core
  // begins to remember them before the first room is restored.
  for (const auto& [key, bytes] : std::exchange(stored, {})) core.Restore(bytes);
  Store(core.TakeChanges());
}

std::optional<std::string> LocalRooms::SaveChanges() {
  Run();
  // `exchange` gives the count at the previous call. If that was 7 and the count is now 9, the
  // rooms are saved and 9 is kept; another call at 9 returns none.
  if (std::exchange(savedChanges, core.ChangeCount()) == core.ChangeCount()) return {};
  return core.Save();
}

int64_t LocalRooms::Now() { return isRunning || !Engine::Exists() ? now : Engine::Get().TheClock().Monotonic(); }

void LocalRooms::Post(std::function<void()> arrival) {
  int64_t due = Now() + static_cast<int64_t>(latency * 1e6);
  // Nothing overtakes what was sent earlier, even when the network has become faster.
  if (!underWay.empty()) due = std::max(due, underWay.rbegin()->first);
  // If the last arrival is due at 50,000 and a new one would be due at 35,000, both get 50,000.
  // The multimap keeps equal times in the order of posting.
  underWay.emplace(due, std::move(arrival));
}

void LocalRooms::Deliver(ConnectionId connection, RoomsMessage message) {
  Post([this, connection, message = std::move(message)] {
    auto found = transports.find(connection);
    if (found != transports.end()) found->second->inbox.push_back(message);
  });
}

void LocalRooms::Run() {
  int64_t end = Now();
  // With no client and nothing under way, idle time passes in one step instead of second by
  // second.
  if (transports.empty() && underWay.empty()) now = end;
  isRunning = true;
  // From 0 to 2,500,000 with one arrival at 1,200,000 that posts nothing, the steps end at
  // 1,000,000, 1,200,000, 2,200,000 and 2,500,000.
  for (bool isDone = false; !isDone;) {
    // The service's time must pass in small steps, also when no client has asked for a while.
    int64_t next = std::min(end, now + 1'000'000);
    bool hasArrival = !underWay.empty() && underWay.begin()->first <= next;
    now = hasArrival ? std::max(now, underWay.begin()->first) : next;
    core.Update(now);
    StoreChanges();
    if (hasArrival) Guarded("Rooms service", underWay.extract(underWay.begin()).mapped());
    // A step with an arrival is never the last one, since the arrival may have posted something
    // that is already due.
    isDone = !hasArrival && now == end;
  }
  isRunning = false;
}

}  // namespace ludo
