/*
 * Checks the steps that the match generator makes from the dice, tokens and tiles of an in-memory
 * room. A test arranges the board, asks for steps, compares them as text and then applies them,
 * since the board changes only in ApplySteps. `Owed` is read afterwards: it names the rolls still
 * to come, then a bar, then the dice not yet used. Changes to the setup for captures, victory or
 * tiles are followed by Begin. Whole matches between bots and the choice of bot profiles come
 * last.
 */
#include <algorithm>
#include <functional>
#include <set>

#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/tutorial_data.h"
#include "engine/generator/ai_players_utils.h"
#include "game/generator/match_table.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

using Kind = BoardTileActionType;
class StepsTest : public MatchTable {};

// Token 0 of seat 0 moves. Tiles 14 and 22 on its way are safe.
TEST_F(StepsTest, AMoveBringsWhatItsTileHolds) {
  // `arrange` runs when token 0 already stands at `from`, and adds what the case needs. `steps` is
  // the text expected before the steps are applied, `owed` the text after.
  struct Case {
    std::function<void()> arrange;
    int from, die;
    std::string steps, owed;
  };
  // Positions count a seat's own steps: 15 and a die of 3 make 18. One opposing token on the
  // target is captured, but two are not, whether they belong to one seat or to two. A Rocket adds
  // its length to the tile it lies on, so 18 and 4 make 22, and the flight can capture as well. It
  // stops at home: 51 and 8 would make 59, but the token lands on 57.
  const std::vector<Case> cases{
      {[&] {}, 15, 3, "move 0 to 18", "|"},
      {[&] { PutOnWayOf(0, 18, 1, 2); }, 15, 3, "move 0 to 18, capture 1/2", "AfterCapture |"},
      {[&] { PutOnWayOf(0, 18, 1, 2), PutOnWayOf(0, 18, 1, 3); }, 15, 3, "move 0 to 18", "|"},
      {[&] { PutOnWayOf(0, 18, 1, 2), PutOnWayOf(0, 18, 2, 3); }, 15, 3, "move 0 to 18", "|"},
      {[&] { PutOnWayOf(0, 22, 1, 2); }, 19, 3, "move 0 to 22", "|"},
      {[&] { Put(0, 1, 18); }, 15, 3, "move 0 to 18", "|"},
      {[&] { PutTile(0, 18, Kind::Rocket, 4); }, 15, 3, "move 0 to 18, use Rocket, move 0 to 22", "|"},
      {[&] { PutTile(0, 18, Kind::Rocket, 5), PutOnWayOf(0, 23, 3, 0); }, 15, 3, "move 0 to 18, use Rocket, move 0 to 23, capture 3/0",
       "AfterCapture |"},
      {[&] { PutTile(0, 51, Kind::Rocket, 8); }, 50, 1, "move 0 to 51, use Rocket, move 0 to 57", "AfterHome |"},
      {[&] { PutTile(0, 18, Kind::SilverDice); }, 15, 3, "move 0 to 18, use SilverDice", "SilverDice |"},
      {[&] { PutTile(0, 18, Kind::GoldenDice); }, 15, 3, "move 0 to 18, use GoldenDice", "|"},
      {[&] { PutTile(0, 18, Kind::RainbowDice); }, 15, 3, "move 0 to 18, use RainbowDice", "|"},
      {[&] { Put(0, 1, 30); }, 55, 2, "move 0 to 57", "AfterHome |"},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.steps);
    // Without this, the tokens and tiles of the case before would still be on the board.
    Clear();
    Put(0, 0, each.from);
    each.arrange();
    Turn(0, {each.die});
    const Steps steps = Move(0, each.die);
    EXPECT_EQ(StepsOf(0, 0), each.from) << "nothing changes before the steps are applied";
    EXPECT_EQ(Text(steps), each.steps);
    generator.ApplySteps(steps);
    EXPECT_EQ(Owed(), each.owed);
    // A used tile is gone once the steps are applied, and with this setup no other takes its
    // place.
    EXPECT_TRUE(dynamicTiles.empty());
  }
}

