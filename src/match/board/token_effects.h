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

  // Progress over time of the yard flight, the way over tiles, the way home, the rocket flight and both changes of size. That of the way
  // over tiles must end at 1.
  AnimationCurve flyingToYardCurve = AnimationCurve::Through({{0, 0}, {0.35F, 0.22F}, {1, 1}});
  AnimationCurve tokenMoveSpeedCurve = AnimationCurve::Linear();
  AnimationCurve movingToHomeCurve = AnimationCurve::Through({{0, 0}, {0.4F, 0.16F}, {1, 1}});
  AnimationCurve rocketAnimationCurve = AnimationCurve::Through({{0, 0}, {0.3F, 0.12F}, {0.8F, 0.88F}, {1, 1}});
  AnimationCurve tokenScaleUpCurve, tokenScaleDownCurve;

  std::array<float, 4> targetOverlappingScale{1.06F, 1, 0.92F, 0.84F};  // on a shared place, by the number of seats
  float moveParticlesDisableDelay = 0.5F;
  float CaptureAnimtionSpeed = 0.46F;
  float movingHomeWindupOffset = 1.1F;
  float minMovingHomeTravelTime = 0.5F, maxMovingHomeTravelTime = 1;
  float minFlyingRocketTime = 0.9F, maxFlyingRocketTime = 1.5F;
  float movingScaleSize = 1.32F, yardScaleSize = 1.42F, defaultScaleSize = TargetOnBoardScale;
  float scaleUpTime = 0.12F, scaleDownTime = 0.16F;
  // The next flight home finishes the match for this seat, so it takes longer.
  bool isLastFlight = false;
  float lastFlightLength = 1.6F;  // times as long as others
  float tokenScaleUpTimeOffset = 0, tokenScaleDownTimeOffset = -0.12F;

  // Chooses the way and the trail for the coming moves, until it is called again.
  void PrepareMovingEffects(const TokenHolder& targetHolder, const TokenHolder* oldHolder, ETokenMoveType moveType,
                            int numberOfTilesMoving);
  // Moves the token to a point of the world and calls back when it is there, inside the call when `time` is not above 0.
  void MoveToPosition(Vec2 targetPosition, Callback<void()> onComplete, float time);
  // The move is over: its trail fades.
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
  // A size that is not above 0 stays as it is.
  void SetScaleSizes(float defaultScale, float movingScale, float yardScale);

  // Ends its motions where they are, without calling back.
  void StopTokenRoutines();

  // Celebrates that the token is home, the user's own more than others.
  void PlayEnterHomeEffect(bool isOwner);
  // Celebrates that its seat has finished.
  void PlayFinishEffect();
  // A reward that the token has earned flies from it to the seat's panel; an opponent's is not shown.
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
    float height = 0, tumbles = 0;  // of the figure, above the way
  };
  void StartMove(Routine routine);
  Routine MoveOverTiles(Vec2 target, float seconds, Callback<void()> onComplete);
  Routine Fly(Flight flight, Callback<void()> onComplete);
  void StartScale(Routine routine);
  Routine ScaleWithSpeed(float target, Callback<void()> onComplete);
  Routine ScaleInTime(float target, float seconds, AnimationCurve curve);

  Way way = Way::Tiles;
  BezierAnimationData bezierAnimationData;  // of the way from the yard
  int tilesMoving = 0;
  RoutineHandle fadeRoutine, moveRoutine, scaleRoutine;

  std::array<Ref<SceneObject>, 4> trails;  // made when first shown
  Ref<SceneObject> activeTrail, playerEntersHomeEffect, enemyEntersHomeEffect;
  int shownTrails = 0;
};

}  // namespace ludo
