/*
 * Passes chat messages between the clients in this process and one core, through a single queue of
 * delayed events. What clients send waits there as calls to the core, and the core's answers wait
 * in the same queue on their way to an inbox. Nothing moves on its own: a client that asks for its
 * messages runs everything that is due, for all clients, and then empties its own inbox.
 */
#include "platform/realtime/local_chat.h"

#include "platform/base/guard.h"
#include "platform/loop/engine.h"

namespace ludo {

class LocalChat::Transport : public IChatTransport {
 public:
  explicit Transport(std::shared_ptr<LocalChat> chat) : chat(std::move(chat)) {}
  ~Transport() override { Close(); }

  void Open(const std::string&) override {
    Close();
    if (!chat->rooms->isReachable) return End(EDisconnectionReason::ExceptionOnConnect);
    connection = ++chat->lastConnection;
    chat->transports[connection] = this;
  }

  void Close() override {
    inbox.clear();
    if (!connection) return;
    chat->transports.erase(connection);
    // The core hears of the end with the same delay as of messages, so what was sent earlier is
    // still ahead in the queue. With `connection` set to 0, a second `Close` posts nothing.
    chat->Post([chat = chat.get(), lost = std::exchange(connection, 0)] { chat->core.Closed(lost); });
  }

  void Send(ChatMessage message) override {
    if (!connection) return;
    if (message.kind == ChatMessage::Kind::Connect) userId = message.user;
    chat->Post([chat = chat.get(), from = connection, message = std::move(message)] { chat->core.Receive(from, message); });
  }

  std::vector<ChatMessage> Receive() override {
    chat->Run();
    return std::exchange(inbox, {});
  }

  void End(EDisconnectionReason reason) {
    Close();
    inbox.push_back({.kind = ChatMessage::Kind::Disconnected, .number = static_cast<int32_t>(reason)});
  }

  std::string userId;
  std::vector<ChatMessage> inbox;

 private:
  std::shared_ptr<LocalChat> chat;
  ConnectionId connection = 0;
};

LocalChat::LocalChat(std::shared_ptr<LocalRooms> rooms) : rooms(std::move(rooms)), core(MakeCore()) {}

ChatCore LocalChat::MakeCore() {
  return ChatCore([this](const std::string& userId, const std::string& room) { return rooms->Core().RoomOf(userId, room); },
                  [this](ConnectionId connection, ChatMessage message) { Deliver(connection, std::move(message)); });
}

std::shared_ptr<LocalChat> LocalChat::Start(std::shared_ptr<LocalRooms> rooms) {
  return std::shared_ptr<LocalChat>(new LocalChat(std::move(rooms)));
}

std::unique_ptr<IChatTransport> LocalChat::MakeTransport() { return std::make_unique<Transport>(shared_from_this()); }

void LocalChat::LoseConnection(const std::string& userId) {
  for (auto& [connection, transport] : transports)
    if (transport->userId == userId) return transport->End(EDisconnectionReason::Exception);
}

void LocalChat::Restart() {
  // `End` erases entries of `transports`, so the loop goes through a copy.
  for (const auto& [connection, transport] : std::map(transports)) transport->End(EDisconnectionReason::Exception);
  core = MakeCore();
}

// During `Run` this is the time of the event being handled. With a delay of 20,000, the answer to
// a message due at 50,000 is due at 70,000, and a client that asks at 90,000 gets both steps in
// one `Run`.
int64_t LocalChat::Now() const { return isRunning || !Engine::Exists() ? now : Engine::Get().TheClock().Monotonic(); }

void LocalChat::Post(std::function<void()> happen) {
  underWay.push_back({Now() + static_cast<int64_t>(rooms->latency * 1e6), std::move(happen)});
}

void LocalChat::Deliver(ConnectionId connection, ChatMessage message) {
  Post([this, connection, message = std::move(message)] {
    // The connection may have ended in the meantime, and its messages are then dropped. Numbers
    // only count up, so none of them reaches a later connection.
    auto found = transports.find(connection);
    if (found != transports.end()) found->second->inbox.push_back(message);
  });
}

void LocalChat::Run() {
  const int64_t end = Now();
  isRunning = true;
  while (!underWay.empty() && underWay.front().due <= end) {
    // Taken out of the queue before the call, since the call may post new events.
    Arrival arrival = std::move(underWay.front());
    underWay.pop_front();
    now = std::max(now, arrival.due);
    core.Update(now);
    Guarded("Chat service", arrival.happen);
  }
  core.Update(now = end);
  isRunning = false;
}

}  // namespace ludo
