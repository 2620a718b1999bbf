#pragma once

#include <optional>
#include <vector>

#include "net/chat/network_chat_message.h"
#include "platform/object/engine_object.h"

namespace ludo {

class NetworkChatRunner;

// A listener for the chat's messages. Their authors are proven: see `ANetworkChatManager::MaySend`.
class IMessageListener {
 public:
  virtual ~IMessageListener() = default;
  virtual void OnMessagesReceived(const std::string& channel, const std::vector<NetworkChatMessage>& messages) = 0;
  virtual void OnIndividualMessageReceived(const std::string& sender, const std::string& channel, const NetworkChatMessage& message) = 0;
};

// Base of the game's message manager, which the runner owns: decodes what arrives and hands it to one listener. Leaves out messages that
// can't be read, and messages that their sender had no right to send.
class ANetworkChatManager {
 public:
  explicit ANetworkChatManager(NetworkChatRunner& runner) : networkChatRunner(runner) {}
  virtual ~ANetworkChatManager() = default;

  // Without a listener, messages are dropped.
  Ref<IMessageListener> messageListener;

  void SetMessageListener(Ref<IMessageListener> listener) { messageListener = std::move(listener); }
  bool SendPublicMessage(const std::string& channel, const NetworkChatMessage& message);

  virtual void NewMessagesReceived(const std::string& channelName, const std::vector<std::string>& senders,
                                   const std::vector<std::string>& messages);
  virtual void NewIndividualMessageReceived(const std::string& sender, const std::string& message, const std::string& channelName);
  virtual void UserStatusUpdated(const std::string& /*user*/, int /*status*/, bool /*gotMessage*/, const std::string& /*message*/) {}
  virtual void NewUserSubscribed(const std::string& /*channel*/, const std::string& /*user*/) {}
  virtual void UserUnsubscribed(const std::string& /*channel*/, const std::string& /*user*/) {}
  virtual void OnDebugError(const std::string& /*message*/) {}

 protected:
  // Whether this sender may send this message. The service has checked `sender`, but `AuthorId` is only what the message claims.
  virtual bool MaySend(const std::string& sender, const NetworkChatMessage& message) const { return message.AuthorId == sender; }

 private:
  std::optional<NetworkChatMessage> Decode(const std::string& sender, const std::string& text) const;

  NetworkChatRunner& networkChatRunner;
};

}  // namespace ludo
