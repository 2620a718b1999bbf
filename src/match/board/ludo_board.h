#pragma once

#include <array>
#include <span>

#include "match/board/board.h"
#include "match/board/board_items.h"
#include "match/board/ludo_board_part.h"
#include "match/providers.h"

namespace ludo {

enum class ETokenHolderType : uint8_t;

// The cross-shaped board of a match: a quarter for each seat around a common centre. It numbers every place on which a token can stand. The
// rules know places only by these numbers, and the board finds the place that belongs to a number. A match scene has a regular board and a
// simple one, and makes the pieces only of the one that it uses.
class LudoBoard : public Board, public ITokenHolderProvider {
 public:
  static constexpr int BoardCenterTilesCount = 3, MaxTokensInSingleTile = 16;

  bool isSimpleBoard = false;
  std::vector<Ref<LudoBoardPart>> boardParts;            // clockwise from the bottom
  Ref<SpriteRenderer> largeBackground, smallBackground;  // the pictures under the tiles: of the full board and of the short one
  BoardItems Items;
  float componentBorderOffset = 0;  // further room that camera and panels leave around the tiles

  // Makes the board's pieces and colours them. Throws when there are not as many colours as quarters. The pieces then exist, but have no
  // colours.
  void Init(bool boardIsShort, int tokensPerPlayer, std::shared_ptr<const GameBoardData> gameBoardData, BoardSettingsPtr ludoBoardSettings,
            const DataList<PlayerColorAssets>& boardColors, const DataList<SimpleColorPalette>& simpleBoardColors, bool isTutorialMatch);
  // Colours the quarters anew: the first quarter in the first colour, and so on.
  void BoardColorsUpdate(const DataList<PlayerColorAssets>& playersColorAssets, const DataList<SimpleColorPalette>& simpleBoardColors);
  // Marks the safe tiles on the board. `normalTiles` are the rules' records of all tiles of the track. Start tiles keep their own look.
  void SetSafeSpots(std::span<const std::shared_ptr<TileData>> normalTiles, int basePartIndex);
  // Marks safe tiles in every quarter. The indices count the tiles of `GetBoardPartNormalTiles`.
  void SetSafeSpots(std::span<const int> safeSpotIndices);
  // Shows the city's picture on `background`, which keeps its size. Only a thin cross through the middle of the picture is stretched.
  static void SetBackground(SpriteRenderer& background, const GameBoardData& gameBoardData);

  // The place with this number among those of its type, counted from the quarter `basePartIndex`. Null when the board has no such place,
  // because numbers may come from other players' devices.
  TokenHolder* GetTokenHolderById(int positionId, ETokenHolderType tileType, int basePartIndex) const;
  TokenHolder* GetTokenHolderByData(const BaseTileData& tile, int basePartIndex) override;

  // The tiles of the track that belong to a quarter, clockwise: from its connection tile to the next quarter's entry tile.
  std::vector<Ref<BoardTile>> GetBoardPartNormalTiles(int boardPartIndex) const;

  int BoardTilesCount() const;
  float BoardSize() const override;
  float BackgroundBorderOffset() const { return componentBorderOffset; }
  // The angle between two quarters.
  float GamePartAngleDiff() const;

 private:
  float AngleOf(size_t partIndex) const { return -static_cast<float>(partIndex) * GamePartAngleDiff(); }
  void NumerateAllTiles(bool isTutorialMatch);
  void SetSortingOffsetForTokenHolders();

  BoardSettingsPtr settings;                             // the settings with which the pieces were made
  std::array<std::vector<Ref<TokenHolder>>, 4> holders;  // by type, in the order of their numbers
};

}  // namespace ludo
