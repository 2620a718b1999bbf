/*
 * Turns the setup of a game mode into rule objects, one method per rule. MakeNew creates a rule
 * and passes it to SetUp, which calls the rule's Init and hands the same pointer back; rules that
 * need no settings come straight from DataManager. The rules kept in the creator's fields skip the
 * creation step, so each request reconfigures and returns the same shared object. The methods
 * don't build on each other and can be called in any order.
 */
#include "engine/rules/ludo_game_logic_creator.h"

#include "data/data_manager.h"
#include "data/enums/rules.h"
#include "data/records/match_start.h"
#include "engine/rules/token_path_capture_to_home_rule.h"

namespace ludo {
namespace {

constexpr int minRocketMoveCount = 3, rocketMovesBeyondLeg = 2;

// Sets a rule up for a match. The rule can be new or one of the creator's own.
template <class T, class... Settings>
std::shared_ptr<T> SetUp(std::shared_ptr<T> rule, Settings&&... settings) {
  // Init changes the object behind the pointer. For one of the creator's own rules, whoever still
  // holds it from an earlier call gets the new settings too.
  rule->Init(std::forward<Settings>(settings)...);
  return rule;
}
template <class T, class... Settings>
std::shared_ptr<T> MakeNew(Settings&&... settings) {
  return SetUp(DataManager::CreateNewData<T>(), std::forward<Settings>(settings)...);
}

}  // namespace

std::shared_ptr<PredeployedTokensRule> LudoGameLogicCreator::PredeployedTokens(const LudoGameLogicSetup& setup) const {
  return MakeNew<PredeployedTokensRule>(setup.predeployedTokensCount);
}

std::shared_ptr<DiceInitializationRule> LudoGameLogicCreator::DiceInitialization(const LudoGameLogicSetup& setup) const {
  return MakeNew<DiceInitializationRule>(setup.twoDice ? 2 : 1);
}

std::shared_ptr<RerollAfterSixRule> LudoGameLogicCreator::RerollAfterSix() const {
  return DataManager::CreateNewData<RerollAfterSixRule>();
}

std::shared_ptr<DiceAutorollRule> LudoGameLogicCreator::DiceAutoroll(const LudoGameLogicSetup& setup) const {
  return MakeNew<DiceAutorollRule>(setup.autoRolls);
}

std::shared_ptr<FirstPlayerDeterminationRule> LudoGameLogicCreator::FirstPlayerDetermination(const LudoGameLogicSetup& setup) const {
  switch (setup.firstPlayerDetectionType) {
    case FirstPlayerDetectionType::HighestDice:
      return DataManager::CreateNewData<FirstPlayerHighestDiceRule>();
    case FirstPlayerDetectionType::Random:
      return DataManager::CreateNewData<FirstPlayerRandomRule>();
  }
  return nullptr;
}

// The match asks this rule at every step, so a setup with a type that does not exist plays like the default one.
std::shared_ptr<TurnPlayRule> LudoGameLogicCreator::TurnPlay(const LudoGameLogicSetup& setup) const {
  // With automatic dice a setup's PlayAfterRolls has no effect, and each roll is played before the
  // next.
  if (setup.dicePlayType == DicePlayType::PlayAfterRolls && !setup.HasAutomaticDice())
    return DataManager::CreateNewData<TurnPlayAfterAllRolls>();
  return DataManager::CreateNewData<TurnPlayEachRoll>();
}

std::shared_ptr<GameFinishRule> LudoGameLogicCreator::GameFinish(const LudoGameLogicSetup& setup) const {
  const bool isOne = setup.earlyVictoryType == EarlyVictoryRuleType::OneToken;
  // Types other than OneToken and TwoTokens give 0, which GameFinishRule reads as all tokens of a
  // seat. With TwoTokens, a seat of four tokens is done when its second one is home.
  return MakeNew<GameFinishRule>(isOne ? 1 : setup.earlyVictoryType == EarlyVictoryRuleType::TwoTokens ? 2 : 0);
}

std::shared_ptr<TokenPathDeterminationRule> LudoGameLogicCreator::TokenPathDetermination(const LudoGameLogicSetup& setup) const {
  // The choice holds for the whole match. Whether a particular seat's home is still blocked is
  // asked later, at each question about its path.
  if (setup.hasBlockers) return DataManager::CreateNewData<TokenPathCaptureToHomeRule>();
  return DataManager::CreateNewData<TokenPathDeterminationRule>();
}

std::shared_ptr<CaptureRewardRule> LudoGameLogicCreator::CaptureRewardRule(const LudoGameLogicSetup& setup) const {
  // Inside the class the plain name CaptureRewardRule finds this method, so the type needs its
  // namespace.
  return MakeNew<ludo::CaptureRewardRule>(setup.captureToHome);
}

std::shared_ptr<SafeSpotsRule> LudoGameLogicCreator::SafeSpots(const LudoGameLogicSetup& setup) const {
  return MakeNew<SafeSpotsRule>(setup.noSafeSpots);
}

std::shared_ptr<TileRespawnRule> LudoGameLogicCreator::TileRespawn(const LudoGameLogicSetup& setup) const {
  return MakeNew<TileRespawnRule>(setup);
}

// --- the creator's own ---

std::shared_ptr<ArrowsRule> LudoGameLogicCreator::Arrows(const LudoGameLogicSetup& setup) const { return SetUp(arrowsRule, setup); }

std::shared_ptr<RocketTilesRule> LudoGameLogicCreator::RocketTiles(const LudoGameLogicSetup& setup, int boardLegTileCount) const {
  // The range depends on the board, and the rule outlives a single request, so it has to be set
  // again on every call. With 6 tiles in a leg it runs from 3 to 8.
  rocketTilesRule->SetMoveCountRange(minRocketMoveCount, boardLegTileCount + rocketMovesBeyondLeg);
  return SetUp(rocketTilesRule, setup.rocketSpotsCount);
}

std::shared_ptr<GoldenDiceRule> LudoGameLogicCreator::GoldenDice(const LudoGameLogicSetup& setup) const {
  return SetUp(goldenDiceRule, setup.goldenDiceCount);
}

std::shared_ptr<SilverDiceRule> LudoGameLogicCreator::SilverDice(const LudoGameLogicSetup& setup) const {
  return SetUp(silverDiceRule, setup.silverDiceCount);
}

std::shared_ptr<RainbowDiceRule> LudoGameLogicCreator::RainbowDice(const LudoGameLogicSetup& setup) const {
  return SetUp(rainbowDiceRule, setup.rainbowDiceCount);
}

std::shared_ptr<BoardRewardRule> LudoGameLogicCreator::BoardRewardRule(const LudoGameLogicSetup& setup,
                                                                       IGameInfoProvider* gameInfoProvider) const {
  return SetUp(boardRewardRule, setup.gameboardRewardsData, gameInfoProvider);
}

std::shared_ptr<LeaderboardRewardRule> LudoGameLogicCreator::LeaderboardRewardRule(const LudoGameLogicSetup& setup,
                                                                                   IGameInfoProvider* gameInfoProvider) const {
  return SetUp(leaderboardRewardRule, setup.leaderboardObjectiveData, gameInfoProvider);
}

}  // namespace ludo
