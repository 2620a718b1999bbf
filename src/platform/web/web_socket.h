#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/web/http.h"

namespace ludo {

// A client's WebSocket for binary frames. Its own thread finds the host, checks the certificate and moves the bytes. So no method waits for
// the network, and sent frames leave even while the game's loop stands still. The class needs no engine and never calls back.
class WebSocket {
 public:
  // `ClientTooOld` and `ServerTooOld`: client and server have no version of the protocol in common.
  enum class State { Opening, Open, HostUnknown, ClientTooOld, ServerTooOld, NeverOpened, Ended };
  struct Options {
    std::string url;  // begins with http or https
    std::string protocol;
    HttpHeaders headers;
    size_t maxFrameBytes = 1 << 20;  // a longer frame ends the connection
  };
  struct News {
    std::vector<std::string> frames;
    State state;  // of the connection, after these frames
  };

  explicit WebSocket(Options options);
  // Sends as many of the waiting frames as the network takes at once, and closes the connection.
  ~WebSocket();

  // Frames that are sent while the socket is opening wait until it is open.
  void Send(std::string frame);
  // The frames that have arrived since the last call.
  News Receive();

 private:
  class Line;
  std::unique_ptr<Line> line;
};

}  // namespace ludo
