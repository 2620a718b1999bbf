#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/realtime/chat_transport.h"
#include "platform/realtime/rooms_transport.h"

namespace ludo {

// Connects to the rooms and the chat of servers, over WebSockets. The best region is the one that answers first. Chat uses the server of
// the latest rooms connection. An object of this class must be held by a shared pointer.
class RemoteServices : public std::enable_shared_from_this<RemoteServices> {
 public:
  struct Region {
    std::string token;
    std::string server;  // such as "https://ludo.example.org"
  };
  // Both functions are called anew for each connection.
  RemoteServices(std::function<std::vector<Region>()> regions, std::function<std::string()> deviceSecret);

  // Connects a new client to the service.
  std::unique_ptr<IRoomsTransport> MakeRoomsTransport();
  std::unique_ptr<IChatTransport> MakeChatTransport();

 private:
  template <class Interface, class Message>
  class Transport;
  class RoomsTransport;
  class ChatTransport;

  std::function<std::vector<Region>()> regions;
  std::function<std::string()> deviceSecret;
  std::string regionOfRooms;
};

}  // namespace ludo