TEST_F(StepsTest, ACaptureSendsTheVictimToAFreeYardSlotAndTheCapturerHomeWhenTheModeSaysSo) {
  setup->captureToHome = true;
  Begin();
  Put(0, 0, 15);
  PutOnWayOf(0, 18, 1, 0);
  Put(1, 1, 30);
  GetPlayerToken(1, 3)->PositionId = Tile(1, 1)->PositionId;  // slots 1 and 3 are free, and so is 0
  // Position and type together name a place, so both have to change for the token to leave the
  // yard.
  GetPlayerToken(1, 3)->TileType = ETokenHolderType::Normal;
  // Token 2 now occupies yard slot 0, so the captured token 0 can't get the slot of its own
  // number. The first free one is slot 1, which is checked below.
  GetPlayerToken(1, 2)->PositionId = paths->GetPlayerTokenSlots(1)[0]->PositionId;
  Turn(0, {3});
  const Steps steps = Move(0, 3);
  EXPECT_EQ(Text(steps), "move 0 to 18, capture 1/0, move 0 to 57");
  generator.ApplySteps(steps);
  EXPECT_EQ(GetPlayerToken(1, 0)->PositionId, paths->GetPlayerTokenSlots(1)[1]->PositionId);
  EXPECT_EQ(GetPlayerToken(1, 0)->TileType, ETokenHolderType::Yard);
  EXPECT_TRUE(states[0]->IsHomeOpen);
  EXPECT_EQ(states[0]->CaptureCount, 1);
  EXPECT_EQ(StepsOf(0, 0), 57);
  EXPECT_EQ(Owed(), "AfterCapture |") << "flying home earns no roll";
}

// With OneToken a seat has won when one token is home. Token 0 gets there with 55 + 2 = 57, and
// tokens 1 and 2 go back to 0, which is the yard.
TEST_F(StepsTest, AnEarlyVictoryClearsTheSeatsOtherTokensFromTheBoard) {
  setup->earlyVictoryType = EarlyVictoryRuleType::OneToken;
  Begin();
  Put(0, 0, 55);
  Put(0, 1, 5);
  Put(0, 2, 53);
  Turn(0, {2});
  const Steps steps = Move(0, 2);
  EXPECT_EQ(Text(steps), "move 0 to 57, move 1 to 0, move 2 to 0");
  generator.ApplySteps(steps);
  // The set keeps different positions only. Tokens 1, 2 and 3 are in the yard now, and two of them
  // on one slot would make the size 2.
  std::set<int> slots;
  for (const auto& token : GetPlayerTokensInYard(0)) slots.insert(token->PositionId);
  EXPECT_EQ(slots.size(), 3);

  // The same when the last token flies home after a capture. If the other tokens stayed on the board, opponents could go on capturing them.
  setup->captureToHome = true;
  Begin();
  Clear();
  Put(0, 0, 15);
  Put(0, 1, 5);
  PutOnWayOf(0, 18, 1, 0);
  Turn(0, {3});
  // Token 1 is the only other token put on the board after Clear, so only it has to go back.
  EXPECT_EQ(Text(Move(0, 3)), "move 0 to 18, capture 1/0, move 0 to 57, move 1 to 0");
}

// The golden roll is served although it is second in the list, and gives a 6 although the script
// asks for a 2. That six earns a roll, so two remain after one was used. A plain roll follows the
// script, and a value of 9 comes out as 6.
TEST_F(StepsTest, RollsAreServedGoldenFirstAndScriptedWhenAsked) {
  Turn(0, {}, {DiceType::Default, DiceType::Golden});
  Steps steps = generator.GenerateRollDiceStep(0, 1, 1, 2, false);
  EXPECT_EQ(Text(steps), "throw 6");
  generator.ApplySteps(steps);
  ASSERT_EQ(turnHolder->DiceRolls.size(), 2);
  EXPECT_EQ(turnHolder->DiceRolls[0]->Type, DiceType::Default);
  EXPECT_EQ(Text(generator.GenerateRollDiceStep(0, 1, 1, 4, false)), "throw 4");
  EXPECT_EQ(Text(generator.GenerateRollDiceStep(0, 1, 1, 9, false)), "throw 6");

  // If the seat has neither a roll left nor a die to roll again, the generator must throw instead of making a wrong step.
  Turn(0);
  // Both failing calls must leave the step counter alone, so that no id is lost to a step that was
  // never made.
  const int64_t number = nextStep;
  EXPECT_THROW(generator.GenerateRollDiceStep(0, 1, 1, 0, false), std::exception);
  EXPECT_THROW(generator.GenerateRollDiceStep(0, 1, 1, 0, true), std::exception);
  EXPECT_EQ(nextStep, number);
}

