#pragma once

#include <deque>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/realtime/chat_transport.h"
#include "platform/realtime/rooms_enums.h"

namespace ludo {

// What a chat service allows its clients.
struct ChatLimits {
  size_t nameBytes = 128, textBytes = 2048;
  size_t history = 16;  // messages that a channel keeps; only the last one while all channels together exceed `totalBytes`
  size_t totalBytes = 24 << 20;
  size_t channels = 20'000, channelsOfClient = 4;
  int requestsPerSecond = 10, requestsAtOnce = 60;
};

// The rules of the chat service, without sockets: a channel belongs to a room and is open to its members alone, every message names the
// user who really sent it, and all subscribers get a channel's messages in one order. Its owner (the server program, or `LocalChat`) checks
// who connects, passes it the connections' messages and the time, and delivers its answers.
class ChatCore {
 public:
  using ConnectionId = uint64_t;
  using Sender = std::function<void(ConnectionId, ChatMessage)>;
  // The number of the room of this name in which the user has a seat, or 0: see `RoomsCore::RoomOf`. The number is needed because another
  // user can open a room of the same name in another region.
  using Membership = std::function<uint64_t(const std::string& userId, const std::string& room)>;

  // `send` must not call back into the core. After a `Disconnected`, the owner closes the connection.
  ChatCore(Membership roomOf, Sender send, ChatLimits limits = {});

  // Sets the time, in microseconds from any start, and drops silent clients. Call it before each message, and several times a second.
  void Update(int64_t now);
  void Receive(ConnectionId connection, const ChatMessage& message);
  // The connection ended, for whatever reason.
  void Closed(ConnectionId connection);

  size_t ChannelCount() const { return channels.size(); }
  size_t HistoryBytes() const { return totalBytes; }

 private:
  using Kind = ChatMessage::Kind;
  struct Channel {
    uint64_t room = 0;
    std::string name;
    std::vector<ConnectionId> subscribers;
    std::deque<ChatMessage> history;
    int32_t lastId = 0;
  };
  struct Client {
    ConnectionId connection = 0;
    std::string userId;
    std::vector<Channel*> channels;
    int32_t status = 0;
    int64_t lastHeard = 0;
    int64_t busyUntil = 0;  // every request moves this on; a client is disconnected when this is too far ahead

    Channel* Find(const std::string& name) const;
  };

  void Connect(ConnectionId connection, const ChatMessage& hello);
  void Disconnect(ConnectionId connection, EDisconnectionReason reason);
  bool TakeTurn(Client& client) const;
  void Subscribe(Client& client, const ChatMessage& request);
  Channel* Admit(Client& client, const std::string& name);
  // Removes the newcomer's other connections from the channel, and players who have lost their seat. So no player can fill the channel, or
  // speak in it over several connections.
  void MakeWayFor(const Client& newcomer, Channel& channel);
  // Both end a subscription, but only `Leave` tells the other subscribers.
  static void Remove(Client& client, Channel& channel);
  void Leave(Client& client, Channel& channel);
  void Publish(Client& client, const ChatMessage& message);
  void SendPrivate(const Client& client, const ChatMessage& message);
  void SetStatus(Client& client, int32_t status);

  bool IsMember(const Client& client, const Channel& channel) const { return roomOf(client.userId, channel.name) == channel.room; }
  // Sends a message to the subscribers of a channel, except to players who have lost their seat in its room.
  void Tell(const Channel& channel, const ChatMessage& message, ConnectionId except = 0);

  Membership roomOf;
  Sender send;
  ChatLimits limits;
  int64_t now = 0, nextSweep = 0;
  std::unordered_map<ConnectionId, Client> clients;
  std::unordered_map<uint64_t, Channel> channels;  // by room
  size_t totalBytes = 0;                           // size of the histories of all channels
};

}  // namespace ludo
