#pragma once

#include <deque>
#include <map>

#include "platform/realtime/chat_core.h"
#include "platform/realtime/local_rooms.h"

namespace ludo {

// A chat service inside this process, for the members of the rooms of a `LocalRooms`, and as slow and as reachable as those are. It runs
// on the engine's clock whenever a client asks for its messages, and outlives engines.
class LocalChat : public std::enable_shared_from_this<LocalChat> {
 public:
  static std::shared_ptr<LocalChat> Start(std::shared_ptr<LocalRooms> rooms);

  ChatCore& Core() { return core; }
  // A new client's way here.
  std::unique_ptr<IChatTransport> MakeTransport();
  // Lets the connection of this user break; what is under way to them is lost.
  void LoseConnection(const std::string& userId);
  // The service ends, and with it all connections, and begins anew.
  void Restart();

 private:
  class Transport;
  using ConnectionId = ChatCore::ConnectionId;
  struct Arrival {
    int64_t due;
    std::function<void()> happen;
  };

  explicit LocalChat(std::shared_ptr<LocalRooms> rooms);
  ChatCore MakeCore();
  int64_t Now() const;
  void Post(std::function<void()> happen);
  void Deliver(ConnectionId connection, ChatMessage message);
  void Run();

  std::shared_ptr<LocalRooms> rooms;
  ChatCore core;
  int64_t now = 0;
  bool isRunning = false;
  std::deque<Arrival> underWay;
  std::map<ConnectionId, Transport*> transports;
  ConnectionId lastConnection = 0;
};

}  // namespace ludo
