/*
 * Decides whether a turn goes on with a throw or a move, when a seat has finished and which tiles
 * are safe. The rules work from their arguments and the few settings that Init stored, while the
 * two free functions read the global match start, config and profile. Of the questions answered
 * here, only those to GameFinishRule can change the rule's own state.
 */
#include "engine/rules/match_rules.h"

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/seats/seat.h"

namespace ludo {

ELudoMoveType TurnPlayEachRoll::GetMoveType(int rollDiceCount, int unspentDiceCount) const {
  // With one throw owed and one die unspent this gives TokenMove, where TurnPlayAfterAllRolls
  // gives DiceRoll.
  if (unspentDiceCount > 0) return ELudoMoveType::TokenMove;
  return rollDiceCount > 0 ? ELudoMoveType::DiceRoll : ELudoMoveType::NoMove;
}

ELudoMoveType TurnPlayAfterAllRolls::GetMoveType(int rollDiceCount, int unspentDiceCount) const {
  if (rollDiceCount > 0) return ELudoMoveType::DiceRoll;
  return unspentDiceCount > 0 ? ELudoMoveType::TokenMove : ELudoMoveType::NoMove;
}

bool GameFinishRule::CheckPlayerFinished(Seat& seat) { return CheckPlayerFinished(seat.TokensCount(), seat.InHomeTokensCount()); }

bool GameFinishRule::CheckPlayerFinished(int playerTokensCount, int playerInHomeTokensCount) {
  return GetLeftTokensCountToWin(playerTokensCount, playerInHomeTokensCount) <= 0;
}

int GameFinishRule::GetLeftTokensCountToWin(Seat& seat) { return GetLeftTokensCountToWin(seat.TokensCount(), seat.InHomeTokensCount()); }

int GameFinishRule::GetLeftTokensCountToWin(int playerTokensCount, int playerInHomeTokensCount) {
  // The goal is filled in once and kept, so later seats are measured against the same number. With
  // 4 tokens, 1 of them home, 3 are left.
  if (tokensInHomeToWin <= 0) tokensInHomeToWin = playerTokensCount;
  return tokensInHomeToWin - playerInHomeTokensCount;
}

bool HasSixesPenalty(bool isTutorialMatch) {
  const auto& start = GameData::GameStartData();
  // The cast gives null for any other kind of setup, and the global config decides then.
  const auto setup = start ? std::dynamic_pointer_cast<LudoGameLogicSetup>(start->logicSetup) : nullptr;
  return isTutorialMatch || !(setup ? setup->HasAutomaticDice() : DataManager::Instance()->configData->IsAutomaticDice);
}

bool IsPlayersFirstMatch() { return DataManager::Instance()->Profile().finishedMatchesCount == 0; }

std::vector<int> SafeSpotsRule::GetSafeSpots(int legTileCount) const {
  std::vector<int> spots{StartTileIndex};
  // For a leg of 6 tiles the second spot is 2 * 6 - 3 = 9, among 13 track tiles per part. Legs of
  // 3 tiles or fewer get only the start tile.
  if (legTileCount > MinLegTileCountForSafeSpots && !noSafeSpots) spots.push_back(2 * legTileCount - SafeSpotPositionFromMiddleTilesEnd);
  return spots;
}

void ArrowsRule::Init(const LudoGameLogicSetup& logicSetup) {
  WithArrows = logicSetup.withArrows;
  HasBlockers = logicSetup.hasBlockers;
}

void TileRespawnRule::Init(const LudoGameLogicSetup& logicSetup) { type = logicSetup.tileRespawnType; }

}  // namespace ludo
