/*
 * Checks that the written form of messages stays fixed byte for byte, and that reading accepts
 * nothing but that form. Samples are written and read back, first whole and then mangled.
 */
#include <gtest/gtest.h>

#include "samples.h"

namespace ludo {
namespace {

using namespace std::string_literals;

TEST(WireTest, TheFormStaysAsDocumented) {
  const RoomsMessage event{
      .kind = RoomsMessage::Kind::Event, .actor = 2, .number = -65, .table = {{"a", "b"}, {RoomProperty::IsOpen, true}}};
  // The `s` keeps the zero byte, at which a plain literal would end. `a` and `b` start new
  // literals, because right after `\x01` they would count as further hex digits.
  EXPECT_EQ(wire::Bytes(event), "\x0a\x13\x04\x81\x01\x02\x00\x01"s + "a\x05\x01" + "b\xfd\x02");
  EXPECT_EQ(wire::Bytes(ChatMessage{.kind = ChatMessage::Kind::Public, .channel = "r", .text = "hi"}), "\x04\x14\x01r\x02hi");
}

// There is one way to write each message, so whatever is read must come out again as it went in.
template <class Message>
void ExpectOnlyExactForms(const std::vector<Message>& samples) {
  std::mt19937 random(1);
  for (size_t i = 0; i < 20'000; i++) {
    const bool isWhole = i < samples.size();
    const std::string sound = wire::Bytes(samples[i % samples.size()]), bytes = isWhole ? sound : Mangled(sound, random);
    std::string_view rest = bytes;
    Message message;
    if (wire::Read(rest, message))
      ASSERT_EQ(wire::Bytes(message) + std::string(rest), bytes);
    else
      ASSERT_FALSE(isWhole) << i;
    // Each shorter beginning of a whole sample must be refused, so no message can pass for the
    // start of a longer one.
    for (size_t cut = 0; isWhole && cut < bytes.size(); cut++)
      EXPECT_FALSE(wire::Read(rest = std::string_view(bytes).substr(0, cut), message));
  }
}

TEST(WireTest, ReadsExactlyWhatItWrites) {
  ExpectOnlyExactForms(RoomsSamples());
  ExpectOnlyExactForms(ChatSamples());
}

}  // namespace
}  // namespace ludo
