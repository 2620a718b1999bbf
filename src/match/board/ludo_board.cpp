/*
 * Builds the board from its quarters and translates between the rules' numbers and the places on
 * the screen. Init lets each quarter generate its pieces, numbers them all and then colours them.
 * The numbering fills one list per holder type, quarter after quarter. GetTokenHolderById relies
 * on that order to turn a number by whole quarters, and SetSafeSpots for the rules' records goes
 * through the same lookup.
 */
#include "match/board/ludo_board.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "platform/base/errors.h"

namespace ludo {

BoardSettingsPtr Board::BoardSettings() const {
  const auto& start = GameData::GameStartData();
  // Without start data there are no rules to ask, so the regular settings apply.
  if (!start) return boardSettings;
  // The player's own rules can ask for the short board too. A game mode can do so only in a match on this device, because strangers always
  // play on the long board.
  const auto* rules = dynamic_cast<const LudoGameLogicSetup*>(start->logicSetup.get());
  const bool isOnThisDevice = start->gameType == EGameType::MultiplayerLocal || start->gameType == EGameType::VersusAI;
  // A match that is not on this device and has a game mode ignores the rules here. Without a game
  // mode, the rules decide there too. The tutorial is short in any case.
  const bool goesByRules = isOnThisDevice || !GameData::Match().gameMode;
  const bool isShort = start->gameType == EGameType::Tutorial || (goesByRules && rules && rules->BoardIsShort());
  return isShort ? tutorialShortBoardSettings : boardSettings;
}

// With legs of 6 tiles this gives 2 * 6 + 3 = 15. Before Init has stored its settings, the size
// comes from those that BoardSettings() would choose now.
int LudoBoard::BoardTilesCount() const { return 2 * (settings ? settings : BoardSettings())->LegTilesCount() + BoardCenterTilesCount; }

float LudoBoard::BoardSize() const {
  return (settings ? settings : BoardSettings())->tileSizeInUnits * static_cast<float>(BoardTilesCount()) + 2 * BackgroundBorderOffset();
}

// Four seats give 90 degrees. AngleOf negates it, so quarter 1 stands at -90, which is clockwise.
float LudoBoard::GamePartAngleDiff() const { return 360 / static_cast<float>((settings ? settings : BoardSettings())->playersMaxCount); }

void LudoBoard::Init(bool boardIsShort, int tokensPerPlayer, std::shared_ptr<const GameBoardData> gameBoardData,
                     BoardSettingsPtr ludoBoardSettings, const DataList<PlayerColorAssets>& boardColors,
                     const DataList<SimpleColorPalette>& simpleBoardColors, bool isTutorialMatch) {
  // Stored before the loop because AngleOf takes the number of seats from it.
  settings = ludoBoardSettings;
  const BoardPlan plan{boardIsShort, isSimpleBoard, isTutorialMatch, tokensPerPlayer, gameBoardData, settings};
  for (size_t i = 0; i < boardParts.size(); i++) boardParts[i]->Generate(plan, AngleOf(i));
  // Needs the generated pieces in their final positions, since the drawing order is derived from
  // where they stand.
  NumerateAllTiles(isTutorialMatch);

  if (boardColors.size() != boardParts.size()) throw ArgumentError("The board you're trying to create is invalid");
  BoardColorsUpdate(boardColors, simpleBoardColors);
  if (gameBoardData && gameBoardData->backgroundTexture)
    return SetBackground(boardIsShort ? *smallBackground : *largeBackground, *gameBoardData);
  smallBackground->Object().SetActive(boardIsShort);
  largeBackground->Object().SetActive(!boardIsShort);
}

void LudoBoard::SetBackground(SpriteRenderer& background, const GameBoardData& gameBoardData) {
  // Works on a copy, so the pivot and borders set here do not change the sprite in the shared
  // board data.
  auto sliced = std::make_shared<Sprite>(*gameBoardData.backgroundTexture);
  // Leaves 4 units in the middle to stretch: a width of 200 gives borders of 98 on each side. The
  // limit of 0 keeps a very small picture from getting negative borders.
  const float side = std::max(0.F, sliced->size.x / 2 - 2), end = std::max(0.F, sliced->size.y / 2 - 2);
  sliced->pivot = {0.5F, 0.5F};
  sliced->border.left = sliced->border.right = side;
  sliced->border.top = sliced->border.bottom = end;
  background.sprite = std::move(sliced);
  background.Object().SetActive(true);
}

void LudoBoard::BoardColorsUpdate(const DataList<PlayerColorAssets>& playersColorAssets,
                                  const DataList<SimpleColorPalette>& simpleBoardColors) {
  for (size_t i = 0; i < boardParts.size(); i++)
    isSimpleBoard ? boardParts[i]->InitPartTiles(simpleBoardColors.at(i)) : boardParts[i]->InitPartTiles(playersColorAssets.at(i));
}

std::vector<Ref<BoardTile>> LudoBoard::GetBoardPartNormalTiles(int boardPartIndex) const {
  const auto index = static_cast<size_t>(boardPartIndex);
  const LudoBoardPart& part = *boardParts.at(index);
  std::vector<Ref<BoardTile>> tiles{part.connectionTile};
  tiles.insert(tiles.end(), part.startTiles.begin(), part.startTiles.end());
  tiles.insert(tiles.end(), part.middleTiles.begin(), part.middleTiles.end());
  // The quarter's last tile belongs to the next part, and the modulo closes the ring: the last
  // quarter ends with the entry tile of quarter 0.
  tiles.push_back(boardParts[(index + 1) % boardParts.size()]->entryTile);
  return tiles;
}

void LudoBoard::NumerateAllTiles(bool isTutorialMatch) {
  auto add = [&](TokenHolder& holder, ETokenHolderType type) {
    auto& list = holders[static_cast<size_t>(type)];
    // The number is the list's length before the holder is added, so it equals the holder's index.
    // Pushing first would shift every number by one.
    holder.SetTileId(static_cast<int>(list.size()), type, isTutorialMatch);
    holder.Object().SetName(std::to_string(list.size()) + "_" + EnumName(type));
    list.push_back(holder);
  };
  // Emptied first, so that numbers start at 0 again on each call.
  for (auto& list : holders) list.clear();
  // The lookup by number needs every quarter to add equally many holders of a type, in the same
  // order.
  for (size_t i = 0; i < boardParts.size(); i++) {
    for (auto& tile : GetBoardPartNormalTiles(static_cast<int>(i))) add(*tile, ETokenHolderType::Normal);
    for (auto& tile : boardParts[i]->finishTiles) add(*tile, ETokenHolderType::Finish);
    add(*boardParts[i]->Home, ETokenHolderType::Home);
    for (auto& slot : boardParts[i]->Yard->TokenSlots()) add(*slot, ETokenHolderType::Yard);
  }
  SetSortingOffsetForTokenHolders();
}

// Lets tokens that stand lower on the screen cover those that stand higher.
void LudoBoard::SetSortingOffsetForTokenHolders() {
  // Rounding puts places of nearly the same height into one row: 1.6 and 2.4 both belong to row 2.
  // The map runs from the lowest row up, so the lowest gets the largest offset. Three rows get 48,
  // 32 and 16, and the step of 16 leaves room for a full tile of tokens.
  std::map<int, std::vector<TokenHolder*>> rows;
  for (auto& list : holders)
    for (auto& holder : list) rows[static_cast<int>(std::nearbyint(holder->Object().Position().y))].push_back(holder.Get());
  int offset = static_cast<int>(rows.size()) * MaxTokensInSingleTile;
  for (auto& [y, row] : rows) {
    for (TokenHolder* holder : row) holder->SetSortingOffset(offset);
    offset -= MaxTokensInSingleTile;
  }
}

TokenHolder* LudoBoard::GetTokenHolderById(int positionId, ETokenHolderType tileType, int basePartIndex) const {
  const auto type = static_cast<size_t>(tileType);
  if (type >= holders.size()) return nullptr;
  const int count = static_cast<int>(holders[type].size()), parts = static_cast<int>(boardParts.size());
  // Also ends the call for an empty list, before `count` is used as a divisor below.
  if (positionId < 0 || positionId >= count) return nullptr;
  // Turns the number by whole quarters. With 52 tiles in 4 quarters, position 50 seen from quarter
  // 1 becomes (50 + 13) % 52 = 11. Adding `parts` makes a negative quarter valid: -1 becomes 3.
  const int turned = (basePartIndex % parts + parts) % parts * (count / parts);
  return holders[type][static_cast<size_t>((positionId + turned) % count)].Get();
}

TokenHolder* LudoBoard::GetTokenHolderByData(const BaseTileData& tile, int basePartIndex) {
  return GetTokenHolderById(tile.PositionId, tile.TileType, basePartIndex);
}

void LudoBoard::SetSafeSpots(std::span<const std::shared_ptr<TileData>> normalTiles, int basePartIndex) {
  for (const auto& one : normalTiles) {
    // The cast gives null both for a number that the board does not have and for a holder that is
    // not a BoardTile, and such records are skipped. A record that is not safe leaves its tile as
    // it is.
    auto* tile = one->IsSafe ? dynamic_cast<BoardTile*>(GetTokenHolderByData(*one, basePartIndex)) : nullptr;
    if (tile && tile->BoardTileType != EBoardTileType::Start) tile->InitType(EBoardTileType::Safe);
  }
}

void LudoBoard::SetSafeSpots(std::span<const int> safeSpotIndices) {
  for (size_t part = 0; part < boardParts.size(); part++) {
    // The indices count within one quarter, so index 8 marks the ninth tile of each. An index
    // beyond the quarter's tiles makes at() throw.
    const auto tiles = GetBoardPartNormalTiles(static_cast<int>(part));
    for (int index : safeSpotIndices)
      if (BoardTile& tile = *tiles.at(static_cast<size_t>(index)); tile.BoardTileType != EBoardTileType::Start)
        tile.InitType(EBoardTileType::Safe);
  }
}

}  // namespace ludo
