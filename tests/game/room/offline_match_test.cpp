/*
 * Plays whole matches in offline rooms and checks the recorded events together with the room's
 * state. The tests choose a game type with PrepareData, start with PlayOffline and then call the
 * room directly, as the game logic would. They cover the start, the continuation from each stored
 * table, which changes cause a write, and how places and turns are given out. Where a test needs
 * several matches, it leaves each room before it creates the next.
 */
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "match_room_fixture.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

TEST_F(MatchRoomTest, AMatchAgainstBotsStartsAtOnce) {
  PrepareData(EGameType::VersusAI);
  TestMatch& match = PlayOffline(4);
  EXPECT_EQ(match.Told(), (Lines{"room", "ready 1", "seat 0", "board", "countdown 12 8 1", "bots now", "started"}));
  std::vector<int> actors;
  for (auto& player : *match.Room().PlayersStatics()) actors.push_back(player->ActorNumber);
  EXPECT_EQ(actors, (std::vector<int>{1, -2, -1, -3}));
  // The fixture asks for one prized place, yet a match of four against bots has three.
  EXPECT_EQ(match.Room().GetPrizedPlaceCount(), 3);
}

TEST_F(MatchRoomTest, TheTutorialHasFixedNamesAndTheFirstTurn) {
  PrepareData(EGameType::Tutorial);
  TestMatch& match = PlayOffline(2, [](TestMatch& m) { m.isTutorial = true; });
  EXPECT_EQ(match.Told().back(), "started");
  EXPECT_EQ(match.Room().GetPlayerStatic(0)->PlayerName, "You");
  EXPECT_EQ(match.Room().GetPlayerStatic(1)->PlayerName, "Jack");
  EXPECT_EQ(match.Room().FirstPlayerSlot(), 0);
}

