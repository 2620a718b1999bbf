#pragma once

#include "engine/state/match_records.h"

namespace ludo {

enum class DiceType;
enum class EObjectiveType;
enum class ERubberBandingType : uint8_t;
enum class ETokenHolderType : uint8_t;
enum class ETokenMoveCause;
enum class ETokenMoveType;
enum class RewardType;

// A match advances in steps. The device that drives the current seat generates the steps of one action, applies them to the room and
// publishes them; every device, the writer included, then plays them back in order. `Number` rises by one from step to step across the
// whole match, whichever device generates the steps.
struct AStep : AData {
  LUDO_RECORD(AStep)
  AStep() = default;
  explicit AStep(int64_t number) : Number(number) {}

  int64_t Number = 0;
  // Whether the step is played at once, without waiting for the end of the step before it.
  virtual bool InstantPlay() const { return false; }
};

// A step of one seat.
struct APlayerStep : AStep {
  LUDO_RECORD(APlayerStep)
  APlayerStep() = default;
  APlayerStep(int64_t number, int playerSlotIndex) : AStep(number), PlayerSlotIndex(playerSlotIndex) {}

  int PlayerSlotIndex = 0;
};

// A seat's step that is played after a pause.
struct AMotionStep : APlayerStep {
  LUDO_RECORD(AMotionStep)
  AMotionStep() = default;
  AMotionStep(int64_t number, int playerSlotIndex, float stepPlayDelay)
      : APlayerStep(number, playerSlotIndex), StepPlayDelay(stepPlayDelay) {}

  float StepPlayDelay = 0;  // seconds
};

struct DiceThrowStep : AMotionStep {
  LUDO_RECORD(DiceThrowStep)
  DiceThrowStep() = default;
  DiceThrowStep(int64_t number, int playerSlotIndex, float stepPlayDelay, DiceType type, const std::vector<int>& values, bool rerolled,
                ERubberBandingType rubberBandingType)
      : AMotionStep(number, playerSlotIndex, stepPlayDelay),
        Type(type),
        Values(values.begin(), values.end()),
        Rerolled(rerolled),
        RubberBandingType(rubberBandingType) {}

  DiceType Type{};
  std::vector<uint8_t> Values;  // one for each die
  bool Rerolled = false;        // paid for with a reroll
  ERubberBandingType RubberBandingType{};
};

struct TokenMoveStep : AMotionStep {
  LUDO_RECORD(TokenMoveStep)
  TokenMoveStep() = default;
  TokenMoveStep(int64_t number, int playerSlotIndex, float stepPlayDelay, int tokenId, int resultPositionId,
                ETokenHolderType resultTileType, int usedDiceValue, ETokenMoveType moveType, ETokenMoveCause moveCause)
      : AMotionStep(number, playerSlotIndex, stepPlayDelay),
        TokenId(tokenId),
        ResultPositionId(resultPositionId),
        ResultTileType(resultTileType),
        UsedDiceValue(static_cast<uint8_t>(usedDiceValue)),
        MoveType(moveType),
        MoveCause(moveCause) {}

  int TokenId = 0;
  int ResultPositionId = 0;
  ETokenHolderType ResultTileType{};
  uint8_t UsedDiceValue = 0;
  ETokenMoveType MoveType{};
  ETokenMoveCause MoveCause{};
  bool InstantPlay() const override;
};

struct TokenCaptureStep : APlayerStep {
  LUDO_RECORD(TokenCaptureStep)
  TokenCaptureStep() = default;
  TokenCaptureStep(int64_t number, int playerSlotIndex, int tokenId, int targetPlayerSlotIndex, int targetTokenId)
      : APlayerStep(number, playerSlotIndex),
        TokenId(tokenId),
        TargetPlayerSlotIndex(targetPlayerSlotIndex),
        TargetTokenId(targetTokenId) {}

  int TokenId = 0;
  int TargetPlayerSlotIndex = 0;
  int TargetTokenId = 0;
  bool InstantPlay() const override { return true; }
};

struct TurnEndStep : APlayerStep {
  LUDO_RECORD(TurnEndStep)
  using APlayerStep::APlayerStep;
};

// Never generated, but understood when another device sends one.
struct GameStartStep : APlayerStep {
  LUDO_RECORD(GameStartStep)
  using APlayerStep::APlayerStep;
};
struct PlayerLeftStep : APlayerStep {
  LUDO_RECORD(PlayerLeftStep)
  using APlayerStep::APlayerStep;
};

// A step on one place of the board.
struct ATileStep : AStep {
  LUDO_RECORD(ATileStep)
  ATileStep() = default;
  ATileStep(int64_t number, int positionId, ETokenHolderType tileType) : AStep(number), PositionId(positionId), TileType(tileType) {}

  int PositionId = 0;
  ETokenHolderType TileType{};  // not sent with steps that have a `Type`: their readers get Normal
};

struct DynamicTileAddStep : ATileStep {
  LUDO_RECORD(DynamicTileAddStep)
  DynamicTileAddStep() = default;
  DynamicTileAddStep(int64_t number, int positionId, ETokenHolderType tileType, BoardTileActionType type, int value)
      : ATileStep(number, positionId, tileType), Type(type), Value(value) {}

  BoardTileActionType Type{};
  int Value = 0;
  bool InstantPlay() const override { return true; }
};

struct BoardRewardAddStep : DynamicTileAddStep {
  LUDO_RECORD(BoardRewardAddStep)
  BoardRewardAddStep() = default;
  BoardRewardAddStep(int64_t number, int positionId, ETokenHolderType tileType, BoardTileActionType type, int value,
                     ludo::RewardType rewardType)
      : DynamicTileAddStep(number, positionId, tileType, type, value), RewardType(rewardType) {}

  ludo::RewardType RewardType{};
};

struct LeaderboardRewardAddStep : DynamicTileAddStep {
  LUDO_RECORD(LeaderboardRewardAddStep)
  LeaderboardRewardAddStep() = default;
  LeaderboardRewardAddStep(int64_t number, int positionId, ETokenHolderType tileType, BoardTileActionType type, int value,
                           EObjectiveType objectiveType)
      : DynamicTileAddStep(number, positionId, tileType, type, value), ObjectiveType(objectiveType) {}

  EObjectiveType ObjectiveType{};
};

struct DynamicTileUseStep : ATileStep {
  LUDO_RECORD(DynamicTileUseStep)
  DynamicTileUseStep() = default;
  DynamicTileUseStep(int64_t number, int positionId, ETokenHolderType tileType, BoardTileActionType type, int value, int playerSlotIndex)
      : ATileStep(number, positionId, tileType), Type(type), Value(value), PlayerSlotIndex(playerSlotIndex) {}

  BoardTileActionType Type{};
  int Value = 0;
  int PlayerSlotIndex = 0;  // the seat that takes the tile
  bool InstantPlay() const override { return true; }
};

// Never generated, but understood when another device sends one.
struct BoardRewardUseStep : ATileStep {
  LUDO_RECORD(BoardRewardUseStep)
  using ATileStep::ATileStep;
};

using Steps = std::vector<std::shared_ptr<AStep>>;

}  // namespace ludo
