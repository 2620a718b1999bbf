#pragma once

#include <vector>

#include "engine/rule.h"
#include "platform/base/callback.h"

namespace ludo {

class Seat;
struct FunctionalTilesRule;
struct LudoGameLogicSetup;
struct TokenPathDeterminationRule;
enum class DynamicTileRespawnType;
enum class ELudoMoveType;

// The small rules of a match. Each answers one question of the rules engine; `LudoGameLogicCreator` makes them anew for every match from
// the setup of the game mode. Rules are never stored or sent, so they describe no fields of their own.

// How many dice a throw has.
struct DiceInitializationRule : Rule {
  int DiceCount = 1;
  void Init(int diceCount) { DiceCount = diceCount; }
};

// Whether the turn holder throws or moves next.
struct TurnPlayRule : Rule {
  // `rollDiceCount` throws are still owed, `unspentDiceCount` dice are rolled and not yet played. The answer NoMove ends the turn.
  virtual ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) const = 0;
};
// Every throw is played before the next one.
struct TurnPlayEachRoll : TurnPlayRule {
  ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) const override;
};
// All owed throws come first, then the moves.
struct TurnPlayAfterAllRolls : TurnPlayRule {
  ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) const override;
};

// When a seat has finished.
struct GameFinishRule : Rule {
  // 0 stands for all tokens of a seat. Their number is taken from the first seat that is asked about.
  void Init(int tokensInHomeToWin) { this->tokensInHomeToWin = tokensInHomeToWin; }

  bool CheckPlayerFinished(Seat& player);
  bool CheckPlayerFinished(int playerTokensCount, int playerInHomeTokensCount);
  int GetLeftTokensCountToWin(Seat& player);
  int GetLeftTokensCountToWin(int playerTokensCount, int playerInHomeTokensCount);

 private:
  int tokensInHomeToWin = 0;
};

// Whether three sixes in a row cost a seat its bonus roll and its dice. Matches in which a single die rolls automatically don't have this
// penalty, except the tutorial.
bool HasSixesPenalty(bool isTutorialMatch);
// Whether the player has finished no match before. The first one is easy.
bool IsPlayersFirstMatch();

// On which tiles of the track a token can't be captured.
struct SafeSpotsRule : Rule {
  static constexpr int StartTileIndex = 1, MinLegTileCountForSafeSpots = 3, SafeSpotPositionFromMiddleTilesEnd = 3;

  void Init(bool noSafeSpots) { this->noSafeSpots = noSafeSpots; }
  // The indices of the safe spots among the track tiles of one board part.
  std::vector<int> GetSafeSpots(int legTileCount) const;

 private:
  bool noSafeSpots = false;
};

// How many tokens of each seat start on the board.
struct PredeployedTokensRule : Rule {
  void Init(int predeployedTokensCount) { this->predeployedTokensCount = predeployedTokensCount; }
  int GetPredeployedTokensCount() const { return predeployedTokensCount; }

 private:
  int predeployedTokensCount = 0;
};

// When a used functional tile is replaced.
struct TileRespawnRule : Rule {
  void Init(const LudoGameLogicSetup& logicSetup);
  bool CheckType(DynamicTileRespawnType respawnType) const { return type == respawnType; }

 private:
  DynamicTileRespawnType type{};
};

// Whether a token that captures goes straight home.
struct CaptureRewardRule : Rule {
  bool CaptureToHome = false;
  void Init(bool captureToHome) { CaptureToHome = captureToHome; }
};

// Whether arrows show where the track turns and where it leads into the homes. The arrow into a blocked home appears when its seat captures
// a token.
struct ArrowsRule : Rule {
  bool WithArrows = false, HasBlockers = false;
  void Init(const LudoGameLogicSetup& logicSetup);
};

// Every rule set contains these rules, but no code asks them. The match itself gives the extra throw after a six, lets players tap for
// their throws, and draws the first seat.
struct RerollAfterSixRule : Rule {};
struct DiceAutorollRule : Rule {
  bool DiceAutoroll = false;
  void Init(bool diceAutoroll) { DiceAutoroll = diceAutoroll; }
};
struct FirstPlayerDeterminationRule : Rule {
  Callback<void(Seat&)> firstPlayerDetermined;
  virtual void Run(const std::vector<Seat*>& /*players*/, Callback<void(Seat&)> determined) {
    firstPlayerDetermined = std::move(determined);
  }
};
struct FirstPlayerRandomRule : FirstPlayerDeterminationRule {};
struct FirstPlayerHighestDiceRule : FirstPlayerDeterminationRule {
  std::vector<Seat*> currentPlayers, highestPlayers;
  int highestDice = 0;
  void Run(const std::vector<Seat*>& players, Callback<void(Seat&)> determined) override {
    FirstPlayerDeterminationRule::Run(players, std::move(determined));
    currentPlayers = players;
    highestDice = 0;
  }
};

// All rules of one match. The match logic has them made, and the step generator plays by them.
struct MatchRules {
  // The settings of the game mode, or those that the players have chosen. A rule that is just one of these values has no class: read it
  // here.
  std::shared_ptr<const LudoGameLogicSetup> Setup;
  std::shared_ptr<ludo::PredeployedTokensRule> PredeployedTokensRule;
  std::shared_ptr<ludo::DiceInitializationRule> DiceInitializationRule;
  std::shared_ptr<ludo::RerollAfterSixRule> RerollAfterSixRule;
  std::shared_ptr<ludo::DiceAutorollRule> DiceAutorollRule;
  std::shared_ptr<ludo::FirstPlayerDeterminationRule> FirstPlayerDeterminationRule;
  std::shared_ptr<ludo::TurnPlayRule> TurnPlayRule;
  std::shared_ptr<ludo::GameFinishRule> GameFinishRule;
  std::shared_ptr<ludo::TokenPathDeterminationRule> TokenPathDeterminationRule;
  std::shared_ptr<ludo::CaptureRewardRule> CaptureRewardRule;
  std::shared_ptr<ludo::SafeSpotsRule> SafeSpotsRule;
  std::shared_ptr<ludo::ArrowsRule> ArrowsRule;
  std::shared_ptr<ludo::TileRespawnRule> TileRespawnRule;
  // In the order in which they lay their tiles.
  DataList<FunctionalTilesRule> FunctionalTilesRules;
};

}  // namespace ludo
