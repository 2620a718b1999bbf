/*
 * Lets a running match face room properties it should not believe, sent by a connection without a
 * seat or by a player who claims to have won. The tests wait for a match to start, derive forged
 * seats and tokens from its current state, write them into the room and then look at the places on
 * the devices. Whatever touches a match runs inside a device's Do or Ask, while the table's Wait
 * lets the game go on. The order matters: Eve has to be in the room and must have heard
 * SeatsVersion before she can raise it.
 */
#include <gtest/gtest.h>

#include "core/util/string_extension.h"
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/room/ludo_network_game_settings.h"
#include "match/controller/match_end.h"
#include "match/seats/ludo_player.h"
#include "online_table.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

using Kind = RoomsMessage::Kind;

// The seats as an attacker would like them: Anna is last, and all others have places before her.
std::string SeatsWithoutHer(WholeMatch& anna) {
  std::vector<std::shared_ptr<PlayerDynamicData>> seats;
  int place = 0;
  const int own = anna.Match().OwnerPlayer()->SlotIndex;
  for (const auto& seat : *anna.Room()->PlayersDynamics()) {
    // Copies are changed here, so that Anna's own room stays as it is. An empty seat stays null,
    // which keeps the list's length and order.
    seats.push_back(seat ? std::make_shared<PlayerDynamicData>(*seat) : nullptr);
    // The counter only moves for the others. With four players and Anna in the first slot the
    // places become 4, 1, 2, 3.
    if (seat) seats.back()->Place = seat->SlotIndex == own ? anna.Room()->GetAllPlayersCount() : ++place;
  }
  return StringExtension::CompressGZip(WriteJson(seats, JsonForm::Keyed));
}

// Puts each token on a Home tile whose position is the slot of its own seat, so that claimed
// places can be backed by a board that fits them.
std::string TokensAtHome(WholeMatch& anna) {
  std::vector<std::shared_ptr<TokenData>> tokens;
  for (const auto& token : *anna.Room()->Tokens()) {
    tokens.push_back(std::make_shared<TokenData>(*token));
    tokens.back()->PositionId = token->PlayerSlotIndex;
    tokens.back()->TileType = ETokenHolderType::Home;
  }
  return StringExtension::CompressGZip(WriteJson(tokens, JsonForm::Keyed));
}

// A client without a game. Eve enters like any player who searches for a match, but never takes a seat, and writes into the room what she
// likes.
class Eve {
 public:
  // Anna's room must exist already, because its name is read here. Nothing is received yet: room
  // stays empty and isInside false until Listen is called.
  Eve(LocalRooms& rooms, OnlineTable::Device& anna) : anna(anna) {
    anna.Do([&](WholeMatch& match) {
      transport = rooms.MakeTransport();
      const auto settings = LudoNetworkGameSettings::Load();
      transport->Open("local");
      RoomsMessage hello{Kind::Connect};
      hello.table = {{"appId", settings->AppId}, {"appVersion", settings->AppVersion}, {"region", "local"}, {"userId", "Eve"}};
      hello.table["oldestVersion"] = settings->OldestVersion;
      transport->Send(hello);
      transport->Send({.kind = Kind::JoinRoom, .text = match.Room()->Name()});
    });
  }
  // The transport was made inside Anna's device and is released there too, so the device has to
  // outlive Eve.
  ~Eve() {
    anna.Do([this](WholeMatch&) { transport.reset(); });
  }
  // Reads the room's messages, and keeps the connection alive.
  void Listen() {
    anna.Do([this](WholeMatch&) {
      for (const RoomsMessage& message : transport->Receive()) {
        // Once true, this stays true, whatever messages follow.
        isInside |= message.kind == Kind::EnteredRoom;
        if (message.kind == Kind::EnteredRoom || message.kind == Kind::RoomProperties) MergeInto(room, message.table);
      }
      transport->Send({Kind::Ping});
    });
  }
  // Only sends. Eve's own copy in room doesn't change until Listen receives the properties.
  void Write(const PropertyTable& changes, const PropertyTable& expected = {}) {
    anna.Do([&](WholeMatch&) { transport->Send({.kind = Kind::RoomProperties, .table = changes, .expected = expected}); });
  }

  PropertyTable room;
  bool isInside = false;

 private:
  OnlineTable::Device& anna;
  std::unique_ptr<IRoomsTransport> transport;
};

// A place of -1 means that a seat has none yet. An ASSERT in the lambda leaves only the lambda, so
// the calling test goes on after it.
void ExpectToPlayOn(OnlineTable::Device& anna) {
  anna.Do([](WholeMatch& match) {
    ASSERT_TRUE(match.IsInMatch());
    EXPECT_EQ(match.Match().OwnerPlayer()->Place, -1);
    for (const auto& seat : *match.Room()->PlayersDynamics())
      if (seat) EXPECT_EQ(seat->Place, -1);
    EXPECT_FALSE(match.Match().End().HasBegun());
    EXPECT_TRUE(match.Match().IsMasterClient());
  });
}

