#pragma once

#include <string>
#include <string_view>

#include "platform/realtime/chat_transport.h"
#include "platform/realtime/rooms_transport.h"

// The messages of rooms and chat as bytes; docs/inside-the-server.md describes their form. The bytes show where a message ends, so one
// frame can carry several.
namespace ludo::wire {

// The WebSocket subprotocol. Each change of the messages' form needs a new number.
constexpr const char* Protocol = "ludo.2";
// Whether this is the subprotocol of an earlier version.
bool IsOlderProtocol(std::string_view protocol);
// The longest frames that a server and a client take.
constexpr size_t MaxFrameToServer = 128 << 10, MaxFrameToClient = 2 << 20;
constexpr size_t MaxTableEntries = 128, MaxActors = 16;

// Appends a message to `bytes`.
void Write(std::string& bytes, const RoomsMessage& message);
void Write(std::string& bytes, const ChatMessage& message);

// Reads a message from the front of `bytes` and removes it there. Returns false for anything that `Write` would not have written exactly
// so, and for tables and lists over the limits. Both arguments are then of no further use.
[[nodiscard]] bool Read(std::string_view& bytes, RoomsMessage& message);
[[nodiscard]] bool Read(std::string_view& bytes, ChatMessage& message);

template <class Message>
std::string Bytes(const Message& message) {
  std::string bytes;
  Write(bytes, message);
  return bytes;
}

}  // namespace ludo::wire
