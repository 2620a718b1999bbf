#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/realtime/address_groups.h"
#include "platform/web/http.h"

namespace ludo {

// HTTP and WebSockets on one port and one thread. It limits how many connections there are, how long and how slow a request may be, and how
// much may wait for a client. Requests and messages go to its `Handler`. An example of what happens at 50,000 connections, the most that it
// takes:
// - A stranger holds 30,000 of them from one network. The others belong to 10,000 players, of whom 4,000 are regulars.
// - For each new client, the stranger's network loses its oldest connection.
// - If the stranger had thousands of networks, newcomers would lose theirs too. The regulars keep theirs, up to 16 for each device.
class WebServer {
 public:
  using Id = uint64_t;  // of a connection; never used twice
  enum class Dismissal { Malformed, TooLarge, TooSlow, Stopping };
  struct Client {
    std::string address;  // empty for a program on this machine; for IPv6 only the network part (/64)
    ClientGroups groups;  // the address and the network around it
    std::string device;   // as `OwnDevice` has named it
  };

  // Called on the thread of `Run`, and never from inside one of the server's other methods.
  class Handler {
   public:
    // The name of the device that sends this request, if the server keeps connections for this device alone. Empty for all others, which
    // share the remaining connections.
    virtual std::string OwnDevice(const HttpRequest& head) = 0;
    // A request has arrived. The handler answers it with `Answer`, now or later.
    virtual void Requested(Id id, const Client& client, HttpRequest request) = 0;
    // The client has gone before its answer came.
    virtual void Abandoned(Id id) = 0;
    // Whether the request may open a WebSocket. If so, `Closed` is called when the WebSocket has ended.
    virtual bool Opens(Id id, const Client& client, const HttpRequest& request) = 0;
    // Whether the server may read a WebSocket's next frame now. If not, it asks again at a later tick, and the client's frames wait.
    virtual bool HasTurn(Id id) = 0;
    // Called when a client that waits for its turn has sent more, every two seconds at most.
    virtual void IsWaiting(Id id) = 0;
    // A frame has arrived. `frame` is empty for a ping or an unfinished message: these say nothing yet, but cost time.
    virtual void Received(Id id, std::string_view frame) = 0;
    // The server is about to close a WebSocket. The handler can still send a last message to it.
    virtual void Dismissed(Id id, Dismissal why) = 0;
    virtual void Closed(Id id) = 0;
    // There were too many connections, and the server has closed one of this client's.
    virtual void Displaced(const Client& client) = 0;
    // SIGHUP: the operator has changed the configuration.
    virtual void HungUp() = 0;
    // Called a few times a second.
    virtual void Tick() = 0;

   protected:
    ~Handler() = default;
  };

  // Listens at once; port 0 is any free one. Throws std::runtime_error when it can't.
  WebServer(const std::string& host, uint16_t port);
  ~WebServer();

  uint16_t Port() const;
  // Serves until SIGTERM or SIGINT, and then at most two seconds longer, to answer the requests that it has taken and to close the
  // WebSockets.
  void Run(Handler& handler);
  // Runs `action` later on the thread of `Run`. This is the only method that other threads may call.
  void Post(std::function<void()> action);

  // These do nothing for a connection that has ended.
  void Answer(Id id, HttpResponse response);
  // All that is sent while the socket is busy leaves as one binary frame.
  void Send(Id id, std::string_view bytes);
  // Ends the connection once all that was sent has left.
  void Close(Id id);
  // Names the device or player of a connection. When an address has to lose connections, all those without a name count as one player's. So
  // they nearly always go first.
  void Introduce(Id id, const std::string& name);

 private:
  class Connection;
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace ludo
