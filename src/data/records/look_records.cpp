/*
 * Describes the fields of the seat colours and skin layers to the record system, with sprites of
 * the seat colours marked as pictures, and lets a skin layer take its image from a running task.
 */
#include "data/records/look_records.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(SeatColors, Data) {
  return {FIELD(coloredTile).Picture(),
          FIELD(coloredStartTile).Picture(),
          FIELD(coloredHomeDown).Picture(),
          FIELD(coloredHomeLeft).Picture(),
          FIELD(coloredHomeUp).Picture(),
          FIELD(coloredHomeRight).Picture(),
          FIELD(coloredToken).Picture(),
          FIELD(coloredAvatarFrame).Picture(),
          FIELD(coloredDiceChooseFrame).Picture(),
          FIELD(rectPerimeterColor),
          FIELD(rectFillColor),
          FIELD(sparklesColor),
          FIELD(tileHighlightColor),
          FIELD(tileToHomeHighlightColor),
          FIELD(shakingWaveColor)};
}

LUDO_FIELDS(PlayerColorAssets, SeatColors) { return {FIELD(mainColor), FIELD(coloredTokenSlot).Picture()}; }

LUDO_FIELDS(SimpleColorPalette, SeatColors) { return {FIELD(mainBackgroundColor), FIELD(tokensHolderColor), FIELD(tokenSlotColor)}; }

LUDO_FIELDS(SkinLayerData, Record) { return {FIELD(Image), FIELD(GradientColor), FIELD(ColorId)}; }

// Image changes only once the task has succeeded, so a failure leaves the former picture. The
// coroutine keeps a plain `this`, so the caller must keep the layer alive until it ends.
Task<> SkinLayerData::InitImage(Task<SpritePtr> task) { Image = co_await task; }

LUDO_FIELDS(SkinData, Data) { return {FIELD(layers)}; }

}  // namespace ludo
