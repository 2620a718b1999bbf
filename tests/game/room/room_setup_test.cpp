/*
 * Puts several devices into one room and checks that they agree on seats, turns, tokens and
 * places. Enter brings a device in, calls on its Room() change the match, and Frames passes time
 * so that changes reach the others. Told returns what a device has reported since the last call,
 * so a test that skips a call finds old lines in its next expectation.
 */
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/records/config_data.h"
#include "match_room_fixture.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// Lists the seats in order as actor numbers, with 0 for an empty seat and negative numbers for
// bots. {1, 0, 2, 0} means actors 1 and 2 in seats 0 and 2.
std::vector<int> Actors(const LudoNetworkGameRoom& room) {
  std::vector<int> actors;
  for (auto& player : *room.PlayersStatics()) actors.push_back(player ? player->ActorNumber : 0);
  return actors;
}

TEST_F(MatchRoomTest, TwoStrangersAreSeatedAndStart) {
  TestMatch& anna = Enter("anna", 2);
  EXPECT_EQ(anna.Told(), (Lines{"room", "ready 1", "seat 0", "board", "countdown 12 8 1"}));
  EXPECT_TRUE(anna.Room().IsVisible());
  TestMatch& ben = Enter("ben", 2);
  EXPECT_EQ(anna.Told(), (Lines{"ready 2", "started"}));
  EXPECT_EQ(ben.Told(), (Lines{"room", "ready 2", "seat 2", "board", "countdown 12 8 1", "started"}));
  for (TestMatch* match : {&anna, &ben}) {
    const LudoNetworkGameRoom& room = match->Room();
    EXPECT_EQ(Actors(room), (std::vector<int>{1, 0, 2, 0}));
    EXPECT_TRUE(room.FirstPlayerSlot() == 0 || room.FirstPlayerSlot() == 2);
    EXPECT_EQ(room.FirstPlayerSlot(), anna.Room().FirstPlayerSlot());
    EXPECT_EQ(room.Tokens()->size(), 16U);
    EXPECT_FALSE(room.IsVisible() || room.IsOpen());
    EXPECT_EQ(room.EmptyRoomTtl(), 300'000);
    EXPECT_EQ(match->Room().GetRemainingDynamicTiles(), (std::vector<int>{-1, -1, -1, -1, -1, 6, -1}));
    EXPECT_FALSE(room.GameIsRecreated());
  }

  // Each device sees what the other one does, including the types of steps.
  anna.Room().AddTurnHolder(std::make_shared<TurnHolderPlayerData>(2));
  anna.Room().GetPlayerToken(2, 1)->PositionId = 30;
  anna.Room().UpdateTokens();
  anna.Room().AddSteps({std::make_shared<TurnEndStep>(anna.Room().GenerateNextStepId(), 2)});
  EXPECT_EQ(anna.steps.size(), 1U);
  Frames(10);
  EXPECT_EQ(anna.Told(), Lines{"turn 2"});
  EXPECT_EQ(ben.Told(), Lines{"turn 2"});
  EXPECT_EQ(ben.Room().GetPlayerToken(2, 1)->PositionId, 30);
  // Ben has received one step, so his next id is 1. Ids go on from the shared steps and don't
  // start anew on each device.
  EXPECT_EQ(ben.Room().GenerateNextStepId(), 1);
  ASSERT_EQ(ben.steps.size(), 1U);
  EXPECT_TRUE(std::dynamic_pointer_cast<TurnEndStep>(ben.steps[0]));

  // A player who loses the connection keeps the seat and finds the match again. A player who leaves for good doesn't.
  ASSERT_TRUE(Await(ben.runner->LeaveRoom(true)));
  Frames(10);
  EXPECT_EQ(anna.Told(), Lines{"left 2"});
  EXPECT_FALSE(anna.Room().PlayerLeftTheGame(2));
  ASSERT_TRUE(Await(ben.runner->RejoinRoom("room")));
  EXPECT_EQ(ben.Told(), (Lines{"room", "seat 2", "board", "already started"}));
  ben.Room().LeftGame(2);
  EXPECT_EQ(ben.Told(), Lines{});  // the match only ends when the service has confirmed the places
  Frames(10);
  EXPECT_EQ(ben.Told(), Lines{"finished"});
  ASSERT_TRUE(Await(ben.runner->LeaveRoom(false)));
  Frames(10);
  EXPECT_EQ(anna.Told(), (Lines{"finished", "left 2"}));
  EXPECT_EQ(anna.Room().GetPlayerDynamic(0)->Place, 1);
  EXPECT_EQ(anna.Room().GetPlayerDynamic(2)->Place, 2);
  EXPECT_TRUE(anna.Manager().LudoPlayerManager().IsLocalPlayerLastInRoom());
}

TEST_F(MatchRoomTest, TheCountdownClosesTheRoomAndThenCallsTheBots) {
  TestMatch &anna = Enter("anna", 4), &ben = Enter("ben", 4);
  struct Moment {
    float start, bots;
    bool isOpen;
    Lines told;
  };
  anna.Told();
  // The moments build on each other in one room, and must stay in descending order because the
  // countdown doesn't go up. Ben sets the timers and anna is checked: at 6 the room is open, at 5
  // it is closed, a bot timer of 0 calls the bots, and a start timer of 0 starts the match.
  for (const Moment& moment :
       std::vector<Moment>{{6, 2, true, {}}, {5, 1, false, {}}, {4, 0, false, {"bots"}}, {0, 0, false, {"bots now", "started"}}}) {
    ben.Room().SyncGameStartCountdownTimer(moment.start, moment.bots);
    Frames(10);
    EXPECT_EQ(anna.Room().IsOpen(), moment.isOpen) << moment.start;
    EXPECT_EQ(anna.Told(), moment.told) << moment.start;
  }
  EXPECT_EQ(Actors(ben.Room()), (std::vector<int>{1, 2, -1, -2}));
}

// Several devices change the seats at the same time, before they know of each other's changes.
class SimultaneousWritesTest : public MatchRoomTest {
 protected:
  // Enters the players one after another, so that index i gets actor number i + 1. Quit relies on
  // this.
  void Start(int seats) {
    for (int i = 0; i < seats; i++) players.push_back(&Enter(std::to_string(i), seats));
  }
  // Lets the writes arrive first, then compares every device. Empty seats are skipped, so a match
  // for two, which uses seats 0 and 2, gives two places.
  void ExpectPlaces(const std::vector<int>& expected) {
    Frames(10);
    for (TestMatch* player : players) {
      std::vector<int> places;
      for (auto& seat : *player->Room().PlayersDynamics())
        if (seat) places.push_back(seat->Place);
      EXPECT_EQ(places, expected) << "on device " << player->userId;
    }
  }
  // Acts on the player's own device and passes no time, so two calls in a row come before either
  // device has heard of the other. Calling Frames in here would remove the conflict.
  void Quit(int player) { players.at(static_cast<size_t>(player))->Room().LeftGame(player + 1); }

  std::vector<TestMatch*> players;
};

TEST_F(SimultaneousWritesTest, TwoOfFourQuit) {
  Start(4);
  Quit(1);
  Quit(0);
  // Places are listed by seat, and -1 means none yet. Quitters fill them from the bottom: seat 1
  // quit first and gets 4, seat 0 gets 3.
  ExpectPlaces({3, 4, -1, -1});
  Quit(3);
  // The third quitter, in seat 3, gets 2. That leaves one player, so seat 2 gets 1 without doing
  // anything.
  ExpectPlaces({3, 4, 1, 2});
}

TEST_F(SimultaneousWritesTest, BothOfTwoQuit) {
  Start(2);
  Quit(0);
  Quit(1);
  ExpectPlaces({2, 1});
}

TEST_F(SimultaneousWritesTest, OneQuitsWhileAnotherWins) {
  Start(4);
  for (TestMatch* player : players) player->finished = {0};
  players[0]->Room().AddFinishedPlayer(0);
  // This quit is written after the win. Seat 1 therefore gets place 2, not the 4 that the first
  // quitter gets in TwoOfFourQuit.
  Quit(1);
  ExpectPlaces({1, 2, 3, 4});  // by then the match is over
}

TEST_F(SimultaneousWritesTest, EverybodyVerifiesTheirSeat) {
  Start(2);
  for (TestMatch* player : players) player->Room().VerifyOwnerPlayer(player->GetOwnerSlotIndex());
  Frames(10);
  // The seats are 0 and 2, so 1 and 2 are actor numbers here, while VerifyOwnerPlayer takes a slot
  // index. Neither write may replace the other.
  for (TestMatch* player : players) EXPECT_TRUE(player->Room().IsPlayerVerified(1) && player->Room().IsPlayerVerified(2));
}

TEST_F(MatchRoomTest, BotsTakeTheFreeSeats) {
  TestMatch& anna = Enter("anna", 4);
  anna.Told();
  anna.Room().SyncGameStartCountdownTimer(20, 5);  // the countdown never goes up again
  // Each timer is judged on its own: 20 is above the initial 12 and is ignored, while 5 is below
  // the initial 8 and is taken.
  EXPECT_EQ(anna.Room().GameStartTimer(), 12);
  EXPECT_EQ(anna.Room().AddBotTimer(), 5);
  for (int i = 0; i < 3; i++) EXPECT_TRUE(anna.Room().InitializeNewBot("d", "t", 0, 3, 1, i)) << i;
  EXPECT_EQ(Actors(anna.Room()), (std::vector<int>{1, -1, -2, -3}));
  EXPECT_EQ(anna.Room().GetPlayerStatic(1)->Id, "-1");
  EXPECT_EQ(anna.Room().GetPlayerStatic(1)->PlayerName, "bot 1");
  EXPECT_FALSE(anna.Room().InitializeNewBot("d", "t", 0, 3, 1, 0));
  Frames(10);
  EXPECT_EQ(anna.Told(), Lines{"started"});
}

TEST_F(MatchRoomTest, BotsGiveWayToLatePeople) {
  PrepareData(EGameType::MultiplayerWithFriends);
  TestMatch& anna = Enter("anna", 4);
  for (int i = 0; i < 3; i++) anna.Room().InitializeNewBot("d", "t", 0, 3, 1, i);
  // With friends, seats are filled in the order 0, 2, 1, 3, so the first bot, -1, sits opposite
  // anna. Ben then takes seat 1 from bot -2, and the other bots stay.
  EXPECT_EQ(Actors(anna.Room()), (std::vector<int>{1, -2, -1, -3}));
  TestMatch& ben = Enter("ben", 4);
  for (TestMatch* match : {&anna, &ben}) EXPECT_EQ(Actors(match->Room()), (std::vector<int>{1, 2, -1, -3}));
}

TEST_F(MatchRoomTest, FriendsTakeOppositeSeatsAndStartThemselves) {
  PrepareData(EGameType::MultiplayerWithFriends);
  TestMatch& anna = Enter("anna", 4);
  EXPECT_EQ(anna.Told().back(), "wait");
  anna.Room().StartGame();
  EXPECT_FALSE(anna.Room().GameStarted());
  TestMatch &ben = Enter("ben", 4), &cleo = Enter("cleo", 4);
  EXPECT_EQ(Actors(cleo.Room()), (std::vector<int>{1, 3, 2, 0}));

  // If a player leaves before the start, the seat becomes free again.
  ASSERT_TRUE(Await(ben.runner->LeaveRoom(false)));
  Frames(10);
  for (TestMatch* match : {&anna, &cleo}) EXPECT_EQ(Actors(match->Room()), (std::vector<int>{1, 3, 0, 0})) << match->userId;
  EXPECT_EQ(cleo.Told().back(), "left 2");

  // A player who has gone gets no seat.
  anna.Room().InitializeNewPlayer(PlayerIsReadyEventData(2));
  Frames(10);
  for (TestMatch* match : {&anna, &cleo}) EXPECT_EQ(Actors(match->Room()), (std::vector<int>{1, 3, 0, 0})) << match->userId;

  // Predeployed tokens are only placed when it is certain which seats play.
  anna.Told();
  anna.Manager().InitializeBoardWithPredeployedTokensIfNecessary({}, {});
  EXPECT_EQ(anna.Told(), Lines{"not predeployed"});
  DataManager::Instance()->configData->hasPreDeployedTokens = true;
  // This is token 0 of seat 0 at position 5. Cleo hears of the placing before the start, so the
  // board is ready when play begins.
  anna.Manager().InitializeBoardWithPredeployedTokensIfNecessary({std::make_shared<TokenData>(0, 0, 5, ETokenHolderType::Normal)}, {});
  anna.Room().StartGame();
  Frames(10);
  EXPECT_EQ(cleo.Told(), (Lines{"predeployed", "started"}));
  EXPECT_EQ(cleo.Room().GetPlayerToken(0, 0)->PositionId, 5);
  EXPECT_EQ(cleo.Room().GetPrizedPlaceCount(), 1);
}

TEST_F(MatchRoomTest, NobodyAnnouncesSomebodyElse) {
  TestMatch &anna = Enter("anna", 4), &ben = Enter("ben", 4);
  anna.Told();
  // Sends a hand-made announcement from ben's device, whose actor number is 2. Only code 0 with
  // number 2 may count, so the first two calls below each get one of them wrong.
  auto announce = [&](int actor, uint8_t code = 0) {
    ben.Room().RaiseEvent({code, WriteJson(PlayerIsReadyEventData(actor), JsonForm::FieldNames)});
    Frames(10);
  };
  announce(3);
  announce(2, 1);
  ben.Room().RaiseEvent({0, "{\"ActorNumber\":"});
  ben.Room().RaiseEvent({0, "null"});
  Frames(10);
  EXPECT_EQ(anna.Told(), Lines());
  // The same path with the right values gets through, so the silence before came from the
  // refusals. Ben already has a seat, and the repeat doesn't give him a second one.
  announce(2);
  EXPECT_EQ(anna.Told(), Lines{"ready 2"});
  EXPECT_EQ(Actors(anna.Room()), (std::vector<int>{1, 2, 0, 0}));
}

// A match against bots hides its room before the set-up. Its player must still be able to lose the connection and return.
TEST_F(MatchRoomTest, ARoomThatIsHiddenAtOnceIsKeptForItsPlayer) {
  TestMatch& match = NewMatch("anna");
  ASSERT_TRUE(Await(match.runner->ConnectToMaster("eu")));
  match.runner->onSessionStart.Clear();
  ASSERT_TRUE(Await(match.runner->CreateRoom(Online("room"))));
  match.Room().HideRoom();
  ASSERT_TRUE(Await(match.runner->LeaveRoom(true)));
  Seconds(200);
  EXPECT_TRUE(Await(match.runner->RejoinRoom("room")));
}

TEST_F(MatchRoomTest, AnnouncementsHaveTheFormThatEveryVersionReads) {
  PlayerIsReadyEventData player(2);
  player.UserId = "id";
  player.PlayerName = "Ann";
  player.RerollPrice = 3;
  player.EquippedDiceId = "d";
  player.EquippedTokenId = "t";
  player.MultiplierId = "x1";
  player.BotDiceWeightModifier = 1;
  // The whole text is compared, so renaming, reordering or adding a field fails here. The
  // constructor's number fills both PlayerId and ActorNumber, an unset text is written as null,
  // and a whole float keeps its .0.
  EXPECT_EQ(WriteJson(player, JsonForm::FieldNames),
            R"({"PlayerId":2,"ActorNumber":2,"UserId":"id","PlayerName":"Ann","PlayerAvatarUrl":null,"IsAvatarEmbedded":false,)"
            R"("GoldenDiceCount":0,"RerollPrice":3,"EquippedDiceId":"d","EquippedTokenId":"t","MultiplierId":"x1",)"
            R"("BotDiceWeightModifier":1.0,"BotPersonality":-1})");
}

}  // namespace
}  // namespace ludo
