#pragma once

#include <array>
#include <vector>

#include "core/managers/bezier_animations_manager.h"
#include "match/board/token_holder.h"
#include "platform/animation/animation_curve.h"
#include "platform/loop/routine.h"

namespace ludo {

class Animator;
enum class ETokenMoveType;
enum class RewardType;

// Carries its token over the board and changes its size. `TokenMovementController` first calls PrepareMovingEffects, which chooses the way
// and the trail, and then moves the token place by place. Each motion calls back once when it ends, with or without a screen.
class TokenEffects : public Component {
 public:
  static constexpr float FadeAnimationSpeedCoef = 3;  // change of size per second, when no duration is given
  static constexpr float TargetOnBoardScale = 1.2F;
  static constexpr int MaxNumberOfTilesMoving = 6;
  static constexpr size_t FinishTileFlyTargetIndex = 3, FinishTileWindupTargetIndex = 2;

  // Progress over time: of the flight to the yard, the way over tiles, the way home, the rocket's flight, and of growing and shrinking.
  // `tokenMoveSpeedCurve` must end at 1.
  AnimationCurve flyingToYardCurve = AnimationCurve::Through({{0, 0}, {0.35F, 0.22F}, {1, 1}});
  AnimationCurve tokenMoveSpeedCurve = AnimationCurve::Linear();
  AnimationCurve movingToHomeCurve = AnimationCurve::Through({{0, 0}, {0.4F, 0.16F}, {1, 1}});
  AnimationCurve rocketAnimationCurve = AnimationCurve::Through({{0, 0}, {0.3F, 0.12F}, {0.8F, 0.88F}, {1, 1}});
  AnimationCurve tokenScaleUpCurve, tokenScaleDownCurve;

  std::array<float, 4> targetOverlappingScale{1.06F, 1, 0.92F, 0.84F};  // size on a shared place, by the number of seats there
  float moveParticlesDisableDelay = 0.5F;
  float CaptureAnimtionSpeed = 0.46F;
  float movingHomeWindupOffset = 1.1F;
  float minMovingHomeTravelTime = 0.5F, maxMovingHomeTravelTime = 1;
  float minFlyingRocketTime = 0.9F, maxFlyingRocketTime = 1.5F;
  float movingScaleSize = 1.32F, yardScaleSize = 1.42F, defaultScaleSize = TargetOnBoardScale;
  float scaleUpTime = 0.12F, scaleDownTime = 0.16F;
  // True when the next flight home finishes the match for this seat. This flight then takes longer.
  bool isLastFlight = false;
  float lastFlightLength = 1.6F;  // how many times as long as other flights
  float tokenScaleUpTimeOffset = 0, tokenScaleDownTimeOffset = -0.12F;

  // Chooses the way and the trail. They hold for all moves until the next call.
  void PrepareMovingEffects(const TokenHolder& targetHolder, const TokenHolder* oldHolder, ETokenMoveType moveType,
                            int numberOfTilesMoving);
  // Moves the token to a point of the world and calls back when it is there, inside the call when `time` is not above 0.
  void MoveToPosition(Vec2 targetPosition, Callback<void()> onComplete, float time);
  // Called when the move is over. Lets its trail fade.
  void MovementFinished() { StopMovingTrail(); }
  void StopMovingTrail();

  void ScaleToOverlappingSize(int numberOfDifferentTokens, TokenPace pace);
  void ScaleToYardSize();
  void ScaleToOnBoardSize(TokenPace pace);
  void ScaleToMovingSize();
  void ScaleReset();
  void ScaleDown(Callback<void()> onComplete);
  void InstantScale(float targetScale);
  void StopScaling();
  // A parameter of 0 or less leaves the present value as it is.
  void SetScaleSizes(float defaultScale, float movingScale, float yardScale);

  // Stops the token's motions where they are. Their callbacks are not called.
  void StopTokenRoutines();

  // Celebrates that the token is home. The user's own token gets a larger effect.
  void PlayEnterHomeEffect(bool isOwner);
  // Celebrates that the token's seat has finished the match.
  void PlayFinishEffect();
  // Lets a reward that the token has earned fly from the token to the seat's panel. Rewards of opponents are not shown.
  void CreateFlyEffect(bool takenByOpponent, RewardType rewardType, int rewardValue, int multiplierCoef, SceneObject* target,
                       Animator* targetAnimator);

 private:
  enum class Way { Tiles, FlyHome, WindUpHome, FromYard, ToYard, Rocket };
  enum class Trail { Regular, Home, Yard, Rocket };

  void ShowTrail(Trail kind);
  void PlayOnce(Ref<SceneObject>& effect, std::string_view name);
  void FlyHome(Vec2 target, float time, Callback<void()> onComplete);
  std::vector<Vec2> LoopingWay(Vec2 target, bool startsUpwards);
  float TravelTime(float shortest, float longest) const;

  struct Flight {
    std::vector<Vec2> points;
    float seconds = 0;
    AnimationCurve speed;
    float height = 0, tumbles = 0;  // how high the figure rises above its way; how often it turns over
  };
  void StartMove(Routine routine);
  Routine MoveOverTiles(Vec2 target, float seconds, Callback<void()> onComplete);
  Routine Fly(Flight flight, Callback<void()> onComplete);
  void StartScale(Routine routine);
  Routine ScaleWithSpeed(float target, Callback<void()> onComplete);
  Routine ScaleInTime(float target, float seconds, AnimationCurve curve);

  Way way = Way::Tiles;
  BezierAnimationData bezierAnimationData;  // the drawn curve for the flight out of the yard
  int tilesMoving = 0;
  RoutineHandle fadeRoutine, moveRoutine, scaleRoutine;

  std::array<Ref<SceneObject>, 4> trails;  // made when first shown
  Ref<SceneObject> activeTrail, playerEntersHomeEffect, enemyEntersHomeEffect;
  int shownTrails = 0;
};

}  // namespace ludo
