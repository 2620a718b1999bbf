#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "platform/realtime/chat_core.h"
#include "platform/realtime/rooms_core.h"
#include "server/allowance.h"
#include "server/backend/backend_core.h"
#include "server/home_server.h"
#include "server/rooms_file.h"
#include "server/web_server.h"
#include "server/work_queue.h"

namespace ludo {

// Backend, rooms and chat behind a `WebServer`. A device names its player, the backend confirms that the player is open on this device, and
// from then on the device's messages go to rooms or chat. Rooms and chat run on the thread of the sockets, the backend and its database on
// a thread of their own.
class Services final : public WebServer::Handler {
 public:
  struct Options {
    std::string region;
    std::string home;  // address of the server that keeps the players; if empty, this server does, with `backend`
    BackendCore::Options backend;
    std::filesystem::path roomsFile;  // keeps the rooms through a restart; if empty, they end with this program
    // Reads the content again after the operator has changed it.
    std::function<std::shared_ptr<const BackendContent>()> readContent;
  };
  Services(WebServer& web, Options options);
  ~Services();

 private:
  using Id = WebServer::Id;
  using Reason = EDisconnectionReason;
  using MessageAllowance = Allowance<600, 1500>;
  // A network may use only as much as eight single addresses, however many it has. Otherwise a stranger with thousands of addresses could
  // take everything.
  static constexpr int64_t AddressesOfNetwork = 8, RelaysOfNetwork = AddressesOfNetwork * 1000;
  using Client = WebServer::Client;
  // A request that waits for its answer.
  struct Asker {
    Id id;
    Client client;
    std::string device;  // as `KeyOf` names it; empty for a request without one
    ClientGroups turn;   // the groups by which requests take turns
  };
  // All clients of one address, or of the network around it. It is kept after they have gone, until its allowance is whole again.
  struct Group {
    std::string name;
    Group* network = nullptr;  // the network around an address; null for a network
    size_t members = 0;        // WebSockets of an address, or addresses of a network
    // What their messages cost, measured by what the server has to send on because of them. While the group is in debt, its clients have to
    // wait.
    Allowance<RelaysOfNetwork, RelaysOfNetwork> relays;
    size_t asked = 0;  // requests since the last report
  };
  // A player. It is kept after their last connection until the allowances are whole again. Otherwise reconnecting would renew them.
  struct User {
    int connections = 0;
    MessageAllowance messages;
    // Limits the bytes that the player sends to a room, because the other players there may have to pay for receiving them. A match needs
    // one kilobyte a second.
    Allowance<16 << 10, 512 << 10> speech;
    // While any of this is left, the player's messages needn't wait, however much other players at the same address send.
    Allowance<20, 200> relays;
  };
  // The other end of a WebSocket.
  struct Peer {
    enum class Stage { Greeting, BeingChecked, Admitted, Dropped };
    bool isChat = false;
    Stage stage = Stage::Greeting;
    Group* address = nullptr;  // null for a program on this machine
    std::string device;        // as `KeyOf` names it
    std::string deviceSecret;
    User* user = nullptr;  // null until the backend has confirmed the player
    bool isRegular = false;
    std::string early;  // what the device has sent before its player was confirmed
    MessageAllowance earlyMessages;
    int64_t openedAt = 0;

    MessageAllowance& Messages() { return user ? user->messages : earlyMessages; }
  };

  std::string OwnDevice(const HttpRequest& head) override;
  void Requested(Id id, const Client& client, HttpRequest request) override;
  bool Opens(Id id, const Client& client, const HttpRequest& request) override;
  void Abandoned(Id id) override;
  bool HasTurn(Id id) override;
  void IsWaiting(Id id) override;
  void Received(Id id, std::string_view frame) override;
  void Dismissed(Id id, WebServer::Dismissal why) override;
  void Closed(Id id) override;
  void Displaced(const Client& client) override;
  void HungUp() override;
  void Tick() override;

  // These run on the backend's thread.
  HttpResponse Answer(const HttpRequest& request, const std::string& address);
  void Respond(const Asker& asker, const HttpRequest& request, const backend::PhraseCheck* check = nullptr);
  HomeServer::Verdict MaySpeakAs(const std::string& deviceSecret, const std::string& user);

  void Check(Id id, Peer& peer);
  void Checked(Id id, const std::string& user, HomeServer::Verdict verdict);
  template <class Message, class Core>
  void Pass(Id id, Peer& peer, std::string_view frame, Core& core);
  template <class Message>
  void Send(std::span<const Id> ids, const Message& message);
  void Drop(Id id, Reason reason);
  ClientGroups TurnOf(Id id, const Client& client, const std::string& device) const;
  // Can be called on any thread.
  void Queue(WorkQueue& queue, const Asker& asker, size_t bytes, std::function<void()> work);
  static std::string KeyOf(const std::string& deviceHash) { return deviceHash.substr(0, 15); }  // short enough to need no allocation
  static std::string DeviceOf(const HttpRequest& request);
  Group* AddressOf(const Client& client);
  static void Note(Group* address);
  void Refuse(const std::string& reason, Group* address);
  std::string AskedMost();
  void ChargeRelays(Peer& peer, size_t units);
  void MeasureStrain();
  void SetTime();
  void Report();
  void RestoreRooms(const std::filesystem::path& file);
  void SaveChangedRooms();
  // Saves all rooms as they are now for the next run, and stops saving. After that, only the disconnections of the players would change
  // them.
  void SaveRoomsForGood();

  WebServer& web;
  const std::string region;
  const std::function<std::shared_ptr<const BackendContent>()> readContent;
  std::optional<BackendCore> backend;
  RoomsCore rooms;
  ChatCore chat;
  std::unordered_map<Id, Peer> peers;
  std::unordered_map<std::string, User> users;
  std::unordered_map<std::string, Group> groups;
  // The devices of players who have come back on another day. Others at their address can't take their turns and connections.
  std::unordered_set<std::string> regulars;
  // The devices of all other players who have asked for anything since the start.
  std::unordered_set<std::string> newcomers;
  // While this thread has too much to do, messages cost so many times as much. So only the addresses that send the most have to wait.
  size_t strain = 1;
  size_t relayed = 0;  // the cost of the present message so far
  int64_t measuredAt = 0, busyBefore = 0;
  std::string encoded;
  std::optional<RoomsFile> roomsFile;
  int64_t savedAt = 0;
  int64_t now = 0, nextSweep = 0, nextReport = 0;
  size_t requests = 0;
  std::map<std::string, size_t> refusals;  // since the last report
  // These come last, so that they end first. `line` does no work, but waits: it sends long answers one after the other, so slowly that the
  // matches have enough of the server's bandwidth.
  WorkQueue backendThread, phraseThread, line;
  std::optional<HomeServer> home;
};

}  // namespace ludo
