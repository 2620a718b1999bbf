/*
 * Supplies the messages that the server tests send, whole or damaged, one list for rooms and one
 * for chat. Mangled damages the bytes of one, with a generator that the caller seeds, so that the
 * choices can be repeated.
 */
#pragma once

#include <random>

#include "platform/realtime/room_options.h"
#include "platform/realtime/wire.h"

namespace ludo {

// Messages with every member and every kind of value among them.
inline std::vector<RoomsMessage> RoomsSamples() {
  using enum RoomsMessage::Kind;
  // Null, both booleans, the ends of the 64-bit range, a fraction, and an empty key with text
  // beyond ASCII.
  const PropertyTable values{{"none", nullptr},   {"yes", true},  {"no", false}, {"low", INT64_MIN},
                             {"high", INT64_MAX}, {"half", -0.5}, {"", "Ünï"}};
  const PropertyTable options = NetworkRoomOptions{.MaxPlayers = 4, .PlayerTtl = 50, .EmptyRoomTtl = 100}.ToProperties();
  return {{.kind = CreateRoom, .text = "sample", .table = options, .actors = {{.properties = values}}},
          {.kind = JoinRandomOrCreateRoom, .table = options, .expected = {{RoomProperty::MaxPlayers, 4}}},
          {.kind = JoinRoom, .text = "sample"},
          {.kind = RejoinRoom, .text = "sample"},
          {.kind = LeaveRoom, .flag = true},
          {.kind = Settled},
          {.kind = RoomProperties, .table = options},
          {.kind = RoomProperties, .table = values},
          {.kind = PlayerProperties, .table = values},
          {.kind = Event, .actor = INT32_MIN, .number = INT32_MAX, .table = values},
          {.kind = Master, .actor = 2},
          {.kind = EnteredRoom, .actor = 2, .actors = {{1, true, false, values}, {2, false, true}}}};
}

inline std::vector<ChatMessage> ChatSamples() {
  using enum ChatMessage::Kind;
  return {{.kind = Subscribe, .id = 3, .number = -1, .channel = "sample"},
          {.kind = Public, .channel = "sample", .text = std::string(200, 'a')},
          {.kind = Private, .user = "somebody", .text = "hello"},
          {.kind = Status, .number = 2},
          {.kind = Unsubscribe, .channel = "sample"}};
}

// With a few bytes changed, put in or taken out.
inline std::string Mangled(std::string bytes, std::mt19937& random) {
  // One to three faults. It stops when nothing is left, as the remainder by a size of 0 is
  // undefined.
  for (auto faults = 1 + random() % 3; faults-- > 0 && !bytes.empty();) {
    // Of eight cases, 0 takes out up to 8 bytes, 1 puts in up to 12 copies of one byte, 2 to 4
    // write a random byte and 5 to 7 flip a single bit.
    const size_t at = random() % bytes.size(), how = random() % 8;
    if (how == 0) bytes.erase(at, 1 + random() % 8);
    if (how == 1) bytes.insert(at, 1 + random() % 12, "\xff\x80\0{\"%"[random() % 6]);
    if (how > 1) bytes[at] = static_cast<char>(how < 5 ? random() : bytes[at] ^ (1 << random() % 8));
  }
  return bytes;
}

}  // namespace ludo