TEST_F(StepsTest, SixesEarnARollUntilTheThirdInARow) {
  struct Case {
    bool twoDice, automatic, tutorial;
    int sixesBefore;
    std::vector<int> values;
    std::string owed;
    int sixesAfter;
  };
  // The third six in a row earns nothing, unless the dice are automatic and the match is no
  // tutorial. With two dice, a throw counts as one six only if both dice show it: 6 6 takes the
  // count from 1 to 2, while 6 3 sets it back to 0.
  const std::vector<Case> cases{
      {false, false, false, 0, {6}, "After6 | 6", 1}, {false, false, false, 1, {5}, "| 5", 0},
      {false, false, false, 2, {6}, "| 6", 3},        {false, true, false, 2, {6}, "After6 | 6", 3},
      {false, true, true, 2, {6}, "| 6", 3},          {true, true, false, 2, {6, 6}, "| 6 6", 3},
      {true, false, false, 1, {6, 3}, "| 6 3", 0},    {true, false, false, 1, {6, 6}, "After6 | 6 6", 2},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.owed);
    // Each case sets all three switches, so none carries over from the case before.
    setup->twoDice = each.twoDice;
    config.IsAutomaticDice = each.automatic;
    isTutorial = each.tutorial;
    Turn(0, {}, {DiceType::Default});
    turnHolder->SixDiceCount = each.sixesBefore;
    // The step is built by hand, so that the case decides the exact values of the throw.
    generator.ApplySteps({std::make_shared<DiceThrowStep>(0, 0, 0.F, DiceType::Default, each.values, false, ERubberBandingType::Off)});
    EXPECT_EQ(Owed(), each.owed);
    EXPECT_EQ(turnHolder->SixDiceCount, each.sixesAfter);
    // A text that starts with the bar means that no roll is owed. The penalty needs both: a count
    // of at least three and no further roll, so the automatic case with three sixes has none.
    EXPECT_EQ(generator.CheckDicePenalty(), each.sixesAfter >= 3 && each.owed.starts_with("|"));
  }
}

// With one die the last value is replaced: 3 6 becomes 3 2, and the count of sixes drops because
// the 6 is gone. The roll that was already owed stays. With two dice the last two values are one
// throw, so 1 2 3 becomes 1 4 4.
TEST_F(StepsTest, ARerollTakesThePlaceOfAThrowThatNobodyHasUsed) {
  const auto reroll = [&](int value) {
    generator.ApplySteps(generator.GenerateRollDiceStep(0, 1, 1, value, true));
    return Owed();
  };
  Turn(0, {3, 6}, {DiceType::Default});
  turnHolder->SixDiceCount = 1;
  EXPECT_EQ(reroll(2), "NewRoll | 3 2");
  EXPECT_EQ(turnHolder->SixDiceCount, 0);
  EXPECT_EQ(reroll(6), "NewRoll After6 | 3 6");

  setup->twoDice = true;
  Begin();
  Put(0, 0, 15);
  // Turn gives new dice but leaves the token where it is, so it walks on from 15 to 16, 18, 19 and
  // 22.
  for (int used : {2, 3}) {
    Turn(0, {1, 2, 3});
    EXPECT_EQ(reroll(4), "| 1 4 4");
    Turn(0, {1, 2, 3});
    generator.ApplySteps(Move(0, 1));
    EXPECT_EQ(reroll(4), "| 4 4") << "the die was of an earlier throw";
    Turn(0, {1, 2, 3});
    generator.ApplySteps(Move(0, used));
    // One die of the last throw has been spent, so the pair can't be rolled again, whichever of
    // the two it was.
    EXPECT_ANY_THROW(reroll(4)) << used;
  }
}

