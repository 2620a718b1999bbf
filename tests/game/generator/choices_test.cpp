#include <algorithm>
#include <cmath>
#include <functional>

#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "game/generator/match_table.h"

namespace ludo {
namespace {

using Kind = BoardTileActionType;

class ChoicesTest : public MatchTable {
 protected:
  // The relative chances of the six values. 1 is normal.
  std::vector<float> Chances(int actionNumber = 2, int diceRollNumber = 2, const std::vector<int>& except = {}) {
    std::vector<float> chances;
    for (const auto& weight : generator.CalculateDiceWeights(actionNumber, diceRollNumber, rubberBanding, except))
      chances.push_back(std::round(weight.Weight / 16.666666F * 100) / 100);
    return chances;
  }
  // The chosen move, as "token 0 by 3 for Capture". The hint is left out when no check applies.
  std::string Choice() {
    const auto move = generator.ChooseTokenToMove(GetAvailableTilesToPlay());
    if (!move) return "none";
    return "token " + std::to_string(move->Token->Id) + " by " + std::to_string(move->Value) +
           (move->Type < 0 ? "" : " for " + EnumName(static_cast<EHintType>(move->Type)));
  }
  void SetHandicap(int slot, float handicap) {
    seats[static_cast<size_t>(slot)] =
        std::make_shared<PlayerStaticData>("id", slot ? -slot : 1, slot, "name", "", false, "", "", "", slot > 0, handicap, 0);
  }
  ERubberBandingType rubberBanding{};
};

using Values = std::vector<float>;

TEST_F(ChoicesTest, DiceFollowWhatTheyWouldDo) {
  GameplayEnjoymentConfig& tuning = *config.gameplayEnjoymentConfig;
  tuning.TieBreakerBenefitMultiplier = 2;
  tuning.MatchDebutBenefitMultiplier = 3;
  tuning.TieBreakerHighDiceMultiplier = 5;
  tuning.MatchDebutHighDiceMultiplier = 7;
  tuning.SixesDeficiencyMultiplier = 11;
  Put(0, 0, 15);
  PutOnWayOf(0, 19, 1, 0);           // a 4 captures it
  PutTile(0, 17, Kind::GoldenDice);  // a 2 reaches it
  Turn(0);
  EXPECT_EQ(Chances(), Values({1, 1, 1, 1, 1, 1}));
  EXPECT_EQ(Chances(2, 2, {3}), Values({1, 1, 0, 1, 1, 1}));

  // The tie breaker begins with the round of that number. Leaving the yard doesn't count as a benefit for it.
  tuning.TieBreakerStartRoundCount = 10;
  EXPECT_EQ(Chances(), Values({1, 1, 1, 2, 1, 1}));
  Turn(0, {3});  // with which a 1 captures as well
  EXPECT_EQ(Chances(), Values({2, 1, 1, 2, 1, 1}));
  tuning.TieBreakerStartRoundCount = 11;
  Turn(0);
  EXPECT_EQ(Chances(), Values({1, 1, 1, 1, 1, 1}));

  // The rules for the first rounds apply up to and including that round. The start tile is a safe one.
  tuning.MatchDebutLastRoundCount = 10;
  EXPECT_EQ(Chances(1), Values({1, 3, 1, 1, 1, 3}));
  Clear();
  Put(0, 0, 54);
  for (int id = 1; id < 4; id++) Put(0, id, 57);
  EXPECT_EQ(Chances(1), Values({1, 1, 3, 1, 1, 1})) << "home is a stack";
  Put(0, 0, 15);
  EXPECT_EQ(Chances(1), Values({1, 1, 1, 7, 7, 7}));
  tuning.MatchDebutLastRoundCount = 9;
  tuning.TieBreakerStartRoundCount = 10;
  EXPECT_EQ(Chances(1), Values({1, 1, 1, 1, 1, 5}));
  EXPECT_EQ(Chances(2), Values({1, 1, 1, 1, 1, 1}));
  tuning.TieBreakerStartRoundCount = 11;
  Clear();
  EXPECT_EQ(Chances(1), Values({1, 1, 1, 1, 1, 11})) << "nobody is on the board";
}

TEST_F(ChoicesTest, BotsAreUnluckyAgainstWeakPlayers) {
  SetHandicap(0, 0.5F);
  SetHandicap(2, 0);  // counts as 1
  SetHandicap(3, 0.2F);
  Put(1, 0, 15);
  Put(1, 1, 16);
  PutOnWayOf(1, 19, 0, 0);  // reached by a 4 or a 3
  PutOnWayOf(1, 20, 2, 0);  // reached by a 5 or a 4
  PutOnWayOf(1, 17, 3, 0);  // reached by a 2 or a 1
  Turn(1);
  EXPECT_EQ(Chances(), Values({0.2F, 0.2F, 0.5F, 0.5F, 1, 1}));

  // In training matches, bots hardly ever capture. In the very first match, they also only move where the player can capture them.
  isTraining = true;
  config.botDiceWeightModifierConfig->ReducedValue = 0.1F;
  data.Profile().finishedMatchesCount = 1;
  EXPECT_EQ(Chances(), Values({0.1F, 0.1F, 0.1F, 0.1F, 0.1F, 1}));
  data.Profile().finishedMatchesCount = 0;
  EXPECT_EQ(Chances(), Values({0, 0, 0, 0.1F, 0.1F, 1})) << "the player stands on 19";

  Turn(0);
  turnHolder->SixDiceCount = 1;
  EXPECT_EQ(Chances()[5], 1);
  turnHolder->SixDiceCount = 2;
  EXPECT_EQ(Chances()[5], 0) << "no third six for beginners";
}

TEST_F(ChoicesTest, DrawsFollowTheChances) {
  Put(0, 0, 15);
  const auto count = [&](bool rerolled) {
    std::vector<int> drawn(7);
    for (int i = 0; i < 12000; i++)
      drawn[dynamic_cast<DiceThrowStep&>(*generator.GenerateRollDiceStep(0, 1, 1, 0, rerolled).front()).Values.front()]++;
    return drawn;
  };
  Turn(0, {}, {DiceType::Default});
  for (int value = 1; value <= 6; value++) EXPECT_NEAR(count(false)[static_cast<size_t>(value)], 2000, 200);
  Turn(0, {5, 3});
  const std::vector<int> rerolled = count(true);
  for (int value = 1; value <= 6; value++) EXPECT_NEAR(rerolled[static_cast<size_t>(value)], value == 3 ? 0 : 2400, value == 3 ? 0 : 220);
}

TEST_F(ChoicesTest, DiceHelpThoseWhoFallBehind) {
  BotDiceWeightModifierConfig& tuning = *config.botDiceWeightModifierConfig;
  tuning.RubberBandingEnableScoreDifference = 20;
  tuning.RubberBandingDisableScoreDifference = 10;
  tuning.RubberBandingDiceThrowNumber = 1;
  tuning.RubberBandingBonusWeight = 16.666666F;
  tuning.ReverseRubberBandingPenaltyCoef = 0.5F;
  tuning.ReverseRubberBandingHomeEnterPenaltyCoef = 0.1F;
  deactivation->deactivationTurnNumber = 11;
  deactivation->deactivationCaptureNumber = 2;
  Put(0, 0, 5);
  // A seat gets help when it is more than 20 steps behind the leader, and keeps it until it is less than 10 steps behind.
  const auto isHelpedAt = [&](int leader) {
    Put(1, 0, leader);
    Turn(0);
    generator.ApplySteps({std::make_shared<TokenMoveStep>(0, 0, 0.F, 0, GetPlayerToken(0, 0)->PositionId, ETokenHolderType::Normal, 0,
                                                          ETokenMoveType::Straight, ETokenMoveCause::Choose)});
    return states[0]->RubberBandingActive;
  };
  EXPECT_FALSE(isHelpedAt(25));
  EXPECT_TRUE(isHelpedAt(26));
  EXPECT_TRUE(isHelpedAt(15));

  PutTile(0, 7, Kind::Rocket, 3);
  Turn(0);
  EXPECT_EQ(Chances(2, 1), Values({1, 2, 1, 1, 1, 2}));
  EXPECT_EQ(rubberBanding, ERubberBandingType::Positive);
  EXPECT_EQ(Chances(2, 1, {6})[5], 1) << "help comes after everything else";
  EXPECT_EQ(Chances(2, 2), Values({1, 1, 1, 1, 1, 1})) << "only for the first throw";
  EXPECT_EQ(rubberBanding, ERubberBandingType::Off);
  Put(1, 0, 55);
  Turn(1);
  EXPECT_EQ(Chances(2, 1), Values({1, 0.1F, 1, 1, 1, 0.5F}));
  EXPECT_EQ(rubberBanding, ERubberBandingType::Negative);
  Put(1, 0, 15);

  // The help ends for the rest of the match.
  round = 11;
  EXPECT_FALSE(generator.RubberBandingLogicActive(0));
  round = 10;
  states[2]->CaptureCount = 2;
  EXPECT_FALSE(generator.RubberBandingLogicActive(0));
  deactivation->deactivationCaptureNumber = 0;
  EXPECT_TRUE(generator.RubberBandingLogicActive(0));
  isTutorial = true;
  EXPECT_FALSE(generator.RubberBandingLogicActive(0));
  isTutorial = false;
  setup->earlyVictoryType = EarlyVictoryRuleType::OneToken;
  Put(2, 0, 53);
  EXPECT_TRUE(generator.RubberBandingLogicActive(0));
  Put(3, 0, 53);
  EXPECT_FALSE(generator.RubberBandingLogicActive(0));
  EXPECT_FALSE(isHelpedAt(15));

  config.rubberBandingConfigs.clear();
  EXPECT_EQ(generator.GetRubberBandingDisableRoundNumber(), 0);
}

TEST_F(ChoicesTest, ScoresCountTheWayAndWhatIsWon) {
  config.botDiceWeightModifierConfig->RubberBandingOpenHomeBonusScore = 100;
  config.botDiceWeightModifierConfig->RubberBandingFinishColumnBonusScore = 1000;
  Put(0, 0, 10);
  Put(0, 1, 53);
  Put(2, 0, 7);
  states[0]->IsHomeOpen = true;
  int own = 0, best = 0;
  generator.GetScores(2, own, best);
  EXPECT_EQ(std::pair(own, best), std::pair(12, 73));
  setup->hasBlockers = true;
  setup->earlyVictoryType = EarlyVictoryRuleType::OneToken;
  generator.GetScores(2, own, best);
  EXPECT_EQ(std::pair(own, best), std::pair(12, 1173));
  states[0]->Place = 1;
  generator.GetScores(2, own, best);
  EXPECT_EQ(std::pair(own, best), std::pair(12, 0));
}

// The first seat is played by a person. Of several equal moves, the one of the token closest to home is proposed.
TEST_F(ChoicesTest, TheBestMoveIsProposed) {
  struct Case {
    std::function<void()> arrange;
    std::vector<int> dice;
    std::string choice;
  };
  const std::vector<Case> cases{
      {[&] { Put(0, 0, 15), Put(0, 1, 54), PutOnWayOf(0, 18, 1, 0); }, {3}, "token 0 by 3 for Capture"},
      {[&] { Put(0, 0, 57), Put(0, 1, 54), Put(0, 2, 57), Put(0, 3, 57); }, {3}, "token 1 by 3 for GoHome"},
      {[&] { Put(0, 0, 15), Put(0, 1, 54); }, {3}, "token 1 by 3 for GoHome"},
      {[&] { Put(0, 0, 15), Put(0, 1, 51); }, {3}, "token 1 by 3 for NoHint"},
      {[&] { Put(0, 0, 15), Put(0, 1, 51); }, {6}, "token 1 by 6 for GoHome"},
      {[&] { Put(0, 0, 15); }, {6}, "token 1 by 6 for NoHint"},  // brings the second token out of the yard
      {[&] { Put(0, 0, 15), Put(0, 1, 30), PutTile(0, 18, Kind::SilverDice), PutTile(0, 33, Kind::Rocket, 4); },
       {3},
       "token 1 by 3 for NoHint"},
      {[&] { Put(0, 0, 15), Put(0, 1, 30), PutTile(0, 18, Kind::SilverDice); }, {3}, "token 0 by 3 for SilverDice"},
      {[&] { Put(0, 0, 15), Put(0, 1, 19); }, {3}, "token 1 by 3 for SafeSpot"},
      {[&] { Put(0, 0, 15), Put(0, 1, 18), Put(0, 2, 30); }, {3}, "token 0 by 3 for SafeSpot"},
      {[&] { Put(0, 0, 15), Put(0, 1, 30); }, {3}, "token 1 by 3 for NoHint"},
      // A threatened token goes first.
      {[&] { Put(0, 0, 15), Put(0, 1, 30), PutOnWayOf(0, 12, 2, 0); }, {4}, "token 0 by 4 for NoHint"},
      // The two dice together reach the rocket. The first move leads to the safe tile on the way.
      {[&] { Put(0, 0, 20), PutTile(0, 26, Kind::Rocket, 4); }, {4, 2}, "token 0 by 2 for NoHint"},
      {[&] { Put(0, 0, 57), Put(0, 1, 57); }, {4}, "none"},
  };
  for (const Case& each : cases) {
    Clear();
    each.arrange();
    Turn(0, each.dice);
    EXPECT_EQ(Choice(), each.choice) << &each - cases.data();
  }
  // The chosen move names both the next tile and the tile that the dice reach together.
  Clear();
  Put(0, 0, 20);
  PutTile(0, 26, Kind::Rocket, 4);
  Turn(0, {4, 2});
  const auto move = generator.ChooseTokenToMove(GetAvailableTilesToPlay());
  EXPECT_TRUE(move->Tile->IsSamePlace(*Tile(0, 22)));
  EXPECT_TRUE(move->ActualTile->IsSamePlace(*Tile(0, 26)));
}

TEST_F(ChoicesTest, BotsPickTheirVictims) {
  SetHandicap(0, 0.8F);
  SetHandicap(2, 1.2F);
  Put(1, 0, 15);
  Put(1, 1, 30);
  PutOnWayOf(1, 18, 2, 0);
  PutOnWayOf(1, 33, 0, 0);  // this opponent is closer to home
  Turn(1, {3});
  for (int i = 0; i < 20; i++) EXPECT_EQ(Choice(), "token 0 by 3 for Capture");

  // Against beginners, bots prefer to be captured.
  isTraining = true;
  PutOnWayOf(1, 29, 0, 0);  // the player, by whom token 1 can be captured there
  data.Profile().finishedMatchesCount = 0;
  for (int i = 0; i < 20; i++) EXPECT_EQ(Choice(), "token 1 by 3 for NoHint");
}

TEST_F(ChoicesTest, PossibleMovesAreTold) {
  const auto tell = [&] {
    std::string text;
    for (const auto& each : generator.CalculatePossibleGamePlayEvents()) {
      if (auto* home = dynamic_cast<PossibleMoveHomeGameplayEvent*>(each.get())) {
        text += "home " + std::to_string(home->ActorNumber) + "/" + std::to_string(home->TokenId) + " ";
      } else {
        auto& capture = dynamic_cast<PossibleTokenCaptureGameplayEvent&>(*each);
        text += "capture " + std::to_string(capture.ActorNumber) + "/" + std::to_string(capture.TokenId) + " " +
                std::to_string(capture.TargetActorNumber) + "/" + std::to_string(capture.TargetTokenId) + " ";
      }
    }
    return text;
  };
  Put(0, 1, 54);
  PutOnWayOf(0, 4, 2, 3);
  Turn(0, {6});
  EXPECT_EQ(tell(), "") << "leaving the yard alone is no news, and 6 leads beyond the home";
  Turn(0, {3, 6});
  EXPECT_EQ(tell(), "capture 1/0 -2/3 home 1/1 capture 1/2 -2/3 capture 1/3 -2/3 ");
}

TEST(DiceCombinationsTest, NameEverySumWithTheStopsOnItsWay) {
  const auto text = [](const std::vector<int>& dice) {
    std::string all;
    for (const auto& [sum, ways] : GetDiceCombinations(dice)) {
      all += std::to_string(sum) + ":";
      for (const DiceCombination& way : ways) {
        for (int die : way.diceValues) all += " " + std::to_string(die);
        for (const DiceCombination& stop : way.combinations) all += " over " + std::to_string(stop.value);
        all += ";";
      }
    }
    return all;
  };
  EXPECT_EQ(text({3, 5}), "5: 5;3: 3;8: 5 3 over 3 over 5;");
  EXPECT_EQ(text({6, 6}), "6: 6;12: 6 6 over 6;");
  EXPECT_EQ(text({1, 2, 3}),
            "3: 3; 2 1 over 1 over 2;2: 2;5: 3 2 over 2 over 3;1: 1;4: 3 1 over 1 over 3;"
            "6: 3 2 1 over 2 over 3 over 3 over 4 over 1 over 5;");
  for (const std::vector<int>& dice : {std::vector{4}, {6, 6, 1}, {1, 2, 3, 4}, {6, 5, 6, 5, 2}}) {
    std::vector<int> sums;
    for (const auto& [sum, ways] : GetDiceCombinations(dice)) sums.push_back(sum);
    EXPECT_EQ(GetDiceSums(dice), sums);
  }
}

}  // namespace
}  // namespace ludo
