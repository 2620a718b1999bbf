#pragma once

#include <deque>
#include <map>
#include <set>

#include "platform/object/engine_object.h"
#include "platform/realtime/chat_listener.h"
#include "platform/realtime/chat_transport.h"

namespace ludo {

// What a client has received in one channel: the latest `MessageLimit` messages.
struct ChatChannel {
  struct Message {
    int32_t id = 0;
    std::string sender, text;
  };
  std::string Name;
  size_t MessageLimit = 0;
  std::deque<Message> Messages;

  // Without an id, the message gets the next number.
  void Add(std::string sender, std::string text, int32_t id = 0);
};

// This device's side of the chat service: the connection and the channels that it has subscribed to. Its owner calls `Service` once per
// frame. A request returns whether it was accepted. The listener hears of the result later, never inside the request.
class ChatClient : public std::enable_shared_from_this<ChatClient> {
 public:
  static constexpr size_t MessageLimit = 100;
  static constexpr int StatusOnline = 2;

  // Without a transport every connection fails.
  ChatClient(IChatListener& listener, std::unique_ptr<IChatTransport> transport);
  virtual ~ChatClient() = default;

  // The next connection uses this region.
  std::string ChatRegion;
  // The channels by their names.
  std::map<std::string, ChatChannel> PublicChannels, PrivateChannels;

  bool CanChat() const { return link == Link::Open; }
  // Handles everything that has arrived. If the game throws an error for one message, the others are still handled.
  void Service();
  // Ends the connection without telling the listener: for the end of the app.
  void Close();

  bool RequestConnect(const std::string& appId, const std::string& appVersion, const std::string& userId);
  bool RequestDisconnect();
  // Subscribes to a channel. Of its messages after `lastMessageId`, the service sends at most the latest `messagesFromHistory` (-1: all).
  bool RequestSubscribe(const std::string& channel, int lastMessageId, int messagesFromHistory);
  bool RequestUnsubscribe(const std::string& channel);
  // The service sends the message to this client too, like the messages of other users.
  bool PublishMessage(const std::string& channel, const std::string& message);
  bool SendPrivateMessage(const std::string& target, const std::string& message);
  bool SetOnlineStatus(int status) { return Send({.kind = Kind::Status, .number = status}); }
  // The listener hears of the status of these users, while they share a channel with this one.
  void AddFriends(const std::vector<std::string>& userIds) { friends.insert(userIds.begin(), userIds.end()); }

  std::string GetPrivateChannelNameByUser(const std::string& userId) const { return connectedUserId + ":" + userId; }

 protected:
  // Both return the channel, and make it first if there is none.
  ChatChannel& PublicChannel(const std::string& name);
  ChatChannel& PrivateChannel(const std::string& userId);

  Ref<IChatListener> listener;

 private:
  using Kind = ChatMessage::Kind;
  using State = ENetworkChatConnectionStatus;
  enum class Link { None, Opening, Open };

  bool Send(ChatMessage message);
  void KeepAlive();
  void Handle(const ChatMessage& message);
  void Disconnect();
  void TellStates(std::initializer_list<State> states);

  std::unique_ptr<IChatTransport> transport;
  Link link = Link::None;
  uint64_t connectionNumber = 0;  // changes when a connection ends; its remaining messages are then ignored
  std::string connectedUserId;
  std::set<std::string> subscribed, friends;
  std::vector<std::function<void()>> answers;  // results that need no server; the next `Service` tells the listener
  int64_t lastService = 0, lastPing = 0, silence = 0;
};

}  // namespace ludo