TEST_F(StepsTest, AMoveSpendsOneDieOfItsValue) {
  Put(0, 0, 15);
  // Two dice show a 6, and the move must take away just one of them, the first, and keep the order
  // of the others.
  Turn(0, {6, 3, 6, 2});
  generator.ApplySteps(Move(0, 6));
  EXPECT_EQ(Owed(), "| 3 6 2");
}

TEST_F(StepsTest, AutomaticPlayRollsMovesAndEndsTheTurn) {
  ELudoMoveType type;
  // The steps aren't applied, so `play` can be called again for the same turn. The call also
  // writes the kind of move into `type`. With the default reaction of -1 the generator picks the
  // delay itself.
  const auto play = [&](float reaction = -1) { return generator.GenerateOneStep(type, 1, 1, 4, -1, -1, reaction); };
  // The cast to a reference throws if the first step isn't a motion step, so a wrong kind of step
  // fails the test.
  const auto delay = [](const Steps& steps) { return dynamic_cast<AMotionStep&>(*steps.front()).StepPlayDelay; };
  Turn(1, {}, {DiceType::Default});
  Steps steps = play();
  EXPECT_EQ(type, ELudoMoveType::DiceRoll);
  EXPECT_EQ(Text(steps), "throw 4");
  EXPECT_GE(delay(steps), 0.5F);
  EXPECT_LE(delay(steps), 1.5F);
  EXPECT_EQ(delay(play(3)), 3);

  Turn(1, {4});  // with all tokens in the yard, a four can't be used
  EXPECT_EQ(Text(play()), "end");
  Put(1, 2, 15);
  steps = play(3);
  EXPECT_EQ(type, ELudoMoveType::TokenMove);
  EXPECT_EQ(Text(steps), "move 2 to 19");
  EXPECT_EQ(delay(steps), 0) << "a forced move needs no thought";
  // Now two tokens can use the four. With a real choice to make, the given reaction time of 3
  // counts again.
  Put(1, 3, 30);
  EXPECT_EQ(delay(play(3)), 3);
  Turn(1);
  EXPECT_EQ(Text(play()), "end");
  EXPECT_EQ(type, ELudoMoveType::NoMove);
}

// The kinds alternate until each has reached its count in the setup, so the single SilverDice
// comes once and the other two go on: 2 + 2 + 1 = 5 tiles.
TEST_F(StepsTest, KindsOfTilesTakeTurns) {
  setup->rocketSpotsCount = setup->goldenDiceCount = 2;
  setup->silverDiceCount = 1;
  remaining = {0, 5, 5, 5, 5, 5, 5};
  Begin();
  auto busy = GetAllBusyTiles();
  std::string kinds;
  for (const auto& tile : generator.GenerateFunctionalTiles({0, 1, 2, 3}, tokens, busy, true)) kinds += EnumName(tile->Type) + " ";
  EXPECT_EQ(kinds, "GoldenDice Rocket SilverDice GoldenDice Rocket ");
  // The generator adds each tile it lays to `busy`, which keeps the next one off the same place.
  // The 16 places taken at the start become 21.
  EXPECT_EQ(busy.size(), 16 + 5);
  remaining = {0, 5};  // the room's limits don't contain any other kind of tile
  busy = GetAllBusyTiles();
  EXPECT_EQ(generator.GenerateFunctionalTiles({0, 1, 2, 3}, tokens, busy, true).size(), 2);
}

