#pragma once

#include "data/records/look_records.h"

namespace ludo {

// The measures and times of a board. Each board carries one for its matches and one, shorter, for the tutorial; pieces keep the one they
// were made with. Lengths count tiles, times seconds.
struct LudoBoardSettings {
  static constexpr int MinLegTileCount = 2, MaxLegTileCount = 10;

  int playersMaxCount = 4;  // quarters of the board
  int tokensCountPerPlayer = 4, tokenSlotsCountPerPlayer = 4;
  float tileSizeInUnits = 1;  // in the world; everything else is a multiple of it
  float diceAnimationTime = 1;
  float tokenTileMoveTime = 0.14F;
  float minTokenToYardTime = 0.75F, maxTokenToYardTime = 1.1F;
  float tokenFromYardTime = 0.42F;
  float tokenFlyToHomeTime = 1.1F;  // of a token that goes home straight from the track

  // The colours of the quarters, used when the configuration has none.
  DataList<PlayerColorAssets> playersColorAssets;
  DataList<SimpleColorPalette> simpleBoardColorAssets;

  // Tiles along one side of an arm.
  int LegTilesCount() const { return legTilesCount; }
  // Refuses a count that no board can have.
  void SetLegTilesCount(int count);

 private:
  int legTilesCount = 6;
};

using BoardSettingsPtr = std::shared_ptr<const LudoBoardSettings>;

}  // namespace ludo
