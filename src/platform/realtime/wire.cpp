/*
 * Turns room and chat messages into compact bytes and back. Both directions walk the same member
 * list from `MembersOf`: a kind byte, a mask byte with one bit per member, then the members whose
 * bit is set. The writer appends to a string, while the reader moves the caller's view past what
 * it has read, so messages can follow one another. The reader refuses marked defaults, duplicate
 * keys and padded numbers, so both sides must change together.
 */
#include "platform/realtime/wire.h"

#include <bit>
#include <cmath>
#include <tuple>
#include <utility>

namespace ludo::wire {
namespace {

// The positions are the bytes on the wire, so reordering them changes the format. A flag needs no
// further byte, because its tag holds the value.
enum class Tag : uint8_t { None, False, True, Integer, Fraction, Text };

// The members of a message in their order on the wire.
template <class Message>
auto MembersOf(Message& message) {
  // Only room messages have a `table`. A member's position here is its bit in the one-byte mask,
  // which has room for eight.
  if constexpr (requires { message.table; })
    return std::tie(message.actor, message.number, message.flag, message.text, message.table, message.expected, message.actors);
  else
    return std::tie(message.id, message.number, message.channel, message.user, message.text);
}

// Members that have their default are left out.
bool IsSet(const auto& member) {
  if constexpr (requires { member.empty(); })
    return !member.empty();
  else
    return member != 0;
}

struct WireWriter {
  std::string& bytes;

  void Byte(auto value) { bytes.push_back(static_cast<char>(value)); }
  // Seven bits per byte, the lowest first; the high bit says that more follow. 300 becomes 172, 2.
  void Count(uint64_t value) {
    for (; value >= 128; value >>= 7) Byte(value | 128);
    Byte(value);
  }
  // Moves the sign to the lowest bit, so that small negative numbers stay short: 0, -1, 1, -2
  // become 0, 1, 2, 3.
  void Signed(int64_t value) { Count((static_cast<uint64_t>(value) << 1) ^ static_cast<uint64_t>(value >> 63)); }
  void Text(std::string_view text) {
    Count(text.size());
    bytes += text;
  }
  void Value(const Scalar& value) {
    if (value.IsNone()) return Byte(Tag::None);
    if (value.IsFlag()) return Byte(value.AsFlag() ? Tag::True : Tag::False);
    Byte(value.IsInteger() ? Tag::Integer : value.IsText() ? Tag::Text : Tag::Fraction);
    if (value.IsInteger()) return Signed(value.AsInteger());
    if (value.IsText()) return Text(value.Text());
    for (int shift = 0; shift < 64; shift += 8) Byte(std::bit_cast<uint64_t>(value.AsNumber()) >> shift);
  }

  // The bit in the mask already says that the flag is true.
  void Member(bool) {}
  void Member(int32_t number) { Signed(number); }
  void Member(const std::string& text) { Text(text); }
  void Member(const PropertyTable& table) {
    Count(table.size());
    for (auto& [key, value] : table) {
      Byte(key.Property());
      if (!key.IsReserved()) Text(key.Text());
      Value(value);
    }
  }
  void Member(const std::vector<RoomActor>& actors) {
    Count(actors.size());
    for (const RoomActor& actor : actors) {
      Signed(actor.number);
      Byte(actor.isInactive + 2 * actor.hasRejoined);
      Member(actor.properties);
    }
  }

  void Message(const auto& message) {
    Byte(message.kind);
    // An index, because the string may move its memory while it grows. A `Ping` with number 5
    // becomes 7, 2, 10: the kind, the bit of `number`, and 5 as a signed number.
    const size_t mask = bytes.size();
    Byte(0);
    int bit = 1;
    const auto write = [&](const auto& member) {
      if (IsSet(member)) {
        bytes[mask] = static_cast<char>(bytes[mask] | bit);
        Member(member);
      }
      bit <<= 1;
    };
    std::apply([&](const auto&... members) { (write(members), ...); }, MembersOf(message));
  }
};

// After the first error, no bytes are left and all further reads give 0. So the caller only has to ask for errors at the end.
struct WireReader {
  std::string_view& bytes;
  bool isSound = true;

