/*
 * Answers questions about tokens, tiles and moves from vectors held in memory. The lookups of
 * tokens by seat or place share one linear filter, while questions about paths go to `paths`,
 * which must be set beforehand. Returned lists are new, but they hold the same records as the
 * room, so changing a token through a result changes the room too.
 */
#include "game/generator/room_in_memory.h"
#include "data/enums/match.h"

#include <algorithm>

namespace ludo {

// The template is defined in this source file, so only code in here can use it with new
// conditions.
template <class Condition>
std::vector<std::shared_ptr<TokenData>> RoomInMemory::TokensWhere(Condition condition) {
  std::vector<std::shared_ptr<TokenData>> found;
  std::ranges::copy_if(tokens, std::back_inserter(found), [&](const auto& token) { return condition(*token); });
  return found;
}

// Ids repeat from seat to seat, so the slot is needed as well. Returns null if nothing matches.
std::shared_ptr<TokenData> RoomInMemory::GetPlayerToken(int slot, int tokenId) {
  auto found = TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex == slot && t.Id == tokenId; });
  return found.empty() ? nullptr : found.front();
}
// If several tokens of the seat share the tile, the first in the order of `tokens` is returned.
std::shared_ptr<TokenData> RoomInMemory::GetPlayerTokenInTile(int slot, int positionId, ETokenHolderType type) {
  auto found = TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex == slot && t.IsSamePlace({positionId, type}); });
  return found.empty() ? nullptr : found.front();
}
std::vector<std::shared_ptr<TokenData>> RoomInMemory::GetPlayerTokens(int slot) {
  return TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex == slot; });
}
std::vector<std::shared_ptr<TokenData>> RoomInMemory::GetPlayerTokensInHome(int slot) {
  return TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex == slot && t.TileType == ETokenHolderType::Home; });
}
std::vector<std::shared_ptr<TokenData>> RoomInMemory::GetPlayerTokensInYard(int slot) {
  return TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex == slot && t.TileType == ETokenHolderType::Yard; });
}
// Only the yard is left out, so tokens in the finish column or at home are included.
std::vector<std::shared_ptr<TokenData>> RoomInMemory::GetEnemyTokensOnBoard(int slot) {
  return TokensWhere([&](const TokenData& t) { return t.PlayerSlotIndex != slot && t.TileType != ETokenHolderType::Yard; });
}
std::vector<std::shared_ptr<TokenData>> RoomInMemory::GetTokensInTile(int positionId, ETokenHolderType type) {
  return TokensWhere([&](const TokenData& t) { return t.IsSamePlace({positionId, type}); });
}

// Holds one entry for each token and dynamic tile, including tokens in the yard or at home, so the
// same place can occur several times.
std::vector<std::shared_ptr<BaseTileData>> RoomInMemory::GetAllBusyTiles() {
  std::vector<std::shared_ptr<BaseTileData>> busy(tokens.begin(), tokens.end());
  busy.insert(busy.end(), dynamicTiles.begin(), dynamicTiles.end());
  return busy;
}
std::vector<std::shared_ptr<DynamicTileData>> RoomInMemory::GetDynamicTilesByType(BoardTileActionType type) {
  // Filters a copy of the list, because erasing from `dynamicTiles` itself would remove tiles from
  // the board.
  auto found = dynamicTiles;
  std::erase_if(found, [&](const auto& tile) { return tile->Type != type; });
  return found;
}

std::shared_ptr<TileData> RoomInMemory::GetTileById(int positionId, ETokenHolderType type, int offset) {
  return paths->GetTileDataByPosition(positionId, type, offset);
}

PlayableTiles RoomInMemory::GetAvailableTilesToPlay() {
  PlayableTiles tiles;
  for (const auto& token : GetPlayerTokens(turnHolder->PlayerSlotIndex)) {
    std::vector<int> values;
    for (const auto& die : turnHolder->UnusedDices) {
      const bool isInYard = token->TileType == ETokenHolderType::Yard;
      // Only a 6 leads out of the yard, and this is decided here without asking `paths`.
      const bool canMove = isInYard ? die->Value == 6 : paths->CheckCanMoveBy(token->PlayerSlotIndex, *token, die->Value);
      // Equal dice are listed once, so {6, 6} gives a token the single value 6.
      if (canMove && std::ranges::find(values, die->Value) == values.end()) values.push_back(die->Value);
    }
    // Tokens that no die can move get no entry, so an empty map means that the seat can't move.
    if (!values.empty()) tiles[paths->GetTileDataByPosition(token->PositionId, token->TileType)] = values;
  }
  return tiles;
}

std::shared_ptr<TileData> RoomInMemory::GetResultTile(int slot, const TileData& tile, int die) {
  return paths->GetResultTile(slot, tile, die);
}

std::vector<std::shared_ptr<TileData>> RoomInMemory::GetMovePath(int slot, int id, ETokenHolderType type, int resultId,
                                                                 ETokenHolderType resultType) {
  const TileSpan path = paths->GetMovePath(slot, id, type, resultId, resultType);
  // The copied list doesn't depend on the span, so it stays usable when the rules are made again.
  return {path.begin(), path.end()};
}

}  // namespace ludo
