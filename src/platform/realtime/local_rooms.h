#pragma once

#include <map>
#include <optional>

#include "platform/realtime/rooms_core.h"

namespace ludo {

// A rooms service inside this process, for tests and for matches without a server: any number of clients, one core, and a network
// between them that is as slow and as unreliable as wanted. It runs on the engine's clock whenever a client asks for its messages, and
// outlives engines, so that a player can come back in a new app life; or it is saved, and begun anew with what it had.
class LocalRooms : public std::enable_shared_from_this<LocalRooms> {
 public:
  // Who learns at once that a connection is lost. The others notice by the silence.
  enum class Notice { Both, Client, Nobody };

  static std::shared_ptr<LocalRooms> Start(std::vector<std::string> regions);

  // Seconds that a message travels in one direction.
  double latency = 0.02;
  // Whether new connections come about.
  bool isReachable = true;
  // Whether a device may connect as this user, as `ludo-server` asks its backend. None: every device may.
  std::function<bool(const std::string& userId)> isKnown;
  // None: the service names no best region.
  std::optional<std::string> bestRegion;

  RoomsCore& Core() { return core; }
  // The rooms as `RoomsCore::Save` gives them, with what has arrived by now; none when nothing has changed since the last call.
  std::optional<std::string> SaveChanges();
  // A new client's way here.
  std::unique_ptr<IRoomsTransport> MakeTransport();
  // Lets the connection of this user break; what is under way to them is lost.
  void LoseConnection(const std::string& userId, Notice notice = Notice::Both);
  // From now on the rooms are stored, as `ludo-server` does, though its disk takes so many seconds.
  void StoreRooms(double delay);
  // The service ends, and with it all connections, and begins anew with the stored rooms. One that is killed has no time to store the rest,
  // and one that is wiped has lost its disk.
  enum class Ending { Stopped, Killed, Wiped };
  void Restart(Ending ending);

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