// The parameter chooses what Eve writes and also becomes the name of the test, so it may only
// consist of letters, digits and underscores.
class UninvitedTest : public testing::TestWithParam<std::string> {};

TEST_P(UninvitedTest, WhoHasNoSeatEndsNobodysMatch) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  OnlineTable::Device& anna = table.Enter("Anna");
  table.WaitUntil([](WholeMatch& match) { return match.Room() && match.Room()->Initialized(); }, 5, "the room");
  table.Wait(1);
  Eve eve(*table.rooms, anna);
  // Eve listens after each second, which sends her ping and keeps her copy of SeatsVersion fresh.
  const auto wait = [&](int seconds) {
    while (seconds-- > 0) table.Wait(1), eve.Listen();
  };
  for (int i = 0; i < 40 && !anna.Ask(&IsStarted); i++) wait(1);
  // Without both, the test would prove nothing: the writes have to come from inside the room and
  // hit a running match.
  ASSERT_TRUE(eve.isInside && anna.Ask(&IsStarted));
  wait(3);

  // Seats and tokens are captured once and used for both writes. The version is read at each call
  // instead: if Eve last heard 7, she writes 8.
  const auto write = [&, seats = anna.Ask(&SeatsWithoutHer), tokens = anna.Ask(&TokensAtHome)] {
    const Scalar version = eve.room.Get("SeatsVersion");
    const PropertyTable changes{{"SeatsVersion", version.AsInteger() + 1}, {"PlayersDynamics", seats}};
    // AgreedPlaces differs from Places only in the expected version that goes along. The last case
    // moves the tokens first, so that the claimed places agree with the board.
    if (GetParam() == "Places")
      eve.Write(changes);
    else if (GetParam() == "AgreedPlaces")
      eve.Write(changes, {{"SeatsVersion", version}});
    else if (GetParam() == "TheEnd")
      eve.Write({{"GameFinished", true}});
    else
      eve.Write({{"Tokens", tokens}}), eve.Write(changes);
  };
  write();
  wait(2);
  ExpectToPlayOn(anna);
  // While Anna is away, no device in the room corrects what Eve writes.
  table.rooms->LoseConnection("Anna");
  // No time passes between the lost connection and this write, so that it goes out before Anna is
  // back.
  write();
  wait(8);
  ExpectToPlayOn(anna);
  EXPECT_EQ(anna.match->errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Of, UninvitedTest, testing::Values("Places", "AgreedPlaces", "TheEnd", "Tokens"),
                         [](const auto& info) { return info.param; });

// The host has left the game to send the code to a friend. So Ben's device is the room's master when she starts.
TEST(UninvitedAmongFriendsTest, WhoHasNoSeatEndsNobodysMatchThoughTheHostWasAway) {
  OnlineTable table({.gameType = EGameType::MultiplayerWithFriends, .gameMode = "Classic"});
  OnlineTable::Device& anna = table.Enter("Anna");
  table.Wait(2);
  const std::string code = anna.Ask([](WholeMatch& match) { return match.Room()->Name(); });
  table.Enter("Ben", [&](WholeMatchOptions& options) { options.friendsRoom = code; });
  table.Wait(2);
  Eve eve(*table.rooms, anna);
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(2);
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(1);
  anna.Do([](WholeMatch& match) {
    // The case only differs from the one above if the break has cost Anna the master's role.
    // Should this fail, the lambda ends before the tap.
    ASSERT_FALSE(match.Match().IsMasterClient());
    match.Tap("RoomCodeDialog/Start");
  });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(2);
  // Eve's first look at her messages, which has to bring both her entry and the current
  // SeatsVersion.
  eve.Listen();
  ASSERT_TRUE(eve.isInside);
  eve.Write({{"Tokens", anna.Ask(&TokensAtHome)}});
  eve.Write({{"SeatsVersion", eve.room.Get("SeatsVersion").AsInteger() + 1}, {"PlayersDynamics", anna.Ask(&SeatsWithoutHer)}});
  table.Wait(2);
  for (auto& device : table.devices)
    device->Do([](WholeMatch& match) {
      EXPECT_TRUE(match.IsInMatch());
      EXPECT_EQ(match.Match().OwnerPlayer()->Place, -1);
    });
}

// Ben has a seat, and claims that he has won. That ends the match in his own game, and Anna wins.
TEST(PlacesTest, ThatTheTokensDontShowCountForNobody) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  table.Wait(3);
  const std::string seats = anna.Ask(&SeatsWithoutHer);
  ben.Do([&](WholeMatch& match) {
    // A version of 2 to the power of 40 is far above what a match counts up to in a few seconds,
    // so the claim doesn't look outdated.
    match.Room()->SetCustomProperties({{"SeatsVersion", int64_t(1) << 40}, {"PlayersDynamics", seats}, {"GameFinished", true}});
  });
  table.Wait(2);
  // The claimed seats give Anna place 2, so a 1 shows that they were not taken over.
  EXPECT_EQ(anna.Ask([](WholeMatch& match) { return match.Match().OwnerPlayer()->Place; }), 1);
}

}  // namespace
}  // namespace ludo
