#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>

#include "platform/realtime/chat_core.h"
#include "platform/realtime/rooms_core.h"
#include "server/allowance.h"
#include "server/backend/backend_core.h"
#include "server/home_server.h"
#include "server/web_server.h"
#include "server/work_queue.h"

namespace ludo {

// Backend, rooms and chat behind a `WebServer`: it brings each core what is meant for it, once it knows who is speaking and that they
// aren't asking too much. Rooms and chat run on the thread of the sockets, the backend and its database on one of their own.
class Services final : public WebServer::Handler {
 public:
  struct Options {
    std::string region;
    std::string home;  // the server that keeps the players; empty for this one, which then needs `backend`
    BackendCore::Options backend;
  };
  Services(WebServer& web, Options options);

 private:
  using Id = WebServer::Id;
  using Reason = EDisconnectionReason;
  using MessageAllowance = Allowance<600, 1500>;
  // Outlasts their last connection until the allowance is whole again, or reconnecting would renew it.
  struct User {
    int connections = 0;
    MessageAllowance messages;
  };
  // The other end of a WebSocket.
  struct Peer {
    enum class Stage { Greeting, BeingChecked, Admitted, Dropped };
    bool isChat = false;
    Stage stage = Stage::Greeting;
    std::string address, deviceSecret;
    User* user = nullptr;  // once the name is checked
    std::string early;     // all it has said until then
    MessageAllowance earlyMessages;
    int64_t openedAt = 0;

    MessageAllowance& Messages() { return user ? user->messages : earlyMessages; }
  };

  bool Admits(const std::string& address, const HttpRequest& head, size_t bodyBytes) override;
  void Requested(Id id, const std::string& address, HttpRequest request) override;
  bool Opens(Id id, const std::string& address, const HttpRequest& request) override;
  void Received(Id id, std::string_view frame) override;
  void Dismissed(Id id, WebServer::Dismissal why) override;
  void Closed(Id id) override;
  void Tick() override;

  // On the backend's thread. No verdict when it can't be had.
  HttpResponse Answer(const HttpRequest& request, const std::string& address);
  std::optional<bool> MaySpeakAs(const std::string& deviceSecret, const std::string& user);

  void Check(Id id, Peer& peer);
  void Checked(Id id, const std::string& user, std::optional<bool> verdict);
  template <class Message, class Core>
  void Pass(Id id, Peer& peer, std::string_view frame, Core& core);
  template <class Message>
  void Send(std::span<const Id> ids, const Message& message);
  void Drop(Id id, Reason reason);
  bool Charge(const std::string& address, size_t units);
  void SetTime();
  void Report();

  WebServer& web;
  const std::string region;
  std::optional<BackendCore> backend;
  std::optional<HomeServer> home;
  RoomsCore rooms;
  ChatCore chat;
  std::unordered_map<Id, Peer> peers;
  std::unordered_map<std::string, User> users;
  std::unordered_map<std::string, Allowance<40, 600>> addresses;
  std::string encoded;
  int64_t now = 0, nextSweep = 0, nextReport = 0;
  size_t requests = 0;
  std::map<std::string, size_t> refusals;  // since the last report
  WorkQueue backendThread;                 // last, so that it ends first
};

}  // namespace ludo
