#pragma once

#include "data/records/data.h"
#include "platform/base/math.h"
#include "platform/loop/task.h"

namespace ludo {

// How one seat's colour looks on either board. The record's id names the colour. The layers of token skins use the same id.
struct SeatColors : Data {
  LUDO_RECORD(SeatColors)
  SpritePtr coloredTile, coloredStartTile, coloredHomeDown, coloredHomeLeft, coloredHomeUp, coloredHomeRight, coloredToken,
      coloredAvatarFrame, coloredDiceChooseFrame;
  Color rectPerimeterColor, rectFillColor, sparklesColor;  // the effects around the yard of the player whose turn it is
  Color tileHighlightColor, tileToHomeHighlightColor;
  Color shakingWaveColor;  // of the wave around a token that can be played
};

// The look on the decorated board, with what only this board needs.
struct PlayerColorAssets : SeatColors {
  LUDO_RECORD(PlayerColorAssets)
  Color mainColor;
  SpritePtr coloredTokenSlot;
};

// The look on the simple board, with what only this board needs.
struct SimpleColorPalette : SeatColors {
  LUDO_RECORD(SimpleColorPalette)
  Color mainBackgroundColor, tokensHolderColor, tokenSlotColor;
};

struct GradientColorData {
  ludo::Color color;
};

// One picture of a skin.
struct SkinLayerData : Record, std::enable_shared_from_this<SkinLayerData> {
  LUDO_RECORD(SkinLayerData)
  SpritePtr Image;  // null until the picture is loaded
  GradientColorData GradientColor;
  std::string ColorId;  // only for tokens: the seat colour to which this layer belongs

  // Waits for `task` and keeps the picture that it returns. Throws when the task fails.
  Task<> InitImage(Task<SpritePtr> task);
};

// How a die or a token looks. A die shows all layers, in order. A token shows only the layer for its seat's colour.
struct SkinData : Data {
  LUDO_RECORD(SkinData)
  DataList<SkinLayerData> layers;
};

}  // namespace ludo
