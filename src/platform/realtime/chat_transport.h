#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/app_static.h"
#include "platform/base/enum_names.h"

namespace ludo {

// One message between a client and the chat service. A kind uses only the members named beside it.
struct ChatMessage {
  enum class Kind : uint8_t {
    // from the client
    Connect,      // user: who connects; text: the program's id and version
    Subscribe,    // channel; id: the last message that the client has; number: how many later ones it wants at most, or -1 for all
    Unsubscribe,  // channel
    Ping,
    // both ways; on the way to a client `user` is the sender, set by the service
    Public,   // channel; text; id: counts the channel's messages (set by the service). The sender gets the message too
    Private,  // user: the receiver, who must share a channel with the sender; text
    Status,   // number: the sender's presence, sent to users who share a channel with the sender
    // from the service
    Connected,
    Disconnected,      // number: an EDisconnectionReason
    Subscribed,        // channel; number: 1, or 0 when it was refused
    Unsubscribed,      // channel
    UserSubscribed,    // channel; user
    UserUnsubscribed,  // channel; user
    Dropped,           // text: why a message was not passed on
    Pong
  };

  Kind kind;
  int32_t id = 0, number = 0;
  std::string channel, user, text;
};
// A message of any other kind is refused.
LUDO_ENUM_NAMES(ChatMessage::Kind, Connect, Subscribe, Unsubscribe, Ping, Public, Private, Status, Connected, Disconnected, Subscribed,
                Unsubscribed, UserSubscribed, UserUnsubscribed, Dropped, Pong)

// A client's way to the chat service: one connection at a time, on which messages arrive completely and in the order of sending. The chat
// client owns it and calls `Receive` once per frame. The transport never calls the client.
class IChatTransport {
 public:
  virtual ~IChatTransport() = default;
  // Opens a connection that replaces the last one. Messages sent before it is open wait. When the connection fails or ends, `Disconnected`
  // arrives. A channel belongs to a room, so the connection must lead to the service that holds this device's room.
  virtual void Open(const std::string& region) = 0;
  // Ends the connection; nothing more arrives from it.
  virtual void Close() = 0;
  virtual void Send(ChatMessage message) = 0;
  // What has arrived since the last call.
  virtual std::vector<ChatMessage> Receive() = 0;
};

// Makes the connection to the chat service. Each start of the app sets this function before the first match. Without it, every connection
// fails.
inline AppStatic<std::function<std::unique_ptr<IChatTransport>()>> makeChatTransport;

}  // namespace ludo
