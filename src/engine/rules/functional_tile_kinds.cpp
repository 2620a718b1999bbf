/*
 * Defines what sets the single kinds of functional tile apart: their type, their content and, for
 * rewards, their place at the start of a match. Reward tiles first try GetStartingTile while the
 * board is being laid, then fall back on the general search of FunctionalTilesRule. The chosen
 * place later goes to CreateFunctionalTileData, which draws a rocket's distance or a board reward
 * at random. Init has to run before each match, as it replaces the reward data and the tile limit
 * of the previous one.
 */
#include "engine/rules/functional_tile_kinds.h"

#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/records/rooms.h"
#include "engine/providers.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

using TilePtr = std::shared_ptr<TileData>;

// Tiles are counted from a seat's start tile, which is 0.
constexpr int firstThrowReach = 6;
// Index 6 is the seventh tile of the part, exactly a throw of six away from the start tile.
constexpr int trainingRewardSlot = 0, trainingRewardTile = 6;

}  // namespace

BoardTileActionType RocketTilesRule::FunctionalType() const { return BoardTileActionType::Rocket; }
BoardTileActionType GoldenDiceRule::FunctionalType() const { return BoardTileActionType::GoldenDice; }
BoardTileActionType SilverDiceRule::FunctionalType() const { return BoardTileActionType::SilverDice; }
BoardTileActionType RainbowDiceRule::FunctionalType() const { return BoardTileActionType::RainbowDice; }
BoardTileActionType BoardRewardRule::FunctionalType() const { return BoardTileActionType::BoardReward; }
BoardTileActionType LeaderboardRewardRule::FunctionalType() const { return BoardTileActionType::LeaderboardReward; }

// --- bonuses ---

void RocketTilesRule::SetMoveCountRange(int newMinMoveCount, int newMaxMoveCount) {
  minMoveCount = newMinMoveCount;
  maxMoveCount = newMaxMoveCount;
}

std::shared_ptr<DynamicTileData> RocketTilesRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType) {
  // The upper bound of the draw is exclusive, so the + 1 lets the maximum occur: limits of 2 and 5
  // give 2, 3, 4 or 5.
  return std::make_shared<DynamicTileData>(positionId, tileType, FunctionalType(), Random::Int(minMoveCount, maxMoveCount + 1));
}

// --- rewards ---

bool RewardTilesRule::CheckTileCanBeGanarated(int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) const {
  // At the start the remaining count doesn't matter, but the limit on the board still does. With a
  // limit of 4 and none remaining, a fourth tile is allowed at the start and refused later.
  return functionalTilesCountOnBoard < maxTilesCount && (remainingFunctionalTilesCount > 0 || initial);
}

TilePtr RewardTilesRule::GetNextFunctionalTile(const std::vector<int>& slots, const std::vector<std::shared_ptr<TokenData>>& tokens,
                                               const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                               const std::vector<std::shared_ptr<DynamicTileData>>& functionalTilesOnBoard,
                                               int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) {
  // The limit is checked here because GetStartingTile doesn't look at it. If that finds no place,
  // the general search below still may.
  if (initial && CheckTileCanBeGanarated(functionalTilesCountOnBoard, remainingFunctionalTilesCount, initial))
    if (TilePtr tile = GetStartingTile(slots, busyTiles, functionalTilesCountOnBoard)) return tile;
  return FunctionalTilesRule::GetNextFunctionalTile(slots, tokens, busyTiles, functionalTilesOnBoard, functionalTilesCountOnBoard,
                                                    remainingFunctionalTilesCount, initial);
}