  bool Require(bool condition) {
    // This is the caller's view, so an error also discards whatever follows the message.
    if (!condition) isSound = false, bytes = {};
    return condition;
  }
  std::string_view Take(uint64_t count) {
    if (!Require(count <= bytes.size())) return {};
    return std::exchange(bytes, bytes.substr(count)).substr(0, count);
  }
  uint8_t Byte() {
    const std::string_view taken = Take(1);
    return taken.empty() ? 0 : static_cast<uint8_t>(taken[0]);
  }
  uint64_t Count(uint64_t limit = UINT64_MAX) {
    uint64_t value = 0;
    for (int shift = 0;; shift += 7) {
      const uint64_t byte = Byte();
      // A last byte of 0 would be padding, and the tenth byte has room for one bit only. The first
      // check also ends the loop when the bytes run out.
      if (!Require((shift == 0 || byte != 0) && (shift < 63 || byte == 1))) return 0;
      value |= (byte & 127) << shift;
      if (byte < 128) return Require(value <= limit) ? value : 0;
    }
  }
  int64_t Signed(uint64_t limit = UINT64_MAX) {
    const uint64_t value = Count(limit);
    return static_cast<int64_t>((value >> 1) ^ (0 - (value & 1)));
  }
  std::string_view Text() { return Take(Count()); }
  double Fraction() {
    uint64_t bits = 0;
    for (int shift = 0; shift < 64; shift += 8) bits |= uint64_t{Byte()} << shift;
    // Infinity and NaN are refused.
    Require(std::isfinite(std::bit_cast<double>(bits)));
    return std::bit_cast<double>(bits);
  }
  Scalar Value() {
    const auto tag = static_cast<Tag>(Byte());
    if (tag == Tag::False || tag == Tag::True) return tag == Tag::True;
    if (tag == Tag::Integer) return Signed();
    if (tag == Tag::Fraction) return Fraction();
    if (tag == Tag::Text) return Text();
    Require(tag == Tag::None);
    return {};
  }
  PropertyKey Key() {
    const uint8_t property = Byte();
    // 0 announces a key written as text.
    if (property == 0) return Text();
    Require(IsEnumMember<RoomProperty>(property));
    return static_cast<RoomProperty>(property);
  }

  void Member(bool& flag) { flag = true; }
  // The limit applies before the sign is unfolded, and 4294967295 unfolds to -2147483648, so
  // exactly the 32-bit range passes.
  void Member(int32_t& number) { number = static_cast<int32_t>(Signed(UINT32_MAX)); }
  void Member(std::string& text) { text = Text(); }
  void Member(PropertyTable& table) {
    for (size_t i = 0, count = Count(MaxTableEntries); i < count && isSound; i++) {
      const PropertyKey key = Key();
      table[key] = Value();
      // A repeated key doesn't enlarge the table, and so makes the message invalid.
      Require(table.size() == i + 1);
    }
  }
  void Member(std::vector<RoomActor>& actors) {
    // The limit is checked before memory is reserved; a larger count gives 0 actors and an error.
    actors.resize(Count(MaxActors));
    for (RoomActor& actor : actors) {
      Member(actor.number);
      const uint64_t flags = Count(3);
      actor.isInactive = flags & 1;
      actor.hasRejoined = flags & 2;
      Member(actor.properties);
    }
  }

  template <class T>
  bool Message(T& message) {
    const uint8_t kind = Byte();
    // Resets all members, because those without a bit aren't touched below. After a failure, the
    // message may be partly filled.
    message = {static_cast<typename T::Kind>(kind)};
    Require(IsEnumMember<typename T::Kind>(kind));
    int mask = Byte();
    const auto read = [&](auto& member) {
      if (mask & 1) {
        Member(member);
        // The writer leaves out defaults, so a marked member that holds one is an error.
        Require(IsSet(member));
      }
      mask >>= 1;
    };
    std::apply([&](auto&... members) { (read(members), ...); }, MembersOf(message));
    // Bits that are left belong to no member of this message type.
    return Require(mask == 0) && isSound;
  }
};

}  // namespace

bool IsOlderProtocol(std::string_view protocol) {
  const std::string_view own = Protocol, name = own.substr(0, own.find('.') + 1);
  // Comparing the length first puts a version 9 before a version 10, which plain text order would
  // not.
  return protocol.starts_with(name) && std::pair(protocol.size(), protocol) < std::pair(own.size(), own);
}

void Write(std::string& bytes, const RoomsMessage& message) { WireWriter{bytes}.Message(message); }
void Write(std::string& bytes, const ChatMessage& message) { WireWriter{bytes}.Message(message); }
bool Read(std::string_view& bytes, RoomsMessage& message) { return WireReader{bytes}.Message(message); }
bool Read(std::string_view& bytes, ChatMessage& message) { return WireReader{bytes}.Message(message); }

}  // namespace ludo::wire
