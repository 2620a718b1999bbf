#pragma once

#include "data/records/data.h"
#include "platform/base/math.h"
#include "platform/loop/task.h"

namespace ludo {

// How one seat's colour looks on the decorated board. The id is the colour's, which token skins name too.
struct PlayerColorAssets : Data {
  LUDO_RECORD(PlayerColorAssets)
  Color mainColor;
  SpritePtr coloredTile, coloredStartTile, coloredHomeDown, coloredHomeLeft, coloredHomeUp, coloredHomeRight, coloredTokenSlot,
      coloredToken, coloredAvatarFrame, coloredDiceChooseFrame;
  Color rectPerimeterColor, rectFillColor, sparklesColor;  // effects of the yard whose turn it is
  Color tileHighlightColor, tileToHomeHighlightColor;
  Color shakingWaveColor;  // around a token that can be played
};

// The same for the simple board.
struct SimpleColorPalette : Data {
  LUDO_RECORD(SimpleColorPalette)
  Color mainBackgroundColor, tokensHolderColor, tokenSlotColor;
  SpritePtr coloredTile, coloredStartTile, coloredHomeDown, coloredHomeLeft, coloredHomeUp, coloredHomeRight, coloredToken,
      coloredAvatarFrame, coloredDiceChooseFrame;
  Color rectPerimeterColor, rectFillColor, sparklesColor, tileHighlightColor, tileToHomeHighlightColor, shakingWaveColor;
};

struct GradientColorData {
  ludo::Color color;
};

// One picture of a skin.
struct SkinLayerData : Record, std::enable_shared_from_this<SkinLayerData> {
  LUDO_RECORD(SkinLayerData)
  SpritePtr Image;  // none until it is loaded
  GradientColorData GradientColor;
  std::string ColorId;  // of a token: the seat colour that this layer is for

  // Takes the picture that `task` ends with; fails when it fails.
  Task<> InitImage(Task<SpritePtr> task);
};

// How a die or a token looks. A die shows all layers, in order; a token the one of its seat's colour.
struct SkinData : Data {
  LUDO_RECORD(SkinData)
  DataList<SkinLayerData> layers;
};

}  // namespace ludo