// The match is stored after every change. Whichever of these tables is the last one, another life of the app must be able to read it and go
// on from there.
TEST_F(MatchRoomTest, AMatchGoesOnFromWhereverItWasInterrupted) {
  PrepareData(EGameType::VersusAI);
  std::vector<RoomProperties> tables;
  TestMatch* match = nullptr;
  PlayOffline(4, [&](TestMatch& m) {
    match = &m;
    // Set before the room exists, so that tables written during the set-up are collected too. Each
    // goes through the preferences, so that what is restored later has really been stored and read
    // back.
    m.onPropertyUpdated = [&] {
      PreferenceManager::SetLastMatchState(m.Room().OfflineCustomProperties());
      tables.push_back(*PreferenceManager::GetLastMatchState());
    };
  });
  LudoNetworkGameRoom& room = match->Room();
  room.AddTurnHolder(std::make_shared<TurnHolderPlayerData>(2));
  // Counts the tables up to the first turn holder. The six writing calls after it, from
  // UpdateTurnHolder to IncreaseGameRound, add one table each; changes made in place add none by
  // themselves.
  const size_t started = tables.size();
  room.GetTurnHolder()->UnusedDices.push_back(std::make_shared<DiceResultData>(DiceType::Golden, 6, ERollType::After6));
  room.UpdateTurnHolder();
  EXPECT_EQ(room.GetTurnHolder()->UnusedDices.at(0)->Type, DiceType::Default);
  room.AddSteps({std::make_shared<TurnEndStep>(room.GenerateNextStepId(), 2)});
  room.GetPlayerToken(2, 3)->TileType = ETokenHolderType::Home;
  EXPECT_EQ(room.GetPlayerTokensInHome(2).size(), 1U);
  room.UpdateTokens();
  room.AddPlayerReward(0, RewardType::Coin, 50, {});
  room.AddPlayerReward(0, RewardType::Gem, 5, RewardType::Coin);
  room.IncreaseGameRound();
  EXPECT_EQ(match->steps.size(), 1U);
  EXPECT_EQ(tables.size(), started + 6);
  EXPECT_FALSE(tables.back().Contains("UnplayedSteps"));

  for (size_t i = 0; i < tables.size(); i++) {
    ASSERT_TRUE(Await(match->runner->LeaveRoom(false)));
    match = &PlayOffline(4, [&](TestMatch& m) { m.stored = tables[i]; });
    LudoNetworkGameRoom& restored = match->Room();
    ASSERT_TRUE(restored.Initialized()) << i;
    // Only the tables from here on contain the unused dice; earlier ones need only lead to an
    // initialized room.
    if (i < started) continue;
    EXPECT_EQ(match->Told(), (Lines{"room", "seat 0", "board", "already started"})) << i;
    EXPECT_EQ(restored.OfflineCustomProperties()(), tables[i]) << i;
    EXPECT_EQ(restored.GetTurnHolder()->UnusedDices.size(), 1U) << i;
  }
  LudoNetworkGameRoom& last = match->Room();
  EXPECT_EQ(last.NextStepId(), 1);
  EXPECT_EQ(last.GetGameRound(), 1);
  EXPECT_EQ(last.GetPlayerTokensInHome(2).size(), 1U);
  const auto claims = last.GetPlayerClaimedData(0);
  ASSERT_EQ(claims.size(), 2U);
  // The reward given with a second type must come back as the derived class, the other one must
  // not.
  EXPECT_FALSE(std::dynamic_pointer_cast<PlayerClaimedBagData>(claims[0]));
  EXPECT_TRUE(std::dynamic_pointer_cast<PlayerClaimedBagData>(claims[1]));

  const RoomProperties table = last.OfflineCustomProperties()();
  // The second pass restores the first value. A comparison with the table as it was loaded would
  // miss that and leave the value of the first pass in place.
  for (const bool isActive : {true, false}) {
    last.GetPlayerDynamic(0)->RubberBandingActive = isActive;
    last.UpdatePlayerDynamic();
  }
  EXPECT_EQ(last.OfflineCustomProperties()(), table) << "what is as it was when the match went on is a change too";

  // A damaged table must not prevent the player from playing.
  ASSERT_TRUE(Await(match->runner->LeaveRoom(false)));
  tables.back()["Tokens"] = "damaged";
  // "started" instead of "already started" shows that a new match has begun.
  EXPECT_EQ(PlayOffline(4, [&](TestMatch& m) { m.stored = tables.back(); }).Told().back(), "started");
}

TEST_F(MatchRoomTest, OnlyRealChangesAreWritten) {
  PrepareData(EGameType::VersusAI);
  TestMatch& match = PlayOffline(2);
  int writes = 0;
  match.onPropertyUpdated = [&] { writes++; };
  match.Told();
  LudoNetworkGameRoom& room = match.Room();
  const auto turn = std::make_shared<TurnHolderPlayerData>(0);
  struct Case {
    const char* what;
    std::function<void()> change;
    int writes;
    Lines told;
  };
  // The cases build on each other, so their order counts. Passing `turn` again is a write but no
  // turn event, because the seat remains 0.
  for (const Case& one :
       std::vector<Case>{{"a new turn holder", [&] { room.AddTurnHolder(turn); }, 1, {"turn 0"}},
                         {"the current one", [&] { room.AddTurnHolder(room.GetTurnHolder()); }, 0, {}},
                         {"another one of the seat", [&] { room.AddTurnHolder(turn); }, 1, {}},
                         {"tokens changed in place", [&] { room.UpdateTokens(); }, 1, {}},
                         {"the start countdown again", [&] { room.SyncGameStartCountdownTimer(5, room.AddBotTimer()); }, 0, {}},
                         {"the next round", [&] { room.IncreaseGameRound(); }, 1, {}},
                         {"a seat that is taken", [&] { room.InitializeNewPlayer(PlayerIsReadyEventData(1)); }, 0, {}}}) {
    writes = 0;
    one.change();
    EXPECT_EQ(writes, one.writes) << one.what;
    EXPECT_EQ(match.Told(), one.told) << one.what;
  }
}

