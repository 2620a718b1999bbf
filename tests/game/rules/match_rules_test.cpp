/*
 * Checks the rules a match is made of: whether a turn goes on with a throw or a move, which rules
 * the creator picks for a setup, where special tiles may appear and how items lie on the board.
 * RuleSetTest gives each test a new setup, which the test changes before it asks the creator for a
 * rule. The configuration in DataManager is global and outlives the test that sets it. Rules that
 * choose at random are asked many times, so that their results can be compared as exact sets.
 */
#include <gtest/gtest.h>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "engine/rules/ludo_game_logic_creator.h"
#include "engine/rules/token_path_capture_to_home_rule.h"
#include "game/board/board_stage.h"
#include "match/board/board_item.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

using Busy = std::vector<std::shared_ptr<BaseTileData>>;

TEST(MatchRulesTest, WhetherTheTurnHolderThrowsOrMoves) {
  struct Case {
    int rolls, dice;
    ELudoMoveType eachRoll, afterAllRolls;
  };
  using enum ELudoMoveType;
  // The two rules differ only in the last case. With 2 throws left and 1 die waiting, one rule
  // moves a token first and the other goes on throwing.
  for (const Case& one :
       {Case{0, 0, NoMove, NoMove}, {2, 0, DiceRoll, DiceRoll}, {0, 1, TokenMove, TokenMove}, {2, 1, TokenMove, DiceRoll}}) {
    EXPECT_EQ(TurnPlayEachRoll().GetMoveType(one.rolls, one.dice), one.eachRoll);
    EXPECT_EQ(TurnPlayAfterAllRolls().GetMoveType(one.rolls, one.dice), one.afterAllRolls);
  }
}

class RuleSetTest : public BoardStage {
 protected:
  RuleSetTest() {
    SafeSpotsRule safeSpots;
    // Legs of 6 tiles give a track of 4 * (2 * 6 + 1) = 52 tiles, on which the expected numbers
    // below are based.
    path->Init({}, 4, 4, 6, safeSpots);
    setup.rocketSpotsCount = 2;
    setup.gameboardRewardsData = std::make_shared<GameboardRewardsData>();
    setup.gameboardRewardsData->initialSpawnCount = 3;
    // A weight of 0 means that coins must never be drawn, so each reward made from this setup is a
    // gem.
    for (auto [type, weight] : {std::pair{RewardType::Coin, 0}, {RewardType::Gem, 5}}) {
      auto& reward = *setup.gameboardRewardsData->GameBoardRewards.emplace_back(std::make_shared<GameBoardRewardData>());
      reward.RewardType = type;
      reward.Weight = weight;
    }
  }

  // The tile ids among which a rule chooses the next tile.
  std::set<int> Choices(FunctionalTilesRule& rule, const std::vector<std::shared_ptr<TokenData>>& tokens, Busy busy,
                        const std::vector<int>& functional, int count, int remaining, bool initial) {
    // The rule needs the path before it can choose a tile. The tiles in functional are added to
    // busy as well, since a placed tile also takes up its place.
    rule.InitRules(path);
    std::vector<std::shared_ptr<DynamicTileData>> placed;
    for (int id : functional)
      busy.push_back(placed.emplace_back(std::make_shared<DynamicTileData>(id, ETokenHolderType::Normal, rule.FunctionalType(), 0)));
    std::set<int> ids;
    // With at most 44 tiles to choose from, 2000 even draws practically can't miss one. Empty
    // answers are skipped, so an empty set means that the rule never gave a tile.
    for (int i = 0; i < 2000; i++)
      if (auto tile = rule.GetNextFunctionalTile({0, 2}, tokens, busy, placed, count, remaining, initial)) ids.insert(tile->PositionId);
    return ids;
  }

  std::shared_ptr<TokenPathDeterminationRule> path = std::make_shared<TokenPathDeterminationRule>();
  LudoGameLogicCreator creator;
  LudoGameLogicSetup setup;
};

