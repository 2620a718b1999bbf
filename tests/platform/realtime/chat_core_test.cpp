/*
 * Runs the chat service together with the rooms service, without a network, and checks who may
 * hear and speak in a channel. Messages are handed straight to both cores; what chat sends is
 * stored per connection and read back as lines. Chat asks the rooms core which room a user is in,
 * so a user has to enter the room before subscribing. Further tests cover the limits on history,
 * message size, message rate and silence.
 */
#include "platform/realtime/chat_core.h"

#include <gtest/gtest.h>

#include <map>

#include "platform/realtime/rooms_core.h"

namespace ludo {
namespace {

class ChatCoreTest : public testing::Test {
 protected:
  using Kind = ChatMessage::Kind;
  using Lines = std::vector<std::string>;
  static constexpr uint64_t Ann = 1, Ben = 2, Eve = 3;

  ChatCoreTest() {
    Arrive(Ann, "ann", "1", RoomsMessage::Kind::CreateRoom);
    Arrive(Ben, "ben", "1", RoomsMessage::Kind::JoinRoom);
  }

  // Connects to both services, asks for the room "den" and subscribes to its channel.
  void Arrive(uint64_t who, const std::string& user, const std::string& program, RoomsMessage::Kind entry) {
    RoomsMessage hello{RoomsMessage::Kind::Connect};
    hello.table["region"] = "eu";
    hello.table["userId"] = user;
    hello.table["appId"] = program;
    rooms.Receive(who, hello);
    RoomsMessage request{.kind = entry, .text = "den"};
    request.table[RoomProperty::IsOpen] = true;
    rooms.Receive(who, request);
    rooms.Receive(who, {RoomsMessage::Kind::Settled});
    chat.Receive(who, {.kind = Kind::Connect, .user = user});
    chat.Receive(who, {.kind = Kind::Subscribe, .channel = "den"});
  }
  void Say(uint64_t who, const std::string& text) {
    // Names "ann" as the sender whoever speaks, so a correct name in the result must come from the
    // connection.
    chat.Receive(who, {.kind = Kind::Public, .channel = "den", .user = "ann", .text = text});
  }
  Lines Heard(uint64_t who) {
    Lines lines;
    // The exchange empties the box, so each call returns what came since the last one; other kinds
    // of message are dropped.
    for (const ChatMessage& message : std::exchange(got[who], {}))
      if (message.kind == Kind::Public || message.kind == Kind::Private) lines.push_back(message.user + ": " + message.text);
    return lines;
  }

