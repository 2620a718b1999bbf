/*
 * Answers questions about a tile from lists that the constructor has read from the room. For each
 * enemy token it also stores the tiles within one die's reach, so the danger checks only search
 * these lists. The reach of the human's tokens is added when `CanBotBeAheadRealPlayer` first needs
 * it.
 */
#include "engine/generator/board_outlook.h"

#include <algorithm>

#include "data/enums/match.h"

namespace ludo {

static bool Contains(TileSpan tiles, const BaseTileData& sought) {
  return std::ranges::any_of(tiles, [&](const auto& tile) { return tile->IsSamePlace(sought); });
}

// Keeps references to its arguments, so they have to outlive the outlook. Each enemy's reach
// follows the path of that enemy's own seat, not the path of the turn holder.
BoardOutlook::BoardOutlook(IRoomState& room, IPlayerStateProvider& seats, const TokenPathDeterminationRule& paths, int turnHolderSlot)
    : room(room),
      seats(seats),
      paths(paths),
      turnHolderSlot(turnHolderSlot),
      tokens(room.GetAllTokens()),
      dynamicTiles(room.GetAllDynamicTiles()),
      enemies(seats.GetEnemyTokensOnBoard(turnHolderSlot)) {
  enemyReach.reserve(enemies.size());
  for (const auto& enemy : enemies) enemyReach.push_back(GetReach(enemy->PlayerSlotIndex, *enemy));
}

TileSpan BoardOutlook::GetReach(int playerSlotIndex, const BaseTileData& tile) const {
  return paths.GetMovePath(playerSlotIndex, tile.PositionId, tile.TileType, 6);
}

bool BoardOutlook::AnyReaches(const std::vector<TileSpan>& reaches, const TileData& tile) const {
  return std::ranges::any_of(reaches, [&](TileSpan reach) { return Contains(reach, tile); });
}

// A lone opponent is returned, a lone own token is not. The pointer stays valid as long as this
// outlook, which shares ownership of the token.
const TokenData* BoardOutlook::CheckCaptureToken(const TileData* tile) const {
  if (!tile || tile->IsSafe) return nullptr;
  const TokenData* found = nullptr;
  for (const auto& token : tokens) {
    if (!token->IsSamePlace(*tile)) continue;
    if (found) return nullptr;  // two tokens on one tile protect each other
    found = token.get();
  }
  return found && found->PlayerSlotIndex != turnHolderSlot ? found : nullptr;
}

// Asks about a token that has yet to arrive. One own token or two tokens of anybody are enough; a
// lone opponent is not, because it would be captured.
bool BoardOutlook::CanFormStack(const TileData* tile) const {
  if (!tile) return false;
  int count = 0;
  bool hasOwn = false;
  for (const auto& token : tokens) {
    if (!token->IsSamePlace(*tile)) continue;
    count++;
    hasOwn = hasOwn || token->PlayerSlotIndex == turnHolderSlot;
  }
  return count > 1 || hasOwn;
}

const DynamicTileData* BoardOutlook::GetDynamicTileFromTile(const TileData* tile) const {
  if (!tile) return nullptr;
  auto found = std::ranges::find_if(dynamicTiles, [&](const auto& dynamicTile) { return dynamicTile->IsSamePlace(*tile); });
  return found == dynamicTiles.end() ? nullptr : found->get();
}

// Here the token already stands on the tile and is counted itself, so a stack needs more than one.
bool BoardOutlook::SafeOrStack(const TileData& tile) const {
  return tile.TileType == ETokenHolderType::Yard || tile.IsSafe ||
         std::ranges::count_if(tokens, [&](const auto& token) { return token->IsSamePlace(tile); }) > 1;
}

bool BoardOutlook::CanBeCaptured(const TileData* tile) const { return tile && AnyReaches(enemyReach, *tile); }

// The enemies' reach finds those behind the tile. An enemy three steps ahead doesn't reach back,
// so the turn holder's own path from the tile is searched too.
bool BoardOutlook::CanBeNearToEnemy(const TileData* tile) const {
  if (!tile) return false;
  if (AnyReaches(enemyReach, *tile)) return true;
  const TileSpan ahead = GetReach(turnHolderSlot, *tile);
  return std::ranges::any_of(enemies, [&](const auto& enemy) { return Contains(ahead, *enemy); });
}

bool BoardOutlook::CanBotBeAheadRealPlayer(int playerSlotIndex, const TileData* tile) {
  if (!tile) return false;
  const auto isBot = [&](int slot) {
    const auto seat = seats.GetPlayerStatic(slot);
    return seat && seat->IsBot;
  };
  // The list is created even when no human is found. It then stays empty, and later calls don't
  // search the seats again.
  if (!humanReach) {
    humanReach.emplace();
    const std::vector<int> active = room.GetActivePlayersSlotsIndices();
    const auto human = std::ranges::find_if_not(active, isBot);
    if (human != active.end())
      for (const auto& token : seats.GetPlayerTokens(*human)) humanReach->push_back(GetReach(*human, *token));
  }
  return AnyReaches(*humanReach, *tile) && isBot(playerSlotIndex);
}

}  // namespace ludo
