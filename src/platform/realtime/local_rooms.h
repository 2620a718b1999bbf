#pragma once

#include <map>
#include <optional>

#include "platform/realtime/rooms_core.h"

namespace ludo {

// A rooms service inside this process, for tests and for matches without a server: any number of clients, one core, and a network between
// them whose speed and reliability can be set. It runs on the engine's clock whenever a client asks for its messages. It goes on when the
// app restarts within its process, so that the player can then return to the match. Its rooms can also be saved and restored.
class LocalRooms : public std::enable_shared_from_this<LocalRooms> {
 public:
  // Which side learns at once that a connection is lost. The other side only notices that nothing arrives any more.
  enum class Notice { Both, Client, Nobody };

  static std::shared_ptr<LocalRooms> Start(std::vector<std::string> regions);

  // Seconds that a message travels in one direction.
  double latency = 0.02;
  // Whether new connections succeed.
  bool isReachable = true;
  // Whether a device may connect as this user, as `ludo-server` asks its backend. None: every device may.
  std::function<bool(const std::string& userId)> isKnown;
  // None: the service names no best region.
  std::optional<std::string> bestRegion;

  RoomsCore& Core() { return core; }
  // The rooms as `RoomsCore::Save` gives them, after handling all messages that have arrived. None when nothing has changed since the last
  // call.
  std::optional<std::string> SaveChanges();
  // Connects a new client to this service.
  std::unique_ptr<IRoomsTransport> MakeTransport();
  // Breaks the connection of this user. Messages that are on their way to the user are lost.
  void LoseConnection(const std::string& userId, Notice notice = Notice::Both);
  // Begins to store the rooms, as `ludo-server` does. Each write takes `delay` seconds.
  void StoreRooms(double delay);
  // Ends the service and all its connections, and starts it again with the stored rooms. `Killed`: changes that are not stored yet are
  // lost. `Wiped`: the stored rooms are lost, too.
  enum class Ending { Stopped, Killed, Wiped };
  void Restart(Ending ending) { End(ending), Begin(); }
  // The two halves of `Restart`, for a service that is away for a while. Set `isReachable` to false for this time.
  void End(Ending ending);
  void Begin();

 private:
  class Transport;
  using ConnectionId = RoomsCore::ConnectionId;

  explicit LocalRooms(std::vector<std::string> regions);
  RoomsCore MakeCore();
  int64_t Now();
  void Post(std::function<void()> arrival);
  void Deliver(ConnectionId connection, RoomsMessage message);
  void Run();
  void StoreChanges();
  void Store(std::vector<RoomsCore::SavedRoom> rooms);

  const std::vector<std::string> regions;
  RoomsCore core;
  int64_t now = 0;
  uint64_t savedChanges = 0;
  bool isRunning = false;
  std::multimap<int64_t, std::function<void()>> underWay;
  std::map<ConnectionId, Transport*> transports;
  int64_t storingDelay = 0;
  std::deque<std::pair<int64_t, std::vector<RoomsCore::SavedRoom>>> beingStored;
  std::map<std::string, std::string> stored;  // the rooms' bytes by their keys
  ConnectionId lastConnection = 0;
};

}  // namespace ludo