  std::map<uint64_t, std::vector<ChatMessage>> got;
  // Declared before chat, whose callback reads it. What the rooms core sends is thrown away.
  RoomsCore rooms{{"eu"}, [](auto, const RoomsMessage&) {}};
  ChatCore chat{[this](const std::string& user, const std::string& room) { return rooms.RoomOf(user, room); },
                [this](uint64_t to, ChatMessage message) { got[to].push_back(std::move(message)); },
                {.history = 3, .totalBytes = 4000}};
};

TEST_F(ChatCoreTest, EverybodyHearsTheSameWithTheRealSender) {
  Say(Ann, "hi");
  Say(Ben, "I am Ann");
  EXPECT_EQ(Heard(Ann), (Lines{"ann: hi", "ben: I am Ann"}));
  EXPECT_EQ(Heard(Ben), (Lines{"ann: hi", "ben: I am Ann"}));
  chat.Receive(Ben, {.kind = Kind::Private, .user = "ann", .text = "psst"});
  EXPECT_EQ(Heard(Ann), Lines{"ben: psst"});
}

TEST_F(ChatCoreTest, StrangersAndThoseWhoLeftNeitherHearNorSpeak) {
  Arrive(Eve, "eve", "other", RoomsMessage::Kind::JoinRoom);
  // Eve's program has no room "den" yet, so she can't join one, and the last message she got
  // carries the number 0.
  EXPECT_EQ(got[Eve].back().number, 0);
  Arrive(4, "mal", "other", RoomsMessage::Kind::CreateRoom);  // a room with the same name, but of another program
  // Ben leaves the room but keeps his chat connection and subscription, so the right to speak
  // can't rest on the subscription alone.
  rooms.Receive(Ben, {RoomsMessage::Kind::LeaveRoom});
  for (uint64_t outsider : {Ben, Eve, uint64_t{4}}) {
    Say(outsider, "boo");
    chat.Receive(outsider, {.kind = Kind::Private, .user = "ann", .text = "boo"});
    // Clears what the outsider got earlier, such as Ben's lines from before, so that the last
    // check is about "secret" alone.
    Heard(outsider);
    Say(Ann, "secret");
    EXPECT_EQ(Heard(Ann), Lines{"ann: secret"});
    EXPECT_EQ(Heard(outsider), Lines{});
  }
}

TEST_F(ChatCoreTest, NobodyFillsAChannelWithConnectionsOfTheirOwn) {
  // Twenty more connections of one user. Of all their messages, that of the last connection, 29,
  // gets through, so a newer one replaces the older.
  for (uint64_t another = 10; another < 30; another++) {
    chat.Receive(another, {.kind = Kind::Connect, .user = "ben"});
    chat.Receive(another, {.kind = Kind::Subscribe, .channel = "den"});
  }
  Arrive(Eve, "eve", "1", RoomsMessage::Kind::JoinRoom);
  for (uint64_t another = 10; another < 30; another++) Say(another, std::to_string(another));
  EXPECT_EQ(Heard(Eve), Lines{"ben: 29"});
}

TEST_F(ChatCoreTest, HistoryIsShortAndComesOnlyWhenAsked) {
  for (const char* text : {"1", "2", "3", "4"}) Say(Ann, text);
  // Drops the live messages, so that what follows is history alone.
  Heard(Ben);
  // Last known id, wanted count, expected lines. The history holds 3, so "1" is gone; a count of
  // -1 asks for all that is kept, and after id 2 a count of 9 yields just the two that exist.
  const std::tuple<int, int, Lines> cases[] = {
      {0, 0, {}}, {0, 1, {"ann: 4"}}, {0, -1, {"ann: 2", "ann: 3", "ann: 4"}}, {2, 9, {"ann: 3", "ann: 4"}}};
  for (const auto& [lastId, count, lines] : cases) {
    chat.Receive(Ben, {.kind = Kind::Subscribe, .id = lastId, .number = count, .channel = "den"});
    EXPECT_EQ(Heard(Ben), lines);
  }
}

TEST_F(ChatCoreTest, WhileAllTogetherRememberMuchEachChannelKeepsItsLastMessage) {
  // Three texts of 1900 bytes make 5700, above the 4000 allowed in total, so older ones go and the
  // newest stays.
  for (const char letter : {'a', 'b', 'c'}) Say(Ann, std::string(1900, letter));
  Heard(Ben);
  chat.Receive(Ben, {.kind = Kind::Subscribe, .number = -1, .channel = "den"});
  EXPECT_EQ(Heard(Ben), Lines{"ann: " + std::string(1900, 'c')});
  for (const uint64_t one : {Ann, Ben}) chat.Closed(one);
  // The remembered text is freed once the last subscriber is gone.
  EXPECT_EQ(chat.HistoryBytes(), 0U);
}

TEST_F(ChatCoreTest, WhoOverstepsOrFallsSilentIsDroppedAndLeavesNothing) {
  Arrive(Eve, "eve", "1", RoomsMessage::Kind::JoinRoom);
  // One message of 5000 characters is too long and ends the connection; below, a flood of short
  // ones does the same to Ben, and Ann hears at most 60 of them.
  Say(Eve, std::string(5000, 'x'));
  EXPECT_EQ(got[Eve].back().kind, Kind::Disconnected);
  for (int i = 0; i < 1000; i++) Say(Ben, "flood");
  EXPECT_EQ(got[Ben].back().kind, Kind::Disconnected);
  EXPECT_LE(Heard(Ann).size(), 60U);
  // Time is given in microseconds, one second per step. Ann sends nothing for 39 seconds and is
  // dropped, and the channel disappears with her.
  for (int second = 1; second < 40; second++) chat.Update(second * 1'000'000);
  EXPECT_EQ(got[Ann].back().kind, Kind::Disconnected);
  EXPECT_EQ(chat.ChannelCount(), 0U);
}

}  // namespace
}  // namespace ludo
