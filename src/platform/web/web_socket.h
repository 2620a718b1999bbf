#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/web/http.h"

namespace ludo {

// A client's WebSocket for binary frames. A thread of its own finds the host, checks its certificate and moves the bytes, so no method
// waits for the network, and what was sent leaves even when no frame follows. It needs no engine and never calls back.
class WebSocket {
 public:
  // `ClientTooOld` and `ServerTooOld`: client and server have no version of the protocol in common.
  enum class State { Opening, Open, HostUnknown, ClientTooOld, ServerTooOld, NeverOpened, Ended };
  struct Options {
    std::string url;  // with http or https
    std::string protocol;
    HttpHeaders headers;
    size_t maxFrameBytes = 1 << 20;  // a longer one ends the connection
  };
  struct News {
    std::vector<std::string> frames;
    State state;  // after these frames
  };

  explicit WebSocket(Options options);
  // Sends what the network takes at once, and closes the connection.
  ~WebSocket();

  // Frames that are sent while the socket is opening wait in line.
  void Send(std::string frame);
  // What has arrived since the last call.
  News Receive();

 private:
  class Line;
  std::unique_ptr<Line> line;
};

}  // namespace ludo
