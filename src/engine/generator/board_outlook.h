#pragma once

#include <optional>

#include "engine/providers.h"
#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// Tells what a tile means to the seat whose turn it is: whether a token could capture there, be captured, or be safe. One decision asks
// hundreds of such questions, so the constructor reads the room once: make a new outlook after every change of the room. The answer for a
// null tile is no.
class BoardOutlook {
 public:
  BoardOutlook(IRoomState& room, IPlayerStateProvider& seats, const TokenPathDeterminationRule& paths, int turnHolderSlot);

  // The token that a move to this tile would capture.
  const TokenData* CheckCaptureToken(const TileData* tile) const;
  // Whether a token that moves there would join other tokens, and so be protected.
  bool CanFormStack(const TileData* tile) const;
  const DynamicTileData* GetDynamicTileFromTile(const TileData* tile) const;
  // Whether a token that stands there is protected.
  bool SafeOrStack(const TileData& tile) const;
  // Whether an opponent could land there with one die.
  bool CanBeCaptured(const TileData* tile) const;
  // Whether an opponent is up to six steps behind or ahead.
  bool CanBeNearToEnemy(const TileData* tile) const;
  // Whether this seat is a bot's, and the first human at the board could capture a token there with one die.
  bool CanBotBeAheadRealPlayer(int playerSlotIndex, const TileData* tile);

 private:
  // The six tiles ahead of a token of this seat that stands on `tile`.
  TileSpan GetReach(int playerSlotIndex, const BaseTileData& tile) const;
  bool AnyReaches(const std::vector<TileSpan>& reaches, const TileData& tile) const;

  IRoomState& room;
  IPlayerStateProvider& seats;
  const TokenPathDeterminationRule& paths;
  int turnHolderSlot;
  std::vector<std::shared_ptr<TokenData>> tokens;
  std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles;
  std::vector<std::shared_ptr<TokenData>> enemies;
  std::vector<TileSpan> enemyReach;
  std::optional<std::vector<TileSpan>> humanReach;  // computed at the first use
};

}  // namespace ludo
