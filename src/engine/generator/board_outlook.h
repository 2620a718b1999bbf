#pragma once

#include <optional>

#include "engine/providers.h"

namespace ludo {

struct TokenPathDeterminationRule;

// What the places of the board mean to the seat whose turn it is: prey, danger, shelter. One decision asks hundreds of such questions, so
// the outlook looks at the room once and must be made anew after every change. Questions about no tile are answered with no.
class BoardOutlook {
 public:
  BoardOutlook(IRoomState& room, IPlayerStateProvider& seats, TokenPathDeterminationRule& paths, int turnHolderSlot);

  // The token that a move to this tile would capture.
  const TokenData* CheckCaptureToken(const TileData* tile) const;
  // Whether a token moved there would not stand alone.
  bool CanFormStack(const TileData* tile) const;
  const DynamicTileData* GetDynamicTileFromTile(const TileData* tile) const;
  // Whether a token that stands there is protected.
  bool SafeOrStack(const TileData& tile) const;
  // Whether an opponent could land there with one die.
  bool CanBeCaptured(const TileData* tile);
  // Whether an opponent is up to six steps behind or ahead.
  bool CanBeNearToEnemy(const TileData* tile);
  // Whether a token of this seat, a bot's, would offer itself there to the first human at the board.
  bool CanBotBeAheadRealPlayer(int playerSlotIndex, const TileData* tile);

 private:
  using Tiles = std::vector<std::shared_ptr<TileData>>;
  // The next six tiles of each of these tokens.
  Tiles GetReach(const std::vector<std::shared_ptr<TokenData>>& reaching) const;

  IRoomState& room;
  IPlayerStateProvider& seats;
  TokenPathDeterminationRule& paths;
  int turnHolderSlot;
  std::vector<std::shared_ptr<TokenData>> tokens;
  std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles;
  std::optional<Tiles> enemyReach, humanReach;
};

}  // namespace ludo
