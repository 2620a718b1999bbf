#pragma once

#include "platform/base/callback.h"
#include "platform/loop/task.h"
#include "platform/realtime/chat_client.h"

namespace ludo {

// The channel to subscribe to, and how much of its past is wanted.
struct NetworkChatArgs {
  std::string ChannelName;
  int LastMessageId = 0, MessagesFromHistory = 0;
  bool IsOffline = false;
};

// The chat client with requests that can be awaited, and with offline channels. After a subscription to an offline channel, no request
// reaches the service. This class then gives the answers itself, in the next late update. The runner owns this client and passes the
// answers on to it.
class NetworkChatClient : public ChatClient {
 public:
  static constexpr int RequestTimeoutInSeconds = 60;

  NetworkChatClient(IChatListener& listener, std::unique_ptr<IChatTransport> transport, std::string userId);

  Event<bool> onConnected, onDisconnected, onSubscribe, onUnsubscribe;
  // The user who speaks. Changes take effect with the next connection.
  std::string userId;

  bool IsConnected() const { return isConnected; }

  // Each task ends with whether the request has succeeded, after a minute at the latest.
  Task<bool> ConnectToMaster(const std::string& appId, const std::string& appVersion);
  Task<bool> DisconnectFromMaster();
  Task<bool> Subscribe(const NetworkChatArgs& args, bool isOffline);
  Task<bool> Unsubscribe(const std::string& channel);

  bool SendPublicMessage(const std::string& channelName, const std::string& message);
  bool SendIndividualMessage(const std::string& target, const std::string& message);

  void OnConnectedRaised();
  void OnDisconnectedRaised();
  void OnSubscribeRaised(bool result) { onSubscribe.Raise(result); }
  void OnUnsubscribeRaised() { onUnsubscribe.Raise(true); }

 private:
  bool SubscribeOffline(const std::string& channelName);
  bool UnsubscribeOffline(const std::vector<std::string>& channels);
  bool SendPublicMessageOffline(const std::string& channelName, const std::string& message);
  bool SendPrivateMessageOffline(const std::string& target, const std::string& message);
  bool InLateUpdate(std::function<void()> action);

  bool isConnected = false, isRoomOffline = false;
};

}  // namespace ludo
