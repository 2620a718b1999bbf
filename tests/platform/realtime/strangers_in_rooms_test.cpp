#include <gtest/gtest.h>

#include <map>

#include "platform/base/guid.h"
#include "platform/realtime/room_options.h"
#include "platform/realtime/rooms_core.h"

namespace ludo {
namespace {

// What attackers can do to players who search for a match. The tests refer to a player by the number of the connection. The part of a
// player's name before the dash is the player's address.
class StrangersInRooms : public testing::Test {
 protected:
  using Kind = RoomsMessage::Kind;

  uint64_t Connect(const std::string& name) {
    names[++lastConnection] = name;
    core.Receive(lastConnection, {.kind = Kind::Connect, .table = {{"region", "eu"}, {"userId", name}}});
    return lastConnection;
  }
  void Wait(double seconds) {
    for (const int64_t end = now + static_cast<int64_t>(seconds * 1e6); now < end;) {
      core.Update(now += 100'000);
      if (now % 1'000'000 != 0) continue;
      for (const auto& [connection, name] : names) core.Receive(connection, {Kind::Ping});
      // The devices of real players send such messages until the match begins.
      for (const uint64_t one : living) core.Receive(one, {.kind = Kind::RoomProperties, .table = {{"GameStartTimer", now}}});
    }
  }
  static PropertyTable Table(bool isForFriends = false) {
    NetworkRoomOptions options{.MaxPlayers = 2, .PlayerTtl = -1, .EmptyRoomTtl = 300'000};
    if (!isForFriends) options.CustomRoomPropertiesForLobby = {"mode"};
    PropertyTable table = options.ToProperties();
    table["mode"] = "classic";
    return table;
  }
  void Search(uint64_t who) {
    const PropertyTable wanted{{"mode", "classic"}, {RoomProperty::MaxPlayers, 2}};
    core.Receive(who, {.kind = Kind::JoinRandomOrCreateRoom, .table = Table(), .expected = wanted});
  }
  void Create(uint64_t who, const std::string& name = "", bool isForFriends = false) {
    core.Receive(who, {.kind = Kind::CreateRoom, .text = name, .table = Table(isForFriends)});
  }
  void Settle(uint64_t who) {
    core.Receive(who, {.kind = Kind::RoomProperties, .table = {{"Initialized", true}}});
    core.Receive(who, {Kind::Settled});
  }
  void Leave(uint64_t who, bool keepsSeat = false) { core.Receive(who, {.kind = Kind::LeaveRoom, .flag = keepsSeat}); }
  // Lets a player search whose device sends messages like a real one.
  uint64_t SearchAsPlayer(const std::string& name) {
    const uint64_t who = Connect(name);
    living.push_back(who);
    Search(who);
    return who;
  }
  std::string RoomOf(uint64_t who) { return rooms.contains(who) ? rooms[who] : ""; }

  int64_t now = 0;
  uint64_t lastConnection = 0;
  std::map<uint64_t, std::string> names, rooms;
  std::vector<uint64_t> living;
  RoomsCore core{{"eu"},
                 [this](std::span<const uint64_t> to, const RoomsMessage& message) {
                   for (const uint64_t one : to) {
                     if (message.kind == Kind::EnteredRoom) rooms[one] = message.text;
                     if (message.kind == Kind::LeftRoom || message.kind == Kind::Disconnected) rooms.erase(one);
                     if (message.kind == Kind::Disconnected) names.erase(one);
                   }
                 },
                 {.totalBytes = 640'000}};  // for some 200 rooms

  void SetUp() override {
    core.originOf = [this](uint64_t connection) { return names[connection].substr(0, names[connection].find('-')); };
  }
};

TEST_F(StrangersInRooms, AFriendsRoomIsEnteredByItsCodeAlone) {
  const uint64_t ann = Connect("ann"), eve = Connect("eve"), ben = Connect("ben");
  Create(ann, "1234", true);
  Settle(ann);
  const PropertyTable anyRoom{{RoomProperty::MaxPlayers, 2}};
  core.Receive(eve, {.kind = Kind::JoinRandomOrCreateRoom, .table = Table(), .expected = anyRoom});
  EXPECT_NE(RoomOf(eve), "1234");
  core.Receive(ben, {.kind = Kind::JoinRoom, .text = "1234"});
  EXPECT_EQ(RoomOf(ben), "1234");
}

// A player's record contains the name of the player's room. With an unreadable name, the record couldn't be saved.
TEST_F(StrangersInRooms, NobodyIsLedToARoomWithAnUnreadableName) {
  for (const char* name : {"a\nb", "a\x7F", "\xFF"}) {
    const uint64_t eve = Connect("eve");
    Create(eve, name);
    Settle(eve);
    EXPECT_EQ(RoomOf(eve), "");
  }
  const uint64_t ann = Connect("ann");
  core.Receive(ann, {.kind = Kind::JoinRoom, .text = "\xFF"});
  EXPECT_TRUE(names.contains(ann)) << "it was typed or pasted, and there is no such room";
  Create(ann, "a-1");
  EXPECT_EQ(RoomOf(ann), "a-1");
}

TEST_F(StrangersInRooms, SearchersPassOverRoomsWhoseMakersSayNothing) {
  for (int i = 0; i < 50; i++) {
    const uint64_t mute = Connect("eve-" + std::to_string(i));
    Create(mute);
    if (i % 2) Settle(mute);
    if (i % 4 == 0) core.Receive(mute, {Kind::Settled});
  }
  Wait(6);
  core.Receive(Connect("eve-last"), {.kind = Kind::CreateRoom, .table = Table()});
  core.Receive(lastConnection, {Kind::Settled});
  const uint64_t ann = SearchAsPlayer("ann");
  Settle(ann);
  const uint64_t ben = SearchAsPlayer("ben");
  EXPECT_NE(RoomOf(ann), "");
  EXPECT_EQ(RoomOf(ann), RoomOf(ben));
}

// Eve's rooms never lead to a match. Some are never set up. The others look alive, because Eve goes on sending messages.
TEST_F(StrangersInRooms, NobodyIsHandedFromOneRoomOfAStrangerToTheNext) {
  for (int i = 0; i < 20; i++) {
    const uint64_t eve = Connect("eve-" + std::to_string(i));
    Create(eve);
    if (i < 10) continue;  // never finishes setting up
    Settle(eve);
    living.push_back(eve);
  }
  const uint64_t ann = Connect("ann"), ben = Connect("ben");
  Search(ann), Search(ben);
  EXPECT_EQ(RoomOf(ann), "");
  for (uint64_t eve = 1; eve <= 4; eve++) Leave(eve);
  Settle(ann);
  Wait(2.5);
  EXPECT_NE(RoomOf(ann), "") << "nobody waits twice for the same address";
  EXPECT_EQ(RoomOf(ann), RoomOf(ben));

  // A player who has waited in vain in a room that was set up gets a room of another maker at the next search.
  const uint64_t cleo = Connect("cleo");
  Create(Connect("eve-last"));
  Settle(lastConnection);
  living.push_back(lastConnection);
  Search(cleo);
  EXPECT_NE(RoomOf(cleo), "");
  Wait(30);
  Leave(cleo);
  Search(cleo);
  EXPECT_NE(RoomOf(cleo), "");
  for (const uint64_t eve : living) EXPECT_NE(RoomOf(cleo), RoomOf(eve));
}

TEST_F(StrangersInRooms, NoAddressUsesUpTheRooms) {
  const uint64_t eve = Connect("eve");
  for (int i = 0; i < 10; i++) {
    Create(eve);
    Leave(eve);
  }
  EXPECT_EQ(core.RoomCount(), 0U) << "nobody may come back";
  const uint64_t ann = Connect("ann");
  Create(ann, "ann's");
  Settle(ann);
  Leave(ann, true);
  for (int i = 0; i < 300; i++) {
    const uint64_t one = Connect("eve-" + std::to_string(i));
    Create(one);
    if (i % 3) Leave(one, true);
  }
  EXPECT_LT(core.RoomCount(), 250U);
  EXPECT_NE(RoomOf(SearchAsPlayer("ben")), "");
  core.Receive(ann, {.kind = Kind::RejoinRoom, .text = "ann's"});
  EXPECT_EQ(RoomOf(ann), "ann's");
}

// The attackers have many addresses in one network. Each has only one room, like the players.
TEST_F(StrangersInRooms, NoNetworkUsesUpTheRooms) {
  std::vector<uint64_t> players;
  for (int i = 0; i < 20; i++) {
    Create(players.emplace_back(Connect("10.0." + std::to_string(i) + ".1-ann")));
    Settle(players.back());
  }
  for (int i = 0; i < 400; i++) Create(Connect("2001:db8:1:" + std::to_string(i) + "::-eve"));
  EXPECT_LT(core.RoomCount(), 250U);
  for (int i = 20; i < 60; i++) Create(players.emplace_back(Connect("10.0." + std::to_string(i) + ".1-ann")));
  for (const uint64_t one : players) EXPECT_NE(RoomOf(one), "") << names[one];
}

// Guessing the code of a friends' room must take too long, however often the attackers connect anew.
TEST_F(StrangersInRooms, TryingCodesTakesLongerThanItIsWorth) {
  constexpr int hours = 2, addresses = 10, rooms = 20, codes = 1'000'000;
  const uint64_t ann = Connect("192.0.2.1-ann");
  living.push_back(ann);
  Create(ann, "014711", true);
  Settle(ann);
  int tries = 0;
  for (int second = 0; second < hours * 3600; second++) {
    core.Update(now += 1'000'000);
    core.Receive(ann, {Kind::Ping});
    for (int i = 0; i < addresses; i++) {
      const uint64_t eve = Connect("10.0." + std::to_string(i) + ".1-eve");
      core.Receive(eve, {.kind = second % 2 ? Kind::JoinRoom : Kind::RejoinRoom, .text = std::to_string(second)});
      tries += names.contains(eve);
      core.Closed(eve);
      names.erase(eve);
    }
  }
  EXPECT_GT(tries, addresses * 60);
  // Codes can be tried fastest in the first hours, so the real time is even longer than this estimate.
  EXPECT_GT(static_cast<double>(codes) / rooms / tries * hours, 24 * 0.8);
  const uint64_t late = Connect("10.0.0.1-ben"), ben = Connect("192.0.2.2-ben");
  for (const uint64_t friendly : {late, ben}) core.Receive(friendly, {.kind = Kind::JoinRoom, .text = "014711"});
  EXPECT_EQ(RoomOf(late), "") << "from where the codes are tried";
  EXPECT_EQ(RoomOf(ben), "014711");
}

TEST_F(StrangersInRooms, ARegularEntersAFriendsRoomWhereAStrangerTriesCodes) {
  core.isRegular = [this](uint64_t connection) { return names[connection].find("regular") != std::string::npos; };
  const uint64_t ann = Connect("192.0.2.1-ann");
  Create(ann, "014711", true);
  Settle(ann);
  int wrong = 0;
  const auto tries = [&](const std::string& name) {
    const int before = wrong;
    for (uint64_t who = Connect(name); names.contains(who); wrong++)
      core.Receive(who, {.kind = Kind::JoinRoom, .text = std::to_string(wrong)});
    return wrong - before - 1;  // the last was refused without a look
  };
  EXPECT_GT(tries("10.0.0.1-eve"), 50);
  const uint64_t cid = Connect("10.0.0.1-cid"), ben = Connect("10.0.0.1-regular");
  for (const uint64_t friendly : {cid, ben}) core.Receive(friendly, {.kind = Kind::JoinRoom, .text = "014711"});
  EXPECT_EQ(RoomOf(cid), "");
  EXPECT_EQ(RoomOf(ben), "014711");
  EXPECT_EQ(tries("10.0.0.1-regular-eve"), 3) << "or her many accounts would soon have found a room";
  EXPECT_EQ(tries("10.0.0.1-regular-zoe"), 3);
}

// The service has lost all rooms, and a thousand phones at one address come back to theirs.
TEST_F(StrangersInRooms, AskingForALostMatchIsNoTryingOfCodes) {
  for (int i = 0; i < 1000; i++) {
    const uint64_t phone = Connect("192.0.2.1-" + std::to_string(i));
    core.Receive(phone, {.kind = Kind::RejoinRoom, .text = NewGuid()});
    ASSERT_TRUE(names.contains(phone)) << i;
  }
}

TEST_F(StrangersInRooms, PlayersWhoNeverComeBackKeepNobodyFromTheNextRoom) {
  const uint64_t ann = Connect("ann");
  for (int i = 0; i < 40; i++) {
    Create(ann);
    Settle(ann);
    const uint64_t lost = Connect("ben-" + std::to_string(i));
    core.Receive(lost, {.kind = Kind::JoinRoom, .text = RoomOf(ann)});
    core.Closed(lost);
    Leave(ann);
  }
  EXPECT_EQ(core.RoomCount(), 40U);
  Search(ann);
  EXPECT_NE(RoomOf(ann), "");
}

TEST_F(StrangersInRooms, FewSwollenRoomsCountAsMany) {
  const uint64_t ann = Connect("ann"), ben = Connect("ben");
  Create(ann, "ann's");
  for (int i = 0; i < 50; i++) {
    const uint64_t eve = Connect("eve" + std::to_string(i % 5) + "-" + std::to_string(i));
    Create(eve);
    core.Receive(eve, {.kind = Kind::RoomProperties, .table = {{"a", std::string(150'000, 'a')}}});
  }
  Create(ben, "ben's");
  EXPECT_EQ(RoomOf(ben), "ben's");
  EXPECT_EQ(RoomOf(ann), "ann's");
}

// For the new room, another room is deleted. The player who was waiting to enter that one now wants to create a room with the same name as
// the new one.
TEST_F(StrangersInRooms, ARoomIsMadeOnceThoughOthersHadToMakeWay) {
  const uint64_t held = Connect("eve-held"), waiting = Connect("zoe");
  Create(held);
  const PropertyTable wanted{{"mode", "classic"}, {RoomProperty::MaxPlayers, 2}};
  core.Receive(waiting, {.kind = Kind::JoinRandomOrCreateRoom, .text = "twice", .table = Table(), .expected = wanted});
  for (const uint64_t eve : {held, Connect("eve-1"), Connect("eve-2"), Connect("eve-3"), Connect("eve-4")}) {
    if (eve != held) Create(eve);
    core.Receive(eve, {.kind = Kind::RoomProperties, .table = {{"a", std::string(150'000, 'a')}}});
  }
  const uint64_t late = Connect("mallory");
  Create(late, "twice");
  EXPECT_EQ(RoomOf(late), "twice");
  EXPECT_EQ(RoomOf(waiting), "");
  Leave(waiting);
  Leave(late);
}

TEST_F(StrangersInRooms, WhoeverPlaysKeepsTheirRoomThoughAStrangerAtTheirAddressMakesThousands) {
  const uint64_t ann = Connect("mobile-zoe");
  Create(ann, "zoe's");
  for (int i = 0; i < 300; i++) {
    const uint64_t eve = Connect("mobile-eve" + std::to_string(i));
    Create(eve);
    Leave(eve, true);
  }
  const uint64_t ben = Connect("ben");
  Create(ben, "ben's");
  EXPECT_EQ(RoomOf(ann), "zoe's");
  EXPECT_EQ(RoomOf(ben), "ben's");
}

// When a room has to make way for a new one, the player who waits to enter it needs a new room too, for which the next room has to make
// way, and so on.
TEST_F(StrangersInRooms, HoweverManyWaitTheyEnterOneAfterTheOther) {
  size_t entered = 0;
  RoomsCore large({"eu"}, [&](auto, const RoomsMessage& message) { entered += message.kind == Kind::EnteredRoom; },
                  {.totalBytes = 48 << 20});
  constexpr uint64_t Count = 8000;
  large.originOf = [](uint64_t one) {
    return one <= Count ? "192.0.2.1" : "10." + std::to_string(one / 250) + "." + std::to_string(one % 250) + ".1";
  };
  const auto wish = [](Kind kind, uint64_t number) {
    RoomsMessage message{.kind = kind, .table = Table(), .expected = {{"mode", std::to_string(number)}, {RoomProperty::MaxPlayers, 2}}};
    message.table["mode"] = std::to_string(number);
    return message;
  };
  for (uint64_t i = 1; i <= 2 * Count + 1; i++)
    large.Receive(i, {.kind = Kind::Connect, .table = {{"region", "eu"}, {"userId", "eve" + std::to_string(i)}}});
  for (uint64_t i = 1; i <= Count; i++) {
    large.Receive(i, wish(Kind::CreateRoom, i));
    large.Receive(Count + i, wish(Kind::JoinRandomOrCreateRoom, i));
  }
  EXPECT_EQ(entered, Count);
  for (uint64_t i = 1; i <= Count; i++) large.Receive(i, {.kind = Kind::RoomProperties, .table = {{"a", std::string(12'000, 'a')}}});
  large.Receive(2 * Count + 1, wish(Kind::CreateRoom, 0));
  EXPECT_GT(entered, Count + 1);
}

}  // namespace
}  // namespace ludo