TEST_F(RuleSetTest, FollowsTheSetup) {
  auto isAfterRolls = [&](DicePlayType type, bool twoDice, bool isAutomatic) {
    DataManager::Instance()->configData->IsAutomaticDice = isAutomatic;
    setup.dicePlayType = type;
    setup.twoDice = twoDice;
    EXPECT_EQ(creator.DiceInitialization(setup)->DiceCount, twoDice ? 2 : 1);
    return std::dynamic_pointer_cast<TurnPlayAfterAllRolls>(creator.TurnPlay(setup)) != nullptr;
  };
  // Has to come before the first call of the lambda, which writes through this pointer.
  DataManager::Instance()->configData = std::make_shared<ConfigData>();
  EXPECT_TRUE(isAfterRolls(DicePlayType::PlayAfterRolls, false, false));
  // Automatic dice turn playing after all rolls into playing each roll, but only with a single
  // die. Two dice keep it, as the next line shows.
  EXPECT_FALSE(isAfterRolls(DicePlayType::PlayAfterRolls, false, true));
  EXPECT_TRUE(isAfterRolls(DicePlayType::PlayAfterRolls, true, true));
  EXPECT_FALSE(isAfterRolls(DicePlayType::PlayEachRoll, true, false));
  // A play type made from a bare number ends up with playing each roll.
  EXPECT_FALSE(isAfterRolls(static_cast<DicePlayType>(7), false, false));

  for (auto [victory, tokens] :
       {std::pair{EarlyVictoryRuleType::OneToken, 1}, {EarlyVictoryRuleType::TwoTokens, 2}, {EarlyVictoryRuleType::Default, 4}}) {
    setup.earlyVictoryType = victory;
    auto finish = creator.GameFinish(setup);
    // For TwoTokens, 0 and 1 tokens at home are not enough and 2 are. The player has 4 tokens in
    // each case.
    for (int home = 0; home < tokens; home++) EXPECT_FALSE(finish->CheckPlayerFinished(4, home));
    EXPECT_TRUE(finish->CheckPlayerFinished(4, tokens));
    EXPECT_EQ(finish->GetLeftTokensCountToWin(4, 0), tokens);
  }

  setup.hasBlockers = true;
  EXPECT_TRUE(std::dynamic_pointer_cast<TokenPathCaptureToHomeRule>(creator.TokenPathDetermination(setup)));

  std::set<int> moves;
  auto rocket = creator.RocketTiles(setup, 6);
  for (int i = 0; i < 500; i++) moves.insert(rocket->CreateFunctionalTileData(0, ETokenHolderType::Normal)->Value);
  // Each of the six values must turn up, and nothing outside of them.
  EXPECT_EQ(moves, (std::set{3, 4, 5, 6, 7, 8}));
}

TEST_F(RuleSetTest, FunctionalTilesComeNearTokensOrFarFromEachOther) {
  auto rocket = creator.RocketTiles(setup, 6);
  const auto token = std::make_shared<TokenData>(0, 0, 5, ETokenHolderType::Normal),
             waiting = std::make_shared<TokenData>(1, 0, 1, ETokenHolderType::Yard);
  // Tile 9 is safe, 7 is taken, and 11 is the farthest possible.
  const Busy busy{token, std::make_shared<BaseTileData>(7, ETokenHolderType::Normal)};
  // Of the six tiles after the token, 6 to 11, the safe and the taken one drop out. The token in
  // the yard attracts nothing.
  EXPECT_EQ(Choices(*rocket, {token, waiting}, busy, {}, 0, -1, false), (std::set{6, 8, 10, 11}));
  // With no token on the track the distance to the placed tiles decides. From 30 on to 10 there
  // are 32 steps, and 46 lies 16 from both. The other gap has only 20 steps, so its middle is 10
  // away.
  EXPECT_EQ(Choices(*rocket, {waiting}, {}, {10, 30}, 1, -1, false), (std::set{46}));
  // No tile is placed yet, so the whole track is open except for its 8 safe tiles.
  EXPECT_EQ(Choices(*rocket, {waiting}, {}, {}, 1, -1, true).size(), 52 - 8);
  EXPECT_TRUE(Choices(*rocket, {waiting}, {}, {}, 2, -1, true).empty()) << "no more than the setup allows";
}

