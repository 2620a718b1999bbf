/*
 * Guards the one measure of a board that has limits.
 */
#include "match/board/board_settings.h"

#include "platform/base/errors.h"

namespace ludo {

void LudoBoardSettings::SetLegTilesCount(int count) {
  // Both limits are allowed: 2 and 10 pass, 1 and 11 throw. The old count survives a throw.
  if (count < MinLegTileCount || count > MaxLegTileCount) throw ArgumentError("Invalid leg tile count");
  legTilesCount = count;
}

}  // namespace ludo
