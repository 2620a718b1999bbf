#pragma once

#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// The path of matches with blocked homes: until a seat has captured a token, its tokens go round and round.
struct TokenPathCaptureToHomeRule : TokenPathDeterminationRule {
  using TokenPathDeterminationRule::GetMovePath;
  using TokenPathDeterminationRule::GetResultTile;
  const std::shared_ptr<TileData>& GetResultTile(int playerSlotIndex, int positionId, ETokenHolderType tileType,
                                                 int diceValue) const override;
  bool CheckMoveBy(int playerSlotIndex, const TokenData& token, int tilesCount) const override;
  TileSpan GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                       ETokenHolderType resultTileType) const override;
  TileSpan GetPlayerPath(int playerSlotIndex) const override;

 private:
  bool IsHomeOpen(int playerSlotIndex) const;
};

}  // namespace ludo