TEST_F(StepsTest, AScriptLaysItsTilesWithTheRewardsItNames) {
  // Only these two rules are in the match, so a scripted tile of another kind has nobody to lay it
  // and is left out.
  generator.FunctionalTilesRules = {std::make_shared<SilverDiceRule>(), std::make_shared<BoardRewardRule>()};
  DataList<TutorialFunctionalTileData> script;
  for (Kind kind : {Kind::BoardReward, Kind::GoldenDice, Kind::SilverDice}) {
    script.push_back(std::make_shared<TutorialFunctionalTileData>());
    script.back()->functionalType = kind;
    // The kind is part of the position, which ties each result to its entry in the script:
    // BoardReward gives 15 and SilverDice gives 13.
    script.back()->positionId = 10 + static_cast<int>(kind);
    script.back()->rewardType = RewardType::Gem;
  }
  const auto tiles = generator.GenerateTutorialFunctionalTiles(script);
  ASSERT_EQ(tiles.size(), 2U) << "the match has no golden dice";
  const auto reward = std::dynamic_pointer_cast<BoardRewardData>(tiles[0]);
  ASSERT_TRUE(reward);
  EXPECT_EQ(reward->RewardType, RewardType::Gem);
  EXPECT_EQ(reward->Type, Kind::BoardReward);
  EXPECT_EQ(reward->PositionId, 15);
  EXPECT_EQ(tiles[1]->Type, Kind::SilverDice);
  EXPECT_EQ(tiles[1]->PositionId, 13);
}

TEST_F(StepsTest, UsedTilesAreReplacedOnFreePlaces) {
  setup->rocketSpotsCount = 2;
  Begin();
  // The new places are drawn at random, so one good result would prove little.
  for (int i = 0; i < 100; i++) {
    Clear();
    // Each round takes two tiles from the limit, leaving 7 of 9, so the count has to be set again.
    remaining = {0, 9, 0, 0, 0, 0, 0};
    Put(0, 0, 15);
    PutTile(0, 18, Kind::Rocket, 3);  // leads to the next one
    PutTile(0, 21, Kind::Rocket, 3);
    Turn(0, {3});
    const Steps steps = Move(0, 3);
    ASSERT_EQ(Text(steps), "move 0 to 18, use Rocket, move 0 to 21, use Rocket, move 0 to 24, add Rocket, add Rocket");
    generator.ApplySteps(steps);
    EXPECT_EQ(remaining[1], 7);
    ASSERT_EQ(dynamicTiles.size(), 2);
    EXPECT_FALSE(dynamicTiles[0]->IsSamePlace(*dynamicTiles[1]));
    for (const auto& tile : dynamicTiles)
      for (int taken : {18, 21, 24}) EXPECT_FALSE(tile->IsSamePlace(*Tile(0, taken)));
  }
  // With Nospawn the same kind of move ends after the flight, without any "add" step.
  setup->tileRespawnType = DynamicTileRespawnType::Nospawn;
  Begin();
  Clear();
  Put(0, 0, 15);
  PutTile(0, 18, Kind::Rocket, 3);
  Turn(0, {3});
  EXPECT_EQ(Text(Move(0, 3)), "move 0 to 18, use Rocket, move 0 to 21");
}

// The room's records come from other devices, so they can contain anything.
TEST_F(StepsTest, ARocketThatLeadsToItselfFliesOnce) {
  // A length of 0 makes the target of the flight the Rocket's own tile. The tile counts as used
  // after the first flight, or the chain would never end.
  Put(0, 0, 15);
  PutTile(0, 18, Kind::Rocket, 0);
  Turn(0, {3});
  EXPECT_EQ(Text(Move(0, 3)), "move 0 to 18, use Rocket, move 0 to 18");
}

