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

// Backend, rooms and chat behind a `WebServer`. A device names its player, the backend confirms that the player is open there, and from
// then on the device's messages go to rooms or chat. Those run on the thread of the sockets, the backend and its database on one of their
// own.
class Services final : public WebServer::Handler {
 public:
  struct Options {
    std::string region;
    std::string home;  // the server that keeps the players; if empty, this one does, and needs `backend`
    BackendCore::Options backend;
    std::filesystem::path roomsFile;  // in which the rooms outlive this program; if empty, they end with it
    // Reads the content anew, when the operator has changed it.
    std::function<std::shared_ptr<const BackendContent>()> readContent;
  };
  Services(WebServer& web, Options options);
  ~Services();

 private:
  using Id = WebServer::Id;
  using Reason = EDisconnectionReason;
  using MessageAllowance = Allowance<600, 1500>;
  // A network may have as much as eight addresses, or a stranger with thousands of them could take all.
  static constexpr int64_t AddressesOfNetwork = 8, RelaysOfNetwork = AddressesOfNetwork * 1000;
  using Client = WebServer::Client;
  // A request that waits for its answer.
  struct Asker {
    Id id;
    Client client;
    std::string device;  // as `KeyOf` names it; empty for a request without one
    ClientGroups turn;   // the groups with which it takes turns
  };
  // All clients of one address, or of the network around it. It outlasts them until its allowance is whole again.
  struct Group {
    std::string name;
    Group* network = nullptr;  // of an address
    size_t members = 0;        // WebSockets, or addresses
    // What their messages cost, by what the server has to send on. While the group is in debt, its clients are heard later.
    Allowance<RelaysOfNetwork, RelaysOfNetwork> relays;
    size_t asked = 0;  // since the last report
  };
  // A player outlasts their last connection until the allowances are whole again, or reconnecting would renew them.
  struct User {
    int connections = 0;
    MessageAllowance messages;
    // Bytes for the other players in a room, who may pay for each: a match needs one kilobyte a second.
    Allowance<16 << 10, 512 << 10> speech;
    // The player is heard while any of this is left, however much others at the address say.
    Allowance<20, 200> relays;
  };
  // The other end of a WebSocket.
  struct Peer {
    enum class Stage { Greeting, BeingChecked, Admitted, Dropped };
    bool isChat = false;
    Stage stage = Stage::Greeting;
    Group* address = nullptr;  // none for this machine
    std::string device;        // as `KeyOf` names it
    std::string deviceSecret;
    User* user = nullptr;  // once the backend has confirmed the player
    bool isRegular = false;
    std::string early;  // what the device has said until then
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

  // On the backend's thread.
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
  // Callable on any thread.
  void Queue(WorkQueue& queue, const Asker& asker, size_t bytes, std::function<void()> work);
  static std::string KeyOf(const std::string& deviceHash) { return deviceHash.substr(0, 15); }  // as long as needs no memory of its own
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
  // The next program takes the rooms over as they are now. All that follows in them is their players' goodbye.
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
  // How many times as much messages cost while this thread has too much to do, so that only the loudest addresses wait.
  size_t strain = 1;
  size_t relayed = 0;  // for the message that is being passed on
  int64_t measuredAt = 0, busyBefore = 0;
  std::string encoded;
  std::optional<RoomsFile> roomsFile;
  int64_t savedAt = 0;
  int64_t now = 0, nextSweep = 0, nextReport = 0;
  size_t requests = 0;
  std::map<std::string, size_t> refusals;  // since the last report
  // Last, so that they end first. The third only lets time pass: long answers leave one after the other, at a pace that leaves the line to
  // the matches.
  WorkQueue backendThread, phraseThread, line;
  std::optional<HomeServer> home;
};

}  // namespace ludo
