#pragma once

#include "engine/rules/functional_tiles_rule.h"

namespace ludo {

class IGameInfoProvider;
struct GameboardRewardsData;
struct LeaderboardObjectiveData;
enum class EObjectiveType;
enum class RewardType;

// A tile that carries a token some tiles further.
struct RocketTilesRule : FunctionalTilesRule {
  BoardTileActionType FunctionalType() const override;
  // Sets how many tiles a rocket can carry a token, both limits included.
  void SetMoveCountRange(int minMoveCount, int maxMoveCount);
  using FunctionalTilesRule::CreateFunctionalTileData;
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType) override;

 private:
  int minMoveCount = 0, maxMoveCount = 0;
};

struct GoldenDiceRule : FunctionalTilesRule {
  BoardTileActionType FunctionalType() const override;
};

// A tile that gives one more throw.
struct SilverDiceRule : FunctionalTilesRule {
  BoardTileActionType FunctionalType() const override;
};

struct RainbowDiceRule : FunctionalTilesRule {
  BoardTileActionType FunctionalType() const override;
};

// Tiles with rewards that the player keeps after the match. A match starts with some of them, the first within reach of a first throw. Only
// a limited number is added later.
struct RewardTilesRule : FunctionalTilesRule {
  bool CheckTileCanBeGanarated(int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) const override;
  std::shared_ptr<TileData> GetNextFunctionalTile(const std::vector<int>& activePlayersSlotIndices,
                                                  const std::vector<std::shared_ptr<TokenData>>& activePlayersTokens,
                                                  const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                  const std::vector<std::shared_ptr<DynamicTileData>>& allFunctionalTilesOnBoard,
                                                  int functionalTilesCountOnBoard, int remainingFunctionalTilesCount,
                                                  bool initial) override;

 protected:
  std::shared_ptr<TileData> GetStartingTile(const std::vector<int>& activePlayersSlotIndices,
                                            const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                            int functionalTilesCountOnBoard) const;

  IGameInfoProvider* gameInfoProvider = nullptr;
};

// Tiles with coins, gems or experience.
struct BoardRewardRule : RewardTilesRule {
  BoardTileActionType FunctionalType() const override;
  void Init(std::shared_ptr<const GameboardRewardsData> rewards, IGameInfoProvider* gameInfo);
  using FunctionalTilesRule::CreateFunctionalTileData;
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType) override;
  // A tile with this reward, for the tutorial's script.
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType, RewardType rewardType);

 private:
  RewardType DrawRewardType() const;
  std::shared_ptr<const GameboardRewardsData> gameboardRewardsData;
};

// Tiles with items of the weekly race.
struct LeaderboardRewardRule : RewardTilesRule {
  BoardTileActionType FunctionalType() const override;
  void Init(std::shared_ptr<const LeaderboardObjectiveData> objective, IGameInfoProvider* gameInfo);
  std::shared_ptr<TileData> GetNextFunctionalTile(const std::vector<int>& activePlayersSlotIndices,
                                                  const std::vector<std::shared_ptr<TokenData>>& activePlayersTokens,
                                                  const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                  const std::vector<std::shared_ptr<DynamicTileData>>& allFunctionalTilesOnBoard,
                                                  int functionalTilesCountOnBoard, int remainingFunctionalTilesCount,
                                                  bool initial) override;
  using FunctionalTilesRule::CreateFunctionalTileData;
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType) override;
  std::shared_ptr<DynamicTileData> CreateFunctionalTileData(int positionId, ETokenHolderType tileType, EObjectiveType objectiveType);

 private:
  std::shared_ptr<const LeaderboardObjectiveData> leaderboardObjectiveData;
};

}  // namespace ludo
