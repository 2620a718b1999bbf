/*
 * Lists the fields that each kind of step adds to its base, under the short keys by which devices
 * exchange steps. The order number comes from `AStep`, and the seat or the board place from the
 * next level. Steps with an empty list are told apart by their type alone.
 */
#include "engine/state/steps.h"

#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(AStep, AData) { return {FIELD(Number, "a"), COMPUTED(InstantPlay)}; }

LUDO_FIELDS(APlayerStep, AStep) { return {FIELD(PlayerSlotIndex, "b")}; }

LUDO_FIELDS(AMotionStep, APlayerStep) { return {FIELD(StepPlayDelay, "c")}; }

LUDO_FIELDS(DiceThrowStep, AMotionStep) {
  return {FIELD(Type, "d"), FIELD(Values, "e").AtMost(100), FIELD(Rerolled, "f"), FIELD(RubberBandingType, "g").NotInLog()};
}

LUDO_FIELDS(TokenMoveStep, AMotionStep) {
  return {FIELD(TokenId, "d"),       FIELD(ResultPositionId, "e"), FIELD(ResultTileType, "f"),
          FIELD(UsedDiceValue, "g"), FIELD(MoveType, "h"),         FIELD(MoveCause, "i")};
}

// Defined here because the header only declares `ETokenMoveType` without its values. A straight
// move doesn't wait for the step before it; other move types do.
bool TokenMoveStep::InstantPlay() const { return MoveType == ETokenMoveType::Straight; }

LUDO_FIELDS(TokenCaptureStep, APlayerStep) { return {FIELD(TokenId, "c"), FIELD(TargetPlayerSlotIndex, "d"), FIELD(TargetTokenId, "e")}; }

LUDO_FIELDS(TurnEndStep, APlayerStep) { return {}; }
LUDO_FIELDS(GameStartStep, APlayerStep) { return {}; }
LUDO_FIELDS(PlayerLeftStep, APlayerStep) { return {}; }

LUDO_FIELDS(ATileStep, AStep) { return {FIELD(PositionId, "b"), FIELD(TileType, "c")}; }

// `Type` takes over key "c" from the base's `TileType`, as it does in `DynamicTileUseStep`.
// `BoardRewardUseStep` adds nothing, so there "c" still carries the tile type.
LUDO_FIELDS(DynamicTileAddStep, ATileStep) { return {FIELD(Type, "c"), FIELD(Value, "d")}; }

LUDO_FIELDS(BoardRewardAddStep, DynamicTileAddStep) { return {FIELD(RewardType, "e")}; }

LUDO_FIELDS(LeaderboardRewardAddStep, DynamicTileAddStep) { return {FIELD(ObjectiveType, "e").Log("EObjectiveType")}; }

LUDO_FIELDS(DynamicTileUseStep, ATileStep) { return {FIELD(Type, "c"), FIELD(Value, "d"), FIELD(PlayerSlotIndex, "e")}; }

LUDO_FIELDS(BoardRewardUseStep, ATileStep) { return {}; }

}  // namespace ludo
