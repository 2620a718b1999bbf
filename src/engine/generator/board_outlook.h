#pragma once

#include <optional>

#include "engine/providers.h"
#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// What the places of the board mean to the seat whose turn it is: prey, danger, shelter. One decision asks hundreds of such questions, so
// the outlook looks at the room once and must be made anew after every change. Questions about no tile are answered with no.
class BoardOutlook {
 public:
  BoardOutlook(IRoomState& room, IPlayerStateProvider& seats, const TokenPathDeterminationRule& paths, int turnHolderSlot);

  // The token that a move to this tile would capture.
  const TokenData* CheckCaptureToken(const TileData* tile) const;
  // Whether a token moved there would not stand alone.
  bool CanFormStack(const TileData* tile) const;
  const DynamicTileData* GetDynamicTileFromTile(const TileData* tile) const;
  // Whether a token that stands there is protected.
  bool SafeOrStack(const TileData& tile) const;
  // Whether an opponent could land there with one die.
  bool CanBeCaptured(const TileData* tile) const;
  // Whether an opponent is up to six steps behind or ahead.
  bool CanBeNearToEnemy(const TileData* tile) const;
  // Whether a token of this seat, a bot's, would offer itself there to the first human at the board.
  bool CanBotBeAheadRealPlayer(int playerSlotIndex, const TileData* tile);

 private:
  // The next six tiles of a token, or of one that would stand on `tile`.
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
  std::optional<std::vector<TileSpan>> humanReach;  // looked up when it is first asked for
};

}  // namespace ludo
