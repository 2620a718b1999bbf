#include <gtest/gtest.h>

#include <map>

#include "platform/realtime/room_options.h"
#include "platform/realtime/rooms_core.h"

namespace ludo {
namespace {

// How long the service keeps a match while all its players are away, and what they are told when it couldn't keep it. No player may lose
// anything by being away, and a player who is losing may not gain by it.
class WaitingMatchInRooms : public testing::Test {
 protected:
  using Kind = RoomsMessage::Kind;
  static constexpr int64_t hour = 3600'000'000;

  RoomsCore MakeCore(size_t rooms = 100) {
    return RoomsCore({"eu"},
                     [this](std::span<const uint64_t> to, const RoomsMessage& message) {
                       for (const uint64_t one : to)
                         if (message.kind == Kind::EnterFailed)
                           answers[one] = EnumName(static_cast<EFailToJoinReason>(message.number));
                         else if (message.kind == Kind::EnteredRoom)
                           answers[one] = "the match";
                     },
                     {.totalBytes = rooms * 2500});
  }
  uint64_t Connect(RoomsCore& core, const std::string& user) {
    core.Receive(++lastConnection, {.kind = Kind::Connect, .table = {{"region", "eu"}, {"userId", user}}});
    return lastConnection;
  }
  // The first player creates the room, and the match begins.
  std::vector<uint64_t> Begin(RoomsCore& core, const std::vector<std::string>& users) {
    std::vector<uint64_t> players;
    for (const std::string& user : users) {
      players.push_back(Connect(core, user));
      const NetworkRoomOptions options{.MaxPlayers = 4, .PlayerTtl = -1};
      core.Receive(players.back(), {.kind = players.size() == 1 ? Kind::CreateRoom : Kind::JoinRoom,
                                    .text = "match of " + users[0],
                                    .table = players.size() == 1 ? options.ToProperties() : PropertyTable()});
      core.Receive(players.back(), {Kind::Settled});
    }
    core.Receive(players[0],
                 {.kind = Kind::RoomProperties, .table = {{RoomProperty::EmptyRoomTtl, 300'000}, {RoomProperty::IsOpen, false}}});
    return players;
  }
  std::string ComeBack(RoomsCore& core, const std::string& user, const std::string& maker = "ann") {
    const uint64_t player = Connect(core, user);
    core.Receive(player, {.kind = Kind::RejoinRoom, .text = "match of " + maker});
    return answers[player];
  }

  uint64_t lastConnection = 0;
  std::map<uint64_t, std::string> answers;
};

TEST_F(WaitingMatchInRooms, IsKeptForDaysAndThenCostsOnlyWhoeverWasAloneInIt) {
  struct Case {
    std::vector<std::string> players;
    bool hasFirstLeft;  // for good, after the others were gone
    int64_t hours;
    std::string answer;  // for the player who comes back last
  };
  const Case cases[] = {{{"ann"}, false, 71, "the match"},
                        {{"ann"}, false, 73, "GameDoesNotExist"},
                        {{"ann", "ben"}, false, 71, "the match"},
                        {{"ann", "ben"}, false, 73, "GameUndecided"},
                        {{"ann", "ben"}, true, 71, "the match"},
                        {{"ann", "ben"}, true, 73, "GameDoesNotExist"},
                        {{"ann", "ben", "cleo"}, true, 73, "GameDoesNotExist"}};
  for (const Case& one : cases) {
    SCOPED_TRACE(std::to_string(one.players.size()) + " players, " + std::to_string(one.hours) + " hours" +
                 (one.hasFirstLeft ? ", won" : ""));
    RoomsCore core = MakeCore();
    const auto players = Begin(core, one.players);
    for (size_t i = players.size(); i-- > 0;)
      i == 0 && one.hasFirstLeft ? core.Receive(players[i], {Kind::LeaveRoom}) : core.Closed(players[i]);
    core.Update(one.hours * hour);
    EXPECT_EQ(ComeBack(core, one.players.back()), one.answer);
  }
}

// The stake is given back even by a service that was restarted meanwhile. A player who only names the room gets nothing back.
TEST_F(WaitingMatchInRooms, CostsNothingWhenItHadToMakeWay) {
  RoomsCore core = MakeCore(2);
  core.RememberChanges();
  std::map<std::string, std::string> stored;
  const auto store = [&](RoomsCore& from) {
    for (const auto& room : from.TakeChanges()) room.bytes.empty() ? void(stored.erase(room.key)) : void(stored[room.key] = room.bytes);
  };
  for (const uint64_t one : Begin(core, {"ann"})) core.Closed(one);
  store(core);
  Begin(core, {"ben"});
  Begin(core, {"cleo"});
  EXPECT_EQ(ComeBack(core, "ann"), "GameUndecided");
  EXPECT_EQ(ComeBack(core, "eve"), "GameDoesNotExist");
  store(core);
  for (int start = 0; start < 2; start++) {
    RoomsCore next = MakeCore(2);
    next.RememberChanges();
    for (const auto& [key, bytes] : std::exchange(stored, {})) EXPECT_TRUE(next.Restore(bytes));
    EXPECT_EQ(ComeBack(next, "ann"), "GameUndecided");
    EXPECT_EQ(ComeBack(next, "ben", "ben"), "the match");
    store(next);
  }
}

// The attackers make only a few rooms, but each room is as large as a match can be.
TEST_F(WaitingMatchInRooms, AStrangerTakesThePlaceOfFew) {
  constexpr int matches = 50;
  RoomsCore core = MakeCore(350);
  core.originOf = [](uint64_t connection) { return connection <= matches ? "192.0.2.1" : "198.51.100.1"; };
  const auto player = [](int number) { return "player " + std::to_string(number); };
  for (int i = 0; i < matches; i++)
    for (const uint64_t one : Begin(core, {player(i)})) core.Closed(one);
  for (int i = 0; i < 100; i++) {
    const uint64_t eve = Begin(core, {"eve " + std::to_string(i)})[0];
    core.Receive(eve, {.kind = Kind::RoomProperties, .table = {{"a", std::string(44'000, 'a')}}});
  }
  int left = 0;
  for (int i = 0; i < matches; i++) left += ComeBack(core, player(i), player(i)) == "the match";
  EXPECT_GE(left, matches / 2);
}

}  // namespace
}  // namespace ludo
