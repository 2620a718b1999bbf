/*
 * Sends chat requests and makes their answers awaitable. The result of sending a request goes to
 * AnswerTo together with an event, which the runner's callbacks raise later through the methods
 * ending in Raised. After an offline subscription, the actions run here and call the same listener
 * as the service would, so answers take the same way back.
 */
#include "net/chat/network_chat_client.h"

#include "core/singletons/main_thread_executer.h"
#include "net/answer_to.h"

namespace ludo {

NetworkChatClient::NetworkChatClient(IChatListener& listener, std::unique_ptr<IChatTransport> transport, std::string userId)
    : ChatClient(listener, std::move(transport)), userId(std::move(userId)) {}

Task<bool> NetworkChatClient::ConnectToMaster(const std::string& appId, const std::string& appVersion) {
  return AnswerTo(*this, RequestConnect(appId, appVersion, userId), onConnected);
}

// Without a connection, no request is sent and AnswerTo gets false.
Task<bool> NetworkChatClient::DisconnectFromMaster() { return AnswerTo(*this, isConnected && RequestDisconnect(), onDisconnected); }

Task<bool> NetworkChatClient::Subscribe(const NetworkChatArgs& args, bool isOffline) {
  // One flag serves the whole client, not a single channel. Later sends and Unsubscribe follow it,
  // and unsubscribing leaves it as it is.
  isRoomOffline = isOffline;
  return AnswerTo(
      *this,
      isOffline ? SubscribeOffline(args.ChannelName) : RequestSubscribe(args.ChannelName, args.LastMessageId, args.MessagesFromHistory),
      onSubscribe);
}

Task<bool> NetworkChatClient::Unsubscribe(const std::string& channel) {
  return AnswerTo(*this, isRoomOffline ? UnsubscribeOffline({channel}) : RequestUnsubscribe(channel), onUnsubscribe);
}

bool NetworkChatClient::SendPublicMessage(const std::string& channelName, const std::string& message) {
  return isRoomOffline ? SendPublicMessageOffline(channelName, message) : PublishMessage(channelName, message);
}

bool NetworkChatClient::SendIndividualMessage(const std::string& target, const std::string& message) {
  return isRoomOffline ? SendPrivateMessageOffline(target, message) : SendPrivateMessage(target, message);
}

void NetworkChatClient::OnConnectedRaised() {
  isConnected = true;
  onConnected.Raise(true);
}

void NetworkChatClient::OnDisconnectedRaised() {
  // Cleared before the events, so that code they wake sees IsConnected() as false.
  isConnected = false;
  // Requests on this connection will never be answered. Without this, a match would wait for its chat for a whole minute.
  if (!isRoomOffline) {
    onSubscribe.Raise(false);
    onUnsubscribe.Raise(false);
  }
  // Ends an attempt to connect that still waits. The next event serves a requested disconnect and
  // a lost connection alike.
  onConnected.Raise(false);
  onDisconnected.Raise(true);
}

// --- offline ---

bool NetworkChatClient::SubscribeOffline(const std::string& channelName) {
  return InLateUpdate([this, channelName] {
    PublicChannel(channelName);
    listener->OnSubscribed({channelName}, {true});
  });
}

bool NetworkChatClient::UnsubscribeOffline(const std::vector<std::string>& channels) {
  return InLateUpdate([this, channels] {
    for (const std::string& channel : channels) PublicChannels.erase(channel);
    listener->OnUnsubscribed(channels);
  });
}

bool NetworkChatClient::SendPublicMessageOffline(const std::string& channelName, const std::string& message) {
  return InLateUpdate([this, channelName, message] {
    PublicChannel(channelName).Add(userId, message);
    // One sender for one message: the manager pairs the two lists by index.
    listener->OnGetMessages(channelName, {userId}, {message});
  });
}

bool NetworkChatClient::SendPrivateMessageOffline(const std::string& target, const std::string& message) {
  return InLateUpdate([this, target, message] {
    PrivateChannel(target).Add(userId, message);
    listener->OnPrivateMessage(userId, message, GetPrivateChannelNameByUser(target));
  });
}

// Delays the answer past the current call, so that the caller can wait for the event before it is
// raised. True means that the action is queued, not that it has run.
bool NetworkChatClient::InLateUpdate(std::function<void()> action) {
  MainThreadExecuter* executer = MainThreadExecuter::Instance();
  if (!executer) return false;
  // The listener may be gone by then, while waiting code still keeps this client.
  executer->ExecuteInLateUpdate(Callback<void()>(this, [this, action = std::move(action)] {
    if (listener) action();
  }));
  return true;
}

}  // namespace ludo
