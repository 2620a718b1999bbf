#pragma once

#include <array>
#include <span>

#include "match/board/board.h"
#include "match/board/board_items.h"
#include "match/board/ludo_board_part.h"
#include "match/providers.h"

namespace ludo {

enum class ETokenHolderType : uint8_t;

// The cross-shaped board of a match: a quarter for each seat around a common centre. Numbers every place on which a token can stand and
// finds them again, so that the rules, which only know numbers, and the tokens on screen speak of the same places. A match scene has two
// of them, a regular and a plain one, and generates the one it uses.
class LudoBoard : public Board, public ITokenHolderProvider {
 public:
  static constexpr int BoardCenterTilesCount = 3, MaxTokensInSingleTile = 16;

  bool isSimpleBoard = false;
  std::vector<Ref<LudoBoardPart>> boardParts;            // clockwise from the bottom
  Ref<SpriteRenderer> largeBackground, smallBackground;  // what the tiles lie on: of the full board and of the short one
  BoardItems Items;
  float componentBorderOffset = 0;  // room that camera and panels keep around the tiles, beyond their own margins

  // Makes the board. Throws when there are not as many colours as quarters; the board is then complete except for its colours.
  void Init(bool boardIsShort, int tokensPerPlayer, std::shared_ptr<const GameBoardData> gameBoardData, BoardSettingsPtr ludoBoardSettings,
            const DataList<PlayerColorAssets>& boardColors, const DataList<SimpleColorPalette>& simpleBoardColors, bool isTutorialMatch);
  // Colours the quarters anew, in their order.
  void BoardColorsUpdate(const DataList<PlayerColorAssets>& playersColorAssets, const DataList<SimpleColorPalette>& simpleBoardColors);
  // Marks the safe tiles among these, which are all tiles of the track. Start tiles keep their own look.
  void SetSafeSpots(std::span<const std::shared_ptr<TileData>> normalTiles, int basePartIndex);
  // The same, for tiles given by their places in each quarter's part of the track.
  void SetSafeSpots(std::span<const int> safeSpotIndices);
  // Shows the city's picture in a background's size. Only a thin cross through its middle is stretched.
  static void SetBackground(SpriteRenderer& background, const GameBoardData& gameBoardData);

  // The place with this number among those of its type, counted from the quarter `basePartIndex`. None when the board has no such place:
  // numbers may come from other players' devices.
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

  BoardSettingsPtr settings;                             // that it was generated with
  std::array<std::vector<Ref<TokenHolder>>, 4> holders;  // by type, in the order of their numbers
};

}  // namespace ludo
