#pragma once

#include <deque>
#include <map>

#include "platform/realtime/chat_core.h"
#include "platform/realtime/local_rooms.h"

namespace ludo {

// A chat service inside this process, for the members of the rooms of a `LocalRooms`. It has the same delay as the rooms, and can be
// reached when they can. It runs on the engine's clock whenever a client asks for its messages, and goes on when the app restarts within
// its process.
class LocalChat : public std::enable_shared_from_this<LocalChat> {
 public:
  static std::shared_ptr<LocalChat> Start(std::shared_ptr<LocalRooms> rooms);

  ChatCore& Core() { return core; }
  // Connects a new client to this service.
  std::unique_ptr<IChatTransport> MakeTransport();
  // Breaks the connection of this user. Messages that are on their way to the user are lost.
  void LoseConnection(const std::string& userId);
  // Ends the service and all its connections, and starts it again.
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
