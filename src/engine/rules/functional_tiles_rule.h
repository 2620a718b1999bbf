#pragma once

#include <memory>
#include <vector>

#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// The rules for one kind of functional tile, which a token collects when it ends its move there: how many may lie on the board, where the
// next one goes, and what it contains. The same rule objects serve all matches while the app runs, and are set up anew for each.
struct FunctionalTilesRule : Rule {
  static constexpr int MaxDistanceFromToken = 6;  // a new tile lies at most this far ahead of a token, if there is room

  std::shared_ptr<TokenPathDeterminationRule> pathDeterminationRule;

  virtual BoardTileActionType FunctionalType() const = 0;

  void Init(int newMaxTilesCount) { maxTilesCount = newMaxTilesCount; }
  void InitRules(std::shared_ptr<TokenPathDeterminationRule> rule) { pathDeterminationRule = std::move(rule); }

  // The place for the next tile; null when no place is free or no further tile is allowed. `allFunctionalTilesOnBoard` are only the tiles
  // that are being added together with this one, `remainingFunctionalTilesCount` is how many may still be added after the start, and
  // `initial` says that the board is being laid for the start.
  virtual std::shared_ptr<TileData> GetNextFunctionalTile(const std::vector<int>& activePlayersSlotIndices,
                                                          const std::vector<std::shared_ptr<TokenData>>& activePlayersTokens,
                                                          const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                          const std::vector<std::shared_ptr<DynamicTileData>>& allFunctionalTilesOnBoard,
                                                          int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial);
  // Whether one more tile is allowed.
  virtual bool CheckTileCanBeGanarated(int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) const;
  // The record to publish for a tile of this kind. Chance decides here, once for all players, what the tile gives.
  virtual std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType);
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(const TileData& tile) {
    return CreateFunctionalTileData(tile.PositionId, tile.TileType);
  }
  // A tile is free if it lies on the track, isn't a safe one, and holds neither a token nor a functional tile.
  static bool CheckTileIsFree(const TileData& tile, const std::vector<std::shared_ptr<BaseTileData>>& busyTiles);

 protected:
  int maxTilesCount = 0;
};

}  // namespace ludo
