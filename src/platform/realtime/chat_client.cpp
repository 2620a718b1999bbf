/*
 * Turns the game's requests into messages for the transport, and what comes back into stored
 * messages and calls to the listener. `Service` does the telling: first the queued answers, then
 * the arrived messages through `Handle`, and last comes the check for silence. `link` decides what
 * is possible: it leaves `None` in `RequestConnect`, becomes `Open` when the service answers, and
 * returns to `None` in `Close`, which also forgets the channels.
 */
#include "platform/realtime/chat_client.h"

#include <algorithm>
#include <utility>

#include "platform/base/guard.h"
#include "platform/loop/time.h"

namespace ludo {

namespace {

constexpr int64_t chatPingMicros = 2'000'000, longestChatServiceSilenceMicros = 10'000'000;

}  // namespace

void ChatChannel::Add(std::string sender, std::string text, int32_t id) {
  if (id == 0) id = Messages.empty() ? 1 : Messages.back().id + 1;
  Messages.push_back({id, std::move(sender), std::move(text)});
  // Each call adds one message, so removing one is enough to keep the limit.
  if (Messages.size() > MessageLimit) Messages.pop_front();
}

ChatClient::ChatClient(IChatListener& listener, std::unique_ptr<IChatTransport> transport)
    : listener(listener), transport(std::move(transport)) {}

ChatChannel& ChatClient::PublicChannel(const std::string& name) {
  return PublicChannels.try_emplace(name, ChatChannel{name, MessageLimit}).first->second;
}

ChatChannel& ChatClient::PrivateChannel(const std::string& userId) {
  const std::string name = GetPrivateChannelNameByUser(userId);
  return PrivateChannels.try_emplace(name, ChatChannel{name, MessageLimit}).first->second;
}

// --- the connection ---

void ChatClient::Service() {
  // The list is emptied before the calls, so an answer that a listener adds, for example by
  // connecting again, waits for the next `Service`.
  for (auto& answer : std::exchange(answers, {})) Guarded("Chat", answer);
  if (link == Link::None) return;
  // The queued answers above have already told the listener of the attempt; its end follows in the
  // next call.
  if (!transport) return Disconnect();
  const uint64_t connection = connectionNumber;
  for (const ChatMessage& message : transport->Receive()) {
    silence = 0;
    // A listener may disconnect, and even connect again, while a message is handled. The number
    // has then changed, and the rest of this batch belongs to the old connection.
    if (connection == connectionNumber) Guarded("Chat", [&] { Handle(message); });
  }
  if (link != Link::None) KeepAlive();
}

// Also runs while the connection is opening, so an attempt that gets no answer ends after about 10
// seconds too. Until the service answers, `Send` refuses the pings. A gap of one minute adds only
// 2 seconds to the silence.
void ChatClient::KeepAlive() {
  const int64_t now = Time::UnscaledMicros();
  // A long gap between two frames means that this device has slept, not that the service was silent.
  silence += std::min(now - std::exchange(lastService, now), chatPingMicros);
  if (silence > longestChatServiceSilenceMicros) return Disconnect();
  if (now - lastPing < chatPingMicros) return;
  lastPing = now;
  Send({Kind::Ping});
}

bool ChatClient::RequestConnect(const std::string& appId, const std::string& appVersion, const std::string& userId) {
  if (link != Link::None) return false;
  link = Link::Opening;
  connectedUserId = userId;
  silence = 0;
  lastService = lastPing = Time::UnscaledMicros();
  answers.push_back([this] { TellStates({State::ConnectingToNameServer}); });
  if (!transport) return true;
  transport->Open(ChatRegion);
  // This goes straight to the transport, because `Send` refuses everything until the service has
  // answered.
  transport->Send({.kind = Kind::Connect, .user = userId, .text = appId + " " + appVersion});
  return true;
}

bool ChatClient::RequestDisconnect() {
  if (link == Link::None) return false;
  Disconnect();
  return true;
}

void ChatClient::Close() {
  if (transport) transport->Close();
  link = Link::None;
  connectionNumber++;
  for (const std::string& channel : std::exchange(subscribed, {})) PublicChannels.erase(channel);
  PrivateChannels.clear();
}

void ChatClient::Disconnect() {
  Close();
  answers.push_back([this] {
    TellStates({State::Disconnecting, State::Disconnected});
    listener->OnDisconnected();
  });
}

void ChatClient::TellStates(std::initializer_list<State> states) {
  for (State state : states) listener->OnChatStateChange(state);
}

// --- requests ---

bool ChatClient::Send(ChatMessage message) {
  if (!CanChat()) return false;
  transport->Send(std::move(message));
  return true;
}

bool ChatClient::RequestSubscribe(const std::string& channel, int lastMessageId, int messagesFromHistory) {
  return !channel.empty() && Send({.kind = Kind::Subscribe, .id = lastMessageId, .number = messagesFromHistory, .channel = channel});
}

bool ChatClient::RequestUnsubscribe(const std::string& channel) {
  return !channel.empty() && Send({.kind = Kind::Unsubscribe, .channel = channel});
}

bool ChatClient::PublishMessage(const std::string& channel, const std::string& message) {
  return subscribed.contains(channel) && Send({.kind = Kind::Public, .channel = channel, .text = message});
}

bool ChatClient::SendPrivateMessage(const std::string& target, const std::string& message) {
  return Send({.kind = Kind::Private, .user = target, .text = message});
}

// --- answers ---

void ChatClient::Handle(const ChatMessage& message) {
  switch (message.kind) {
    case Kind::Connected:
      // Set before the listener is told, so that it can already subscribe from within these calls.
      link = Link::Open;
      TellStates({State::ConnectedToNameServer, State::Authenticating, State::Authenticated, State::ConnectingToFrontEnd,
                  State::ConnectedToFrontEnd});
      return listener->OnConnected();
    case Kind::Disconnected:
      return Disconnect();
    case Kind::Subscribed:
      // The history follows this answer, and `Public` messages are ignored while their channel is
      // not in `subscribed`.
      if (message.number) subscribed.insert(PublicChannel(message.channel).Name);
      return listener->OnSubscribed({message.channel}, {message.number != 0});
    case Kind::Unsubscribed:
      subscribed.erase(message.channel);
      PublicChannels.erase(message.channel);
      return listener->OnUnsubscribed({message.channel});
    case Kind::Public:
      // Without this check, a message for a channel that is not subscribed would create it in
      // `PublicChannels`.
      if (!subscribed.contains(message.channel)) return;
      PublicChannel(message.channel).Add(message.user, message.text, message.id);
      return listener->OnGetMessages(message.channel, {message.user}, {message.text});
    case Kind::Private:
      // No id is passed on for a private message, so `Add` counts: 1 for the first, then 2.
      PrivateChannel(message.user).Add(message.user, message.text);
      return listener->OnPrivateMessage(message.user, message.text, GetPrivateChannelNameByUser(message.user));
    case Kind::Status:
      if (friends.contains(message.user)) listener->OnStatusUpdate(message.user, message.number, false, "");
      return;
    case Kind::UserSubscribed:
      return listener->OnUserSubscribed(message.channel, message.user);
    case Kind::UserUnsubscribed:
      return listener->OnUserUnsubscribed(message.channel, message.user);
    case Kind::Dropped:
      return listener->DebugReturn(LogLevel::Warning, "The chat service dropped a message: " + message.text);
    default:
      return;
  }
}

}  // namespace ludo