TEST_F(StepsTest, BotsOnlyMatchesComeToAnEnd) {
  setup->rocketSpotsCount = setup->silverDiceCount = setup->goldenDiceCount = 3;
  // The settings depend on the remainders by 2, 4 and 3, so twelve matches go through every
  // combination of them.
  for (int match = 0; match < 12; match++) {
    SCOPED_TRACE(match);
    setup->twoDice = match % 2;
    setup->dicePlayType = match % 4 > 1 ? DicePlayType::PlayAfterRolls : DicePlayType::PlayEachRoll;
    setup->earlyVictoryType = match % 3 ? EarlyVictoryRuleType::Default : EarlyVictoryRuleType::OneToken;
    isTraining = match == 5;
    Begin();
    Clear();
    remaining = {0, 50, 50, 50, 50, 0, 0};
    round = 0;
    // Assigns new contents to the existing objects, so whoever shares the pointers sees the reset
    // too. Otherwise the places of the match before would remain.
    for (auto& state : states) *state = PlayerDynamicData(state->SlotIndex, 0, 0, true);
    auto busy = GetAllBusyTiles();
    dynamicTiles = generator.GenerateFunctionalTiles({0, 1, 2, 3}, tokens, busy, true);

    const int tokensToWin = setup->earlyVictoryType == EarlyVictoryRuleType::OneToken ? 1 : 4;
    int finished = 0;
    // The limit of rounds turns a match that never ends into a failed check below instead of a
    // test that hangs.
    while (finished < 3 && round < 2000) {
      round++;
      for (int slot : GetActivePlayersSlotsIndices()) {
        Turn(slot, {}, {DiceType::Default});
        const Steps steps = generator.GenerateTurnSteps();
        ASSERT_NE(Text(steps), "");
        ASSERT_TRUE(turnHolder->TurnEnded);
        // A set drops duplicates, so its size equals the number of tiles and yard tokens only if
        // no two of them share a place. Tokens on the track are left out because they may stand
        // together.
        std::set<std::pair<int, int>> places;
        for (const auto& tile : dynamicTiles) places.emplace(tile->PositionId, static_cast<int>(tile->TileType));
        for (const auto& token : tokens)
          if (token->TileType == ETokenHolderType::Yard) places.emplace(token->PositionId, static_cast<int>(token->TileType));
        ASSERT_EQ(places.size(), dynamicTiles.size() + static_cast<size_t>(std::ranges::count(tokens, ETokenHolderType::Yard,
                                                                                              [](const auto& t) { return t->TileType; })));
        if (GetPlayerInHomeTokensCount(slot) >= tokensToWin) states[static_cast<size_t>(slot)]->Place = ++finished;
      }
    }
    // The round goes on after the third seat has finished, so the fourth can still finish in it.
    EXPECT_GE(finished, 3);
  }
}

TEST(AIPlayersTest, BotsGetProfilesThatNobodyHasYet) {
  DataList<PlayerData> profiles;
  for (const char* name : {"Ann", "Ben", "Cid"}) {
    profiles.push_back(std::make_shared<PlayerData>());
    profiles.back()->Init(EPlayerType::AI, name, "", false);
  }
  const std::vector<std::string> faces{"a", "b", "c", "d"};
  std::set<std::string> names;
  std::shared_ptr<PlayerData> profile;
  // Each call uses a new AIPlayersUtils, so the object itself can't remember who is taken. Three
  // different names in the set show that no profile was given twice.
  for (int i = 0; i < 3; i++) {
    EXPECT_TRUE(AIPlayersUtils().SelectAiPlayerProfile(i, profiles, faces, profile));
    names.insert(profile->playerName);
  }
  EXPECT_EQ(names, (std::set<std::string>{"Ann", "Ben", "Cid"}));
  // All three profiles are taken, so the call returns false but still fills in a default. The name
  // counts from one, so index 3 is number 4, and the face is the fourth. Index 4 begins again with
  // the first face, and an empty list of faces must not break the call.
  EXPECT_FALSE(AIPlayersUtils().SelectAiPlayerProfile(3, profiles, faces, profile));
  EXPECT_EQ(profile->playerName, "AI Player 4");
  EXPECT_EQ(profile->avatarUrl, "d");
  EXPECT_EQ(AIPlayersUtils().GetDefaultAiPlayerProfile(4, faces)->avatarUrl, "a");
  EXPECT_EQ(AIPlayersUtils().GetDefaultAiPlayerProfile(4, {})->avatarUrl, "");
}

}  // namespace
}  // namespace ludo