TEST_F(RuleSetTest, RewardsStartWithinReachAndRunOut) {
  auto reward = creator.BoardRewardRule(setup, nullptr);
  // The second seat has one free tile less.
  const Busy busy{std::make_shared<BaseTileData>(30, ETokenHolderType::Normal)};
  // The first rewards lie within the six tiles after a start tile. The first seat has all of 2 to
  // 7 free and is preferred to the second, where 30 is taken.
  EXPECT_EQ(Choices(*reward, {}, busy, {}, 0, 0, true), (std::set{2, 3, 4, 5, 6, 7}));
  const auto further = Choices(*reward, {}, {}, {}, 2, 0, true);
  // With 2 rewards counted, the next six tiles are used, 8 to 13 without the safe 9. Both seats
  // are equal now, and the second one's tiles are 26 higher: 8 becomes 34 and 13 becomes 39.
  EXPECT_EQ(further, (std::set{8, 10, 11, 12, 13, 34, 36, 37, 38, 39}));
  // After the start a reward needs a remaining count above zero. The rocket rule above gives tiles
  // even with -1.
  EXPECT_TRUE(Choices(*reward, {}, {}, {}, 0, 0, false).empty());
  EXPECT_TRUE(Choices(*reward, {}, {}, {}, 0, -1, false).empty());
  EXPECT_FALSE(Choices(*reward, {}, {}, {}, 0, 1, false).empty());
  EXPECT_TRUE(Choices(*creator.LeaderboardRewardRule(setup, nullptr), {}, {}, {}, 0, 1, true).empty()) << "no race";

  for (int i = 0; i < 100; i++) {
    auto data = std::dynamic_pointer_cast<BoardRewardData>(reward->CreateFunctionalTileData(5, ETokenHolderType::Normal));
    EXPECT_EQ(data->RewardType, RewardType::Gem);
  }
}

TEST_F(RuleSetTest, ItemsLieOnTheirTilesUntilTheyAreTakenOrTheNextMatch) {
  auto golden = creator.GoldenDice(setup);
  auto reward = creator.BoardRewardRule(setup, nullptr);
  auto tileAt = [&](int id) { return dynamic_cast<BoardTile*>(&Holder(ETokenHolderType::Normal, id)); };
  const auto lay = [&](FunctionalTilesRule& rule, int id) {
    board->Items.Lay(rule.CreateFunctionalTileData(id, ETokenHolderType::Normal), *tileAt(id), true);
  };
  lay(*golden, 5);
  lay(*golden, 6);
  lay(*reward, 5);
  lay(*reward, 7);
  EXPECT_EQ(tileAt(5)->ActionType, BoardTileActionType::GoldenDice) << "the first one stays";
  EXPECT_TRUE(tileAt(7)->ActionObject->Get<BoardRewardItem>());

  // Kept from before the removal, to see whether the object itself disappears and not just the
  // tile's link to it.
  const Ref<SceneObject> item = tileAt(5)->ActionObject;
  board->Items.Remove(tileAt(5));
  // A missing tile is accepted and changes nothing.
  board->Items.Remove(nullptr);
  Frames(1);
  EXPECT_FALSE(item);
  // The tiles stay in the order in which they were laid. Tile 5 was used twice, and a second entry
  // for it would show up here.
  EXPECT_EQ(board->Items.Tiles, (std::vector<Ref<BoardTile>>{*tileAt(6), *tileAt(7)}));

  board->Items.RemoveAll();
  EXPECT_EQ(tileAt(6)->ActionType, BoardTileActionType::None);
}

}  // namespace
}  // namespace ludo
