#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Reads and writes the frames of a WebSocket (RFC 6455) on the server's side. It works on bytes and not on a socket, so that one read from
// the socket can bring any number of frames.
namespace ludo::frames {

enum class Opcode : uint8_t { Continuation = 0, Binary = 2, Close = 8, Ping = 9, Pong = 10 };
enum class CloseStatus : uint16_t { Normal = 1000, GoingAway = 1001, ProtocolError = 1002, PolicyViolation = 1008, TooBig = 1009 };

// These append a whole frame to `bytes`.
void Write(std::string& bytes, Opcode opcode, std::string_view payload);
void WriteClose(std::string& bytes, CloseStatus status);

class Reader {
 public:
  enum class Found {
    TooFewBytes,
    Message,
    Nothing,  // a pong, or a fragment that is not the last
    Ping,
    Close,     // its status and reason are ignored
    TooLarge,  // found out from the frame's head, before its payload has come
    Malformed  // also texts, which no game sends
  };
  struct Frame {
    Found found;
    std::string_view payload;  // valid until the next `Read`, and only as long as the bytes are
  };

  explicit Reader(size_t maxMessageBytes) : maxMessageBytes(maxMessageBytes) {}

  // Takes a frame from the front of `bytes`, and unmasks its payload in place.
  Frame Read(std::span<char>& bytes);
  size_t HeldBytes() const { return fragments.capacity(); }

 private:
  const size_t maxMessageBytes;
  std::string fragments;
  bool isInMessage = false;
};

}  // namespace ludo::frames
