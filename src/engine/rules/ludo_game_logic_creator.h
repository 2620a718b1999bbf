#pragma once

#include "engine/game_logic.h"
#include "engine/rules/functional_tile_kinds.h"
#include "engine/rules/match_rules.h"
#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// Makes the rules of a match from the setup of its game mode. Most are new objects for each match. The rules of the functional tiles belong
// to the creator, which only sets them up anew.
class LudoGameLogicCreator : public GameLogicCreator {
 public:
  std::shared_ptr<ArrowsRule> arrowsRule = std::make_shared<ArrowsRule>();
  std::shared_ptr<RocketTilesRule> rocketTilesRule = std::make_shared<RocketTilesRule>();
  std::shared_ptr<GoldenDiceRule> goldenDiceRule = std::make_shared<GoldenDiceRule>();
  std::shared_ptr<SilverDiceRule> silverDiceRule = std::make_shared<SilverDiceRule>();
  std::shared_ptr<RainbowDiceRule> rainbowDiceRule = std::make_shared<RainbowDiceRule>();
  std::shared_ptr<ludo::BoardRewardRule> boardRewardRule = std::make_shared<ludo::BoardRewardRule>();
  std::shared_ptr<ludo::LeaderboardRewardRule> leaderboardRewardRule = std::make_shared<ludo::LeaderboardRewardRule>();

  // --- new for each match ---
  std::shared_ptr<PredeployedTokensRule> PredeployedTokens(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<DiceInitializationRule> DiceInitialization(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<RerollAfterSixRule> RerollAfterSix() const;
  std::shared_ptr<DiceAutorollRule> DiceAutoroll(const LudoGameLogicSetup& setup) const;
  // Null when the setup names an unknown way to choose the first player.
  std::shared_ptr<FirstPlayerDeterminationRule> FirstPlayerDetermination(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<TurnPlayRule> TurnPlay(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<GameFinishRule> GameFinish(const LudoGameLogicSetup& setup) const;
  // The caller must still call Init on it, with the board.
  std::shared_ptr<TokenPathDeterminationRule> TokenPathDetermination(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<ludo::CaptureRewardRule> CaptureRewardRule(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<SafeSpotsRule> SafeSpots(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<TileRespawnRule> TileRespawn(const LudoGameLogicSetup& setup) const;

  // --- the creator's own ---
  std::shared_ptr<ArrowsRule> Arrows(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<RocketTilesRule> RocketTiles(const LudoGameLogicSetup& setup, int boardLegTileCount) const;
  std::shared_ptr<GoldenDiceRule> GoldenDice(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<SilverDiceRule> SilverDice(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<RainbowDiceRule> RainbowDice(const LudoGameLogicSetup& setup) const;
  std::shared_ptr<ludo::BoardRewardRule> BoardRewardRule(const LudoGameLogicSetup& setup, IGameInfoProvider* gameInfoProvider) const;
  std::shared_ptr<ludo::LeaderboardRewardRule> LeaderboardRewardRule(const LudoGameLogicSetup& setup,
                                                                     IGameInfoProvider* gameInfoProvider) const;
};

}  // namespace ludo
