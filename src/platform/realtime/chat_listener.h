#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/log.h"

namespace ludo {

// The states of a chat client. It can subscribe to channels while it is in `ConnectedToFrontEnd`.
enum class ENetworkChatConnectionStatus : int32_t {
  Uninitialized,
  ConnectingToNameServer,
  ConnectedToNameServer,
  Authenticating,
  Authenticated,
  DisconnectingFromNameServer,
  ConnectingToFrontEnd,
  ConnectedToFrontEnd,
  DisconnectingFromFrontEnd,
  QueuedComingFromFrontEnd,
  Disconnecting,
  Disconnected,
  ConnectWithFallbackProtocol
};

// What a chat client tells its owner, always from within `ChatClient::Service`. Senders are user ids that the service has checked.
class IChatListener {
 public:
  virtual ~IChatListener() = default;
  virtual void DebugReturn(LogLevel level, const std::string& message) = 0;
  // Also called when a connection could not be opened.
  virtual void OnDisconnected() = 0;
  virtual void OnConnected() = 0;
  virtual void OnChatStateChange(ENetworkChatConnectionStatus state) = 0;
  // One sender for each message.
  virtual void OnGetMessages(const std::string& channelName, const std::vector<std::string>& senders,
                             const std::vector<std::string>& messages) = 0;
  virtual void OnPrivateMessage(const std::string& sender, const std::string& message, const std::string& channelName) = 0;
  virtual void OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) = 0;
  virtual void OnUnsubscribed(const std::vector<std::string>& channels) = 0;
  virtual void OnStatusUpdate(const std::string& user, int status, bool gotMessage, const std::string& message) = 0;
  virtual void OnUserSubscribed(const std::string& channel, const std::string& user) = 0;
  virtual void OnUserUnsubscribed(const std::string& channel, const std::string& user) = 0;
};

}  // namespace ludo