// The places by slot, after seats have finished (their slot) or quit (-1 for the user on slot 0).
TEST_F(MatchRoomTest, PlacesGoToWhoFinishesAndQuits) {
  struct Case {
    EGameType type;
    int players, prizedPlaces;
    std::vector<int> events;
    std::vector<int> places;
    bool isFinished;
  };
  constexpr int quit = -1;
  // A place of -1 is still open, and 0 marks a slot without a player. With {0, 2, 2, 1} seat 0
  // comes first and seat 2 second, its repetition changes nothing, seat 1 takes the third and last
  // prized place, and seat 3 gets the remaining 4. With one prized place the first finisher ends
  // the match and the others follow by slot: {2, 3, 4, 1}. A user who quits among four gets place
  // 4.
  for (const Case& match : std::vector<Case>{{EGameType::Multiplayer, 4, 3, {0, 2}, {1, -1, 2, -1}, false},
                                             {EGameType::Multiplayer, 4, 3, {0, 2, 2, 1}, {1, 3, 2, 4}, true},
                                             {EGameType::Multiplayer, 4, 1, {3}, {2, 3, 4, 1}, true},
                                             {EGameType::Multiplayer, 2, 1, {2}, {2, 0, 1, 0}, true},
                                             {EGameType::VersusAI, 4, 1, {quit}, {4, -1, -1, -1}, false},
                                             {EGameType::VersusAI, 4, 1, {1, 2, quit, quit}, {4, 1, 2, 3}, true}}) {
    PrepareData(match.type);
    TestMatch& test = PlayOffline(match.players, [&](TestMatch& m) { m.prizedPlaceCount = match.prizedPlaces; });
    LudoNetworkGameRoom& room = test.Room();
    room.SyncGameStartCountdownTimer(0, 0);
    ASSERT_TRUE(room.GameStarted());
    // The seat of the last event holds the turn, so its finishing must end the turn. After a final
    // quit the holder is -1, which is no seat, and the turn stays open.
    room.AddTurnHolder(std::make_shared<TurnHolderPlayerData>(match.events.back()));
    // LeftGame takes the user's actor number, 1, whereas AddFinishedPlayer takes a slot.
    for (int event : match.events) event == quit ? room.LeftGame(1) : room.AddFinishedPlayer(event);
    std::vector<int> places;
    for (int slot = 0; slot < 4; slot++) places.push_back(room.GetPlayerDynamic(slot) ? room.GetPlayerDynamic(slot)->Place : 0);
    EXPECT_EQ(places, match.places);
    EXPECT_EQ(room.GameFinished(), match.isFinished);
    EXPECT_EQ(room.GetNextTurnHolderSlotIndex() < 0, match.isFinished);
    EXPECT_EQ(test.Told().back() == "finished", match.isFinished);
    EXPECT_EQ(room.GetTurnHolder()->TurnEnded, match.events.back() != quit);
    room.RestoreStateAndCheckGameFinished();
    EXPECT_EQ(test.Told(), match.isFinished ? Lines{"already finished"} : Lines());
    ASSERT_TRUE(Await(test.runner->LeaveRoom(false)));
  }
}

TEST_F(MatchRoomTest, TheTurnGoesRound) {
  PrepareData(EGameType::VersusAI);
  LudoNetworkGameRoom& room = PlayOffline(4).Room();
  room.AddFinishedPlayer(2);
  // Slot 2 has finished and is passed over: 1 leads to 3, and so does 2 itself. After 3 the turn
  // wraps round to 0.
  for (auto [current, next] : std::vector<std::pair<int, int>>{{3, 0}, {1, 3}, {2, 3}, {0, 1}}) {
    room.AddTurnHolder(std::make_shared<TurnHolderPlayerData>(current));
    EXPECT_EQ(room.GetNextTurnHolderSlotIndex(), next) << current;
  }
}

}  // namespace
}  // namespace ludo