// The first tiles, one for each seat, lie within reach of a first throw, the others further on. Seats with the most free tiles come first.
TilePtr RewardTilesRule::GetStartingTile(const std::vector<int>& slots, const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                         int functionalTilesCountOnBoard) const {
  // The first reward of a training match has a fixed place, which needs a part of at least seven
  // tiles. If that tile is taken, the usual draw follows.
  if (functionalTilesCountOnBoard == 0 && gameInfoProvider && gameInfoProvider->IsTrainingMatch()) {
    const TilePtr& tile = pathDeterminationRule->GetPlayerPartNormalTiles(trainingRewardSlot)[trainingRewardTile];
    if (CheckTileIsFree(*tile, busyTiles)) return tile;
  }

  // With 4 seats, the counts 0 to 3 lead to near tiles and the counts from 4 on to further ones.
  const bool isReachable = functionalTilesCountOnBoard < static_cast<int>(slots.size());
  std::vector<std::vector<TilePtr>> candidates;
  for (int slot : slots) {
    const TileSpan part = pathDeterminationRule->GetPlayerPartNormalTiles(slot);
    // The start tile counts too, so the near stretch is tiles 0 to 6 and the rest begins at 7. The
    // minimum keeps both spans valid for a shorter part.
    const size_t reach = std::min<size_t>(firstThrowReach + 1, part.size());
    std::vector<TilePtr> freeTiles;
    for (const TilePtr& tile : isReachable ? part.first(reach) : part.subspan(reach))
      if (CheckTileIsFree(*tile, busyTiles)) freeTiles.push_back(tile);
    // The candidates are always lists of equal length, the longest so far. For seats with 5, 7 and
    // 7 free tiles, the 5 is kept at first, then cleared by the first 7, which the second 7 joins.
    // Skipping empty lists also ensures that the pick below has something to choose from.
    if (freeTiles.empty() || (!candidates.empty() && freeTiles.size() < candidates.front().size())) continue;
    if (!candidates.empty() && freeTiles.size() > candidates.front().size()) candidates.clear();
    candidates.push_back(std::move(freeTiles));
  }
  // The seat is drawn first, then one of its tiles. A tile already laid and listed as busy lowers
  // its seat's number, which steers the next one to another seat.
  return candidates.empty() ? nullptr : Random::Pick(Random::Pick(candidates));
}

void BoardRewardRule::Init(std::shared_ptr<const GameboardRewardsData> rewards, IGameInfoProvider* gameInfo) {
  gameboardRewardsData = std::move(rewards);
  gameInfoProvider = gameInfo;
  // Without reward data the limit is 0, so no place is given out for this kind.
  FunctionalTilesRule::Init(gameboardRewardsData ? gameboardRewardsData->initialSpawnCount : 0);
}

RewardType BoardRewardRule::DrawRewardType() const {
  if (!gameboardRewardsData) return RewardType::None;
  int sum = 0;
  for (const auto& reward : gameboardRewardsData->GameBoardRewards) sum += reward->Weight;
  // A reward's chance is its share of the total weight. With weights 50, 30 and 20, a draw of 60
  // passes the first (50) and stops at the second (80).
  const float draw = Random::Float(0, static_cast<float>(sum));
  int passed = 0;
  for (const auto& reward : gameboardRewardsData->GameBoardRewards)
    if (passed += reward->Weight; static_cast<float>(passed) >= draw) return reward->RewardType;
  // Reached when the list is empty.
  return RewardType::None;
}

std::shared_ptr<DynamicTileData> BoardRewardRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType) {
  return CreateFunctionalTileData(positionId, tileType, DrawRewardType());
}

std::shared_ptr<DynamicTileData> BoardRewardRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType,
                                                                           RewardType rewardType) {
  // The 0 stands where a rocket has its move count; the content of this tile is the reward type.
  return std::make_shared<BoardRewardData>(positionId, tileType, FunctionalType(), 0, rewardType);
}

void LeaderboardRewardRule::Init(std::shared_ptr<const LeaderboardObjectiveData> objective, IGameInfoProvider* gameInfo) {
  leaderboardObjectiveData = std::move(objective);
  gameInfoProvider = gameInfo;
  FunctionalTilesRule::Init(leaderboardObjectiveData ? leaderboardObjectiveData->InitialSpawnCount : 0);
}

TilePtr LeaderboardRewardRule::GetNextFunctionalTile(const std::vector<int>& slots, const std::vector<std::shared_ptr<TokenData>>& tokens,
                                                     const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                     const std::vector<std::shared_ptr<DynamicTileData>>& functionalTilesOnBoard,
                                                     int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) {
  // Covers the start as well as later additions, since both go through this method.
  if (!leaderboardObjectiveData) return nullptr;
  return RewardTilesRule::GetNextFunctionalTile(slots, tokens, busyTiles, functionalTilesOnBoard, functionalTilesCountOnBoard,
                                                remainingFunctionalTilesCount, initial);
}

std::shared_ptr<DynamicTileData> LeaderboardRewardRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType) {
  // The general search gives no place without an objective, but a direct call can still get here,
  // and it must not read through the null pointer.
  return CreateFunctionalTileData(positionId, tileType,
                                  leaderboardObjectiveData ? leaderboardObjectiveData->Objective : EObjectiveType::None);
}

std::shared_ptr<DynamicTileData> LeaderboardRewardRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType,
                                                                                 EObjectiveType objectiveType) {
  return std::make_shared<LeaderboardRewardTileData>(positionId, tileType, FunctionalType(), 0, objectiveType);
}

}  // namespace ludo
