#include "data/records/look_records.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(PlayerColorAssets, Data) {
  return {FIELD(mainColor),       FIELD(coloredTile),        FIELD(coloredStartTile),       FIELD(coloredHomeDown),
          FIELD(coloredHomeLeft), FIELD(coloredHomeUp),      FIELD(coloredHomeRight),       FIELD(coloredTokenSlot),
          FIELD(coloredToken),    FIELD(coloredAvatarFrame), FIELD(coloredDiceChooseFrame), FIELD(rectPerimeterColor),
          FIELD(rectFillColor),   FIELD(sparklesColor),      FIELD(tileHighlightColor),     FIELD(tileToHomeHighlightColor),
          FIELD(shakingWaveColor)};
}

LUDO_FIELDS(SimpleColorPalette, Data) {
  return {FIELD(mainBackgroundColor),      FIELD(tokensHolderColor), FIELD(tokenSlotColor),     FIELD(coloredTile),
          FIELD(coloredStartTile),         FIELD(coloredHomeDown),   FIELD(coloredHomeLeft),    FIELD(coloredHomeUp),
          FIELD(coloredHomeRight),         FIELD(coloredToken),      FIELD(coloredAvatarFrame), FIELD(coloredDiceChooseFrame),
          FIELD(rectPerimeterColor),       FIELD(rectFillColor),     FIELD(sparklesColor),      FIELD(tileHighlightColor),
          FIELD(tileToHomeHighlightColor), FIELD(shakingWaveColor)};
}

LUDO_FIELDS(SkinLayerData, Record) { return {FIELD(Image), FIELD(GradientColor), FIELD(ColorId)}; }

Task<> SkinLayerData::InitImage(Task<SpritePtr> task) { Image = co_await task; }

LUDO_FIELDS(SkinData, Data) { return {FIELD(layers)}; }

}  // namespace ludo
