#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/realtime/chat_transport.h"
#include "platform/realtime/rooms_transport.h"

namespace ludo {

// The rooms and the chat of servers, over WebSockets. The best region is the one that answers first, and chat goes to the server that
// rooms went to last. Hold it in a shared pointer.
class RemoteServices : public std::enable_shared_from_this<RemoteServices> {
 public:
  struct Region {
    std::string token;
    std::string server;  // such as "https://ludo.example.org"
  };
  // Both are asked anew for each connection.
  RemoteServices(std::function<std::vector<Region>()> regions, std::function<std::string()> deviceSecret);

  // A new client's way there.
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
