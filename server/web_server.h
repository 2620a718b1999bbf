#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/realtime/address_groups.h"
#include "platform/web/http.h"

namespace ludo {

// HTTP and WebSockets on one port and one thread, with the limits that need no knowledge of what is said: how many connections there are,
// how long and how slow a request may be, how much may wait for a client. What is said it leaves to its `Handler`.
class WebServer {
 public:
  using Id = uint64_t;  // of a connection; never used twice
  enum class Dismissal { Malformed, TooLarge, TooSlow, Stopping };
  struct Client {
    std::string address;  // empty for a program on this machine; an IPv6 address stands for its /64
    ClientGroups groups;  // of the address
    std::string device;   // if its connections are its own; empty for a stranger's
  };

  // Called on the thread of `Run`, and never from inside one of the server's other methods.
  class Handler {
   public:
    // The device that sends this, if strangers must not take its connections; else nothing.
    virtual std::string OwnDevice(const HttpRequest& head) = 0;
    // To be answered with `Answer`, now or later.
    virtual void Requested(Id id, const Client& client, HttpRequest request) = 0;
    // Nobody waits for the answer any more.
    virtual void Abandoned(Id id) = 0;
    // Whether there is a WebSocket at this address. If so, `Closed` follows in the end.
    virtual bool Opens(Id id, const Client& client, const HttpRequest& request) = 0;
    // Whether to hear a WebSocket's next frame now. Otherwise it waits, and with it all that the client sends, until a later tick.
    virtual bool HasTurn(Id id) = 0;
    // Somebody who is waiting for a turn goes on sending. Comes every two seconds at most.
    virtual void IsWaiting(Id id) = 0;
    // Empty for what costs time and says nothing yet: a ping, or a piece of a frame.
    virtual void Received(Id id, std::string_view frame) = 0;
    // The server is about to close a WebSocket: the moment for a last word.
    virtual void Dismissed(Id id, Dismissal why) = 0;
    virtual void Closed(Id id) = 0;
    // There were no more connections, and this client had to give one to others.
    virtual void Displaced(const Client& client) = 0;
    // SIGHUP: whoever runs the server has changed something.
    virtual void HungUp() = 0;
    // Some times a second.
    virtual void Tick() = 0;

   protected:
    ~Handler() = default;
  };

  // Listens at once; port 0 is any free one. Throws std::runtime_error when it can't.
  WebServer(const std::string& host, uint16_t port);
  ~WebServer();

  uint16_t Port() const;
  // Serves until SIGTERM or SIGINT, and then for as long as it takes to answer what was asked and to say goodbye, at most two seconds.
  void Run(Handler& handler);
  // Has `action` run on the thread of `Run`. The only method for other threads.
  void Post(std::function<void()> action);

  // These do nothing for a connection that has ended.
  void Answer(Id id, HttpResponse response);
  // All that is sent while the socket is busy leaves as one binary frame.
  void Send(Id id, std::string_view bytes);
  // After what was sent.
  void Close(Id id);
  // The connection is that of somebody with a name, who loses it only after those without one at the same address.
  void Introduce(Id id, const std::string& name);

 private:
  class Connection;
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace ludo
