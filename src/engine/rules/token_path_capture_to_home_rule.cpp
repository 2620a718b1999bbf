/*
 * Replaces a seat's way home with an endless lap around the track while its home is blocked. The
 * overrides ask IsHomeOpen on each call and hand over to the base class once it is true, so a path
 * can change in mid-match without a new layout.
 */
#include "engine/rules/token_path_capture_to_home_rule.h"

#include "data/enums/match.h"
#include "engine/seats/seat.h"

namespace ludo {
// Seats are matched by slot number, not by their place in the list. A slot without a seat counts
// as blocked.
bool TokenPathCaptureToHomeRule::IsHomeOpen(int playerSlotIndex) const {
  for (const Seat* seat : players)
    if (seat->SlotIndex == playerSlotIndex) return seat->IsHomeOpenEarlier;
  return false;
}

TileSpan TokenPathCaptureToHomeRule::GetPlayerPath(int playerSlotIndex) const {
  return IsHomeOpen(playerSlotIndex) ? TokenPathDeterminationRule::GetPlayerPath(playerSlotIndex)
                                     : Track(playerSlotIndex, 0, TrackLength());
}

const std::shared_ptr<TileData>& TokenPathCaptureToHomeRule::GetResultTile(int playerSlotIndex, int positionId, ETokenHolderType tileType,
                                                                           int diceValue) const {
  if (tileType == ETokenHolderType::Yard || IsHomeOpen(playerSlotIndex))
    return TokenPathDeterminationRule::GetResultTile(playerSlotIndex, positionId, tileType, diceValue);
  const int index = PathIndex(playerSlotIndex, positionId, tileType);
  if (index < 0 || diceValue < 0) return none;
  // Whole laps are dropped from the die, which keeps the index inside the repeated track. On 52
  // tiles, index 50 and a 4 give index 54, the same tile as index 2.
  return Track(playerSlotIndex, index + diceValue % TrackLength(), 1).front();
}

bool TokenPathCaptureToHomeRule::CheckMoveBy(int playerSlotIndex, const TokenData& token, int tilesCount) const {
  // A lap has no end, so no throw is too long for it.
  return !IsHomeOpen(playerSlotIndex) || TokenPathDeterminationRule::CheckMoveBy(playerSlotIndex, token, tilesCount);
}

TileSpan TokenPathCaptureToHomeRule::GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                                                 ETokenHolderType resultTileType) const {
  if (IsHomeOpen(playerSlotIndex))
    return TokenPathDeterminationRule::GetMovePath(playerSlotIndex, positionId, type, resultTilePositionId, resultTileType);
  const int from = type == ETokenHolderType::Yard ? 0 : PathIndex(playerSlotIndex, positionId, type);
  const int to = PathIndex(playerSlotIndex, resultTilePositionId, resultTileType);
  if (from < 0 || to < 0) return {};
  // A destination with a smaller index lies past the end of the lap: from 50 to 2 on 52 tiles is 2
  // - 50 + 52 = 4 steps.
  return Track(playerSlotIndex, from + 1, to >= from ? to - from : to - from + TrackLength());
}

}  // namespace ludo
