#pragma once

#include <memory>
#include <vector>

#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// One kind of functional tile, which a token collects by ending its move there: how many may lie on the board, where the next one goes, and
// how it is put on the board and taken off. The step generator asks where, the match logic shows what was published. These rules serve
// every match of the run and are set up anew for each.
struct FunctionalTilesRule : Rule {
  static constexpr int MaxDistanceFromToken = 6;  // how many tiles ahead of a token are looked at first

  std::shared_ptr<TokenPathDeterminationRule> pathDeterminationRule;

  virtual BoardTileActionType FunctionalType() const = 0;

  void Init(int newMaxTilesCount) { maxTilesCount = newMaxTilesCount; }
  void InitRules(std::shared_ptr<TokenPathDeterminationRule> rule) { pathDeterminationRule = std::move(rule); }

  // The place for the next tile; none when there is none or no more may come. `allFunctionalTilesOnBoard` are those that the same pass has
  // placed, `remainingFunctionalTilesCount` may still come after the start, `initial` says that the board is being set up.
  virtual std::shared_ptr<TileData> GetNextFunctionalTile(const std::vector<int>& activePlayersSlotIndices,
                                                          const std::vector<std::shared_ptr<TokenData>>& activePlayersTokens,
                                                          const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                          const std::vector<std::shared_ptr<DynamicTileData>>& allFunctionalTilesOnBoard,
                                                          int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial);
  // Whether one more may come.
  virtual bool CheckTileCanBeGanarated(int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) const;
  // The record to publish for a tile of this kind. Chance decides here, once for all players, what the tile gives.
  virtual std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType);
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(const TileData& tile) {
    return CreateFunctionalTileData(tile.PositionId, tile.TileType);
  }
  // Only unsafe tiles of the track on which nothing stands or lies are free.
  static bool CheckTileIsFree(const TileData& tile, const std::vector<std::shared_ptr<BaseTileData>>& busyTiles);

 protected:
  int maxTilesCount = 0;
};

}  // namespace ludo
