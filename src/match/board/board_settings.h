#pragma once

#include "data/records/look_records.h"

namespace ludo {

// The measures and times of a board: lengths in tiles, times in seconds. Each board has two such records, one for the full board and one
// for the short board, which the tutorial uses. A piece keeps the record with which it was made.
struct LudoBoardSettings {
  static constexpr int MinLegTileCount = 2, MaxLegTileCount = 10;

  int playersMaxCount = 4;  // quarters of the board
  int tokensCountPerPlayer = 4, tokenSlotsCountPerPlayer = 4;
  float tileSizeInUnits = 1;  // size of a tile in world units; all other lengths are multiples of it
  float diceAnimationTime = 1;
  float tokenTileMoveTime = 0.14F;
  float minTokenToYardTime = 0.75F, maxTokenToYardTime = 1.1F;
  float tokenFromYardTime = 0.42F;
  float tokenFlyToHomeTime = 1.1F;  // for a token that flies home directly from the track

  // The colours of the quarters, used when the configuration has none.
  DataList<PlayerColorAssets> playersColorAssets;
  DataList<SimpleColorPalette> simpleBoardColorAssets;

  // Tiles along one side of an arm.
  int LegTilesCount() const { return legTilesCount; }
  // Throws if the count is outside the two limits above.
  void SetLegTilesCount(int count);

 private:
  int legTilesCount = 6;
};

using BoardSettingsPtr = std::shared_ptr<const LudoBoardSettings>;

}  // namespace ludo
