/*
 * Finds the place for the next functional tile and creates its plain record. GetNextFunctionalTile
 * first asks whether one more is allowed, then prefers a free tile shortly ahead of a token, and
 * only if there is none looks at the whole track for the spot furthest from other functional
 * tiles. InitRules must have supplied the path rule before that, and Init the limit, which is 0
 * until then. Derived kinds change single steps by overriding them.
 */
#include "engine/rules/functional_tiles_rule.h"

#include <algorithm>

#include "data/enums/match.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

using TilePtr = std::shared_ptr<TileData>;

// The free tiles that lie furthest from the nearest functional tile, in either direction around the board. Both lists are indices into a
// track of `length` tiles, in ascending order.
std::vector<int> FurthestTiles(const std::vector<int>& freeTiles, const std::vector<int>& functionalTiles, int length) {
  std::vector<int> furthest;
  int best = -1;
  for (int tile : freeTiles) {
    // The list must not be empty, as its front and back are read below. A free tile is never in
    // it, so the neighbours found lie strictly ahead and behind.
    const auto next = std::upper_bound(functionalTiles.begin(), functionalTiles.end(), tile);
    // Past the last functional tile the distance runs on over the end of the track. With a length
    // of 10 and functional tiles at 2 and 7, tile 9 has 2 + 10 - 9 = 3 ahead and 9 - 7 = 2 behind,
    // so its score is 2.
    const int ahead = next == functionalTiles.end() ? functionalTiles.front() + length - tile : *next - tile;
    const int behind = next == functionalTiles.begin() ? length + tile - functionalTiles.back() : tile - *std::prev(next);
    const int score = std::min(ahead, behind);
    // Equal scores are kept together, so that chance can decide among them. Starting from -1, the
    // first tile is always taken.
    if (score < best) continue;
    if (score > best) furthest.clear();
    best = score;
    furthest.push_back(tile);
  }
  return furthest;
}

}  // namespace

bool FunctionalTilesRule::CheckTileCanBeGanarated(int functionalTilesCountOnBoard, int /*remaining*/, bool /*initial*/) const {
  return functionalTilesCountOnBoard < maxTilesCount;
}

bool FunctionalTilesRule::CheckTileIsFree(const TileData& tile, const std::vector<std::shared_ptr<BaseTileData>>& busyTiles) {
  if (tile.TileType != ETokenHolderType::Normal || tile.IsSafe) return false;
  return std::none_of(busyTiles.begin(), busyTiles.end(), [&](const auto& busy) { return busy->IsSamePlace(tile); });
}

TilePtr FunctionalTilesRule::GetNextFunctionalTile(const std::vector<int>&, const std::vector<std::shared_ptr<TokenData>>& tokens,
                                                   const std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                   const std::vector<std::shared_ptr<DynamicTileData>>& functionalTilesOnBoard,
                                                   int functionalTilesCountOnBoard, int remainingFunctionalTilesCount, bool initial) {
  // This call is virtual, so the stricter limit of the reward tiles applies here too.
  if (!CheckTileCanBeGanarated(functionalTilesCountOnBoard, remainingFunctionalTilesCount, initial)) return nullptr;

  std::vector<TilePtr> nearTokens;
  for (const auto& token : tokens) {
    if (token->TileType == ETokenHolderType::Yard) continue;
    // Tiles of a home can be on the path, but the check for a free tile rejects them. The search
    // in nearTokens keeps a tile ahead of two tokens from getting a double chance.
    for (const TilePtr& tile :
         pathDeterminationRule->GetMovePath(token->PlayerSlotIndex, token->PositionId, token->TileType, MaxDistanceFromToken))
      if (CheckTileIsFree(*tile, busyTiles) && std::find(nearTokens.begin(), nearTokens.end(), tile) == nearTokens.end())
        nearTokens.push_back(tile);
  }
  if (!nearTokens.empty()) return Random::Pick(nearTokens);

  const TileSpan track = pathDeterminationRule->GetAllNormalTiles();
  std::vector<int> freeTiles, functionalTiles;
  for (size_t i = 0; i < track.size(); i++) {
    // Being free is tested first, so a functional tile counts as a landmark only if busyTiles
    // lists it too.
    if (CheckTileIsFree(*track[i], busyTiles))
      freeTiles.push_back(static_cast<int>(i));
    else if (std::any_of(functionalTilesOnBoard.begin(), functionalTilesOnBoard.end(),
                         [&](const auto& functional) { return functional->IsSamePlace(*track[i]); }))
      functionalTiles.push_back(static_cast<int>(i));
  }
  if (freeTiles.empty()) return nullptr;
  // Without a landmark there is no distance to measure, and each free tile is equally likely.
  if (!functionalTiles.empty()) freeTiles = FurthestTiles(freeTiles, functionalTiles, static_cast<int>(track.size()));
  return track[static_cast<size_t>(Random::Pick(freeTiles))];
}

std::shared_ptr<DynamicTileData> FunctionalTilesRule::CreateFunctionalTileData(int positionId, ETokenHolderType tileType) {
  // The 0 means no move count; kinds with content of their own override this method.
  return std::make_shared<DynamicTileData>(positionId, tileType, FunctionalType(), 0);
}

}  // namespace ludo
