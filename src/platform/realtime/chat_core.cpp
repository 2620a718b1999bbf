/*
 * Runs a chat service on the messages and the time that its owner passes in, and answers through
 * `send`. `Receive` checks size, connection and rate before a request reaches its handler. Clients
 * and channels refer to each other, so a subscription has two halves that `Admit` adds and
 * `Remove` takes away together. Membership is asked for again whenever something is delivered, so
 * a lost seat counts at once. The clock moves only in `Update`, and both the rate limit and the
 * silence limit depend on it.
 */
#include "platform/realtime/chat_core.h"

#include <algorithm>
#include <utility>

namespace ludo {

namespace {

// A message must count the same when it enters a history and when it leaves, or `totalBytes` would
// drift.
size_t BytesOf(const ChatMessage& message) { return sizeof message + message.channel.size() + message.user.size() + message.text.size(); }

constexpr int64_t chatSecondMicros = 1'000'000, longestChatSilenceMicros = 30 * chatSecondMicros;

}  // namespace

ChatCore::ChatCore(Membership roomOf, Sender send, ChatLimits limits) : roomOf(std::move(roomOf)), send(std::move(send)), limits(limits) {}

ChatCore::Channel* ChatCore::Client::Find(const std::string& name) const {
  auto found = std::ranges::find(channels, name, &Channel::name);
  return found == channels.end() ? nullptr : *found;
}

void ChatCore::Tell(const Channel& channel, const ChatMessage& message, ConnectionId except) {
  for (ConnectionId subscriber : channel.subscribers)
    if (subscriber != except && IsMember(clients.at(subscriber), channel)) send(subscriber, message);
}

// --- time and connections ---

void ChatCore::Update(int64_t newNow) {
  int64_t passed = newNow - std::exchange(now, newNow);
  // A gap of over 2 seconds is not lost here: `nextSweep` lies at most 1 second after the previous
  // time, so such a call does sweep.
  if (now < nextSweep) return;
  nextSweep = now + chatSecondMicros;
  // `Disconnect` erases from `clients`, so the loop over them only collects.
  std::vector<ConnectionId> silent;
  for (auto& [connection, client] : clients) {
    // While the service itself slept, no client counts as silent.
    if (passed > 2 * chatSecondMicros) client.lastHeard += passed;
    if (now - client.lastHeard > longestChatSilenceMicros) silent.push_back(connection);
  }
  for (ConnectionId connection : silent) Disconnect(connection, EDisconnectionReason::ServerTimeout);
}

void ChatCore::Connect(ConnectionId connection, const ChatMessage& hello) {
  // With a second greeting a client could change its user, or start the count of its requests anew.
  if (clients.contains(connection)) return Disconnect(connection, EDisconnectionReason::OperationNotAllowedInCurrentState);
  if (hello.user.empty()) return Disconnect(connection, EDisconnectionReason::InvalidAuthentication);
  clients[connection] = {.connection = connection, .userId = hello.user, .lastHeard = now};
  send(connection, {Kind::Connected});
}

void ChatCore::Disconnect(ConnectionId connection, EDisconnectionReason reason) {
  send(connection, {.kind = Kind::Disconnected, .number = static_cast<int32_t>(reason)});
  Closed(connection);
}

void ChatCore::Closed(ConnectionId connection) {
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  Client& client = found->second;
  while (!client.channels.empty()) Leave(client, *client.channels.back());
  // Comes last, because `Leave` still uses the client, and `Tell` expects to find every subscriber
  // in `clients`.
  clients.erase(found);
}

bool ChatCore::TakeTurn(Client& client) const {
  const int64_t share = chatSecondMicros / limits.requestsPerSecond;
  // With 10 requests per second, each takes 100 ms. 60 at once reach 6 seconds ahead and pass; the
  // next reaches 6.1 and fails. The `max` keeps a client from saving up idle time.
  client.busyUntil = std::max(client.busyUntil, now) + share;
  return client.busyUntil - now <= share * limits.requestsAtOnce;
}

void ChatCore::Receive(ConnectionId connection, const ChatMessage& message) {
  if (std::max(message.channel.size(), message.user.size()) > limits.nameBytes || message.text.size() > limits.textBytes)
    return Disconnect(connection, EDisconnectionReason::DisconnectByOperationLimit);
  if (message.kind == Kind::Connect) return Connect(connection, message);
  auto found = clients.find(connection);
  if (found == clients.end()) return;
  Client& client = found->second;
  client.lastHeard = now;
  if (!TakeTurn(client)) return Disconnect(connection, EDisconnectionReason::DisconnectByOperationLimit);
  switch (message.kind) {
    case Kind::Ping:
      return send(connection, {Kind::Pong});
    case Kind::Subscribe:
      return Subscribe(client, message);
    case Kind::Unsubscribe:
      if (Channel* channel = client.Find(message.channel)) Leave(client, *channel);
      return send(connection, {.kind = Kind::Unsubscribed, .channel = message.channel});
    case Kind::Public:
      return Publish(client, message);
    case Kind::Private:
      return SendPrivate(client, message);
    case Kind::Status:
      return SetStatus(client, message.number);
    default:
      return;
  }
}

// --- channels ---

void ChatCore::Subscribe(Client& client, const ChatMessage& request) {
  const Channel* channel = Admit(client, request.channel);
  // The answer goes out before the history, since `ChatClient` ignores messages of a channel until
  // it knows that it is subscribed.
  send(client.connection, {.kind = Kind::Subscribed, .number = channel != nullptr, .channel = request.channel});
  if (!channel) return;
  // If the last id is 50, a request for 16 messages after id 10 gives 34, so 35 to 50 are sent, as
  // far as the history still has them.
  const int32_t tooOld = request.number < 0 ? request.id : std::max(request.id, channel->lastId - request.number);
  for (const ChatMessage& message : channel->history)
    if (message.id > tooOld) send(client.connection, message);
}

ChatCore::Channel* ChatCore::Admit(Client& client, const std::string& name) {
  const uint64_t room = roomOf(client.userId, name);
  if (Channel* known = client.Find(name)) {
    if (known->room == room) return known;
    // The name no longer stands for the same room. Leaving first also frees a place under
    // `channelsOfClient`.
    Leave(client, *known);
  }
  if (!room || client.channels.size() >= limits.channelsOfClient) return nullptr;
  auto found = channels.find(room);
  if (found == channels.end() && channels.size() >= limits.channels) return nullptr;

  Channel& channel = found != channels.end() ? found->second : channels[room] = {.room = room, .name = name};
  // Told before the newcomer is added, so that its connection does not hear of itself.
  Tell(channel, {.kind = Kind::UserSubscribed, .channel = name, .user = client.userId});
  if (client.status) Tell(channel, {.kind = Kind::Status, .number = client.status, .user = client.userId});
  channel.subscribers.push_back(client.connection);
  client.channels.push_back(&channel);
  // The newcomer must already be a subscriber: `Leave` then cannot find the channel empty and
  // erase it.
  MakeWayFor(client, channel);
  return &channel;
}

void ChatCore::MakeWayFor(const Client& newcomer, Channel& channel) {
  // Loops over a copy, because `Remove` and `Leave` change the list.
  for (ConnectionId subscriber : std::vector(channel.subscribers)) {
    Client& other = clients.at(subscriber);
    if (&other == &newcomer) continue;
    if (other.userId == newcomer.userId)
      Remove(other, channel);
    else if (!IsMember(other, channel))
      Leave(other, channel);
  }
}

void ChatCore::Remove(Client& client, Channel& channel) {
  std::erase(client.channels, &channel);
  std::erase(channel.subscribers, client.connection);
}

void ChatCore::Leave(Client& client, Channel& channel) {
  Remove(client, channel);
  Tell(channel, {.kind = Kind::UserUnsubscribed, .channel = channel.name, .user = client.userId});
  if (!channel.subscribers.empty()) return;
  for (const ChatMessage& message : channel.history) totalBytes -= BytesOf(message);
  // Copies the number, because the original lies in the channel that is being erased.
  channels.erase(uint64_t{channel.room});
}

// --- speaking ---

void ChatCore::Publish(Client& client, const ChatMessage& message) {
  Channel* channel = client.Find(message.channel);
  if (!channel || !IsMember(client, *channel)) return send(client.connection, {.kind = Kind::Dropped, .text = "Not in this channel"});
  channel->history.push_back(
      {.kind = Kind::Public, .id = ++channel->lastId, .channel = channel->name, .user = client.userId, .text = message.text});
  totalBytes += BytesOf(channel->history.back());
  Tell(*channel, channel->history.back());
  // The bound is chosen anew in each round, so a channel with 10 messages stops losing them as
  // soon as the total fits again.
  while (channel->history.size() > (totalBytes > limits.totalBytes ? 1 : limits.history)) {
    totalBytes -= BytesOf(channel->history.front());
    channel->history.pop_front();
  }
}

void ChatCore::SendPrivate(const Client& client, const ChatMessage& message) {
  for (const Channel* channel : client.channels)
    for (ConnectionId subscriber : channel->subscribers) {
      const Client& other = clients.at(subscriber);
      // Only one connection gets the message: the first one found for this user in a channel where
      // both have a seat.
      if (other.userId == message.user && IsMember(client, *channel) && IsMember(other, *channel))
        return send(subscriber, {.kind = Kind::Private, .user = client.userId, .text = message.text});
    }
  send(client.connection, {.kind = Kind::Dropped, .text = "No channel in common"});
}

void ChatCore::SetStatus(Client& client, int32_t status) {
  // Kept so that `Admit` can announce it in channels that the client joins later.
  client.status = status;
  for (const Channel* channel : client.channels)
    if (IsMember(client, *channel)) Tell(*channel, {.kind = Kind::Status, .number = status, .user = client.userId}, client.connection);
}

}  // namespace ludo
