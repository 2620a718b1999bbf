/*
 * Drives the star through its animations by events of the skeleton rather than by time alone.
 * `Init` plays the first animation, whose first explosion event starts `UpdateLevel`, which plays
 * the long one. That one raises the second event, which makes the dialog show the new level and
 * switches on the explosion effect. The routine waits for this effect to be active and then lets
 * the star bounce.
 */
#include "lobby/level_up/level_up_star_skeleton_controller.h"

#include "lobby/level_up/level_up_dialog.h"

namespace ludo {

void LevelUpStarSkeletonController::OnCreate() {
  HideEffects();
  chestSkeleton = Object().Get<Skeleton>();
  star1stExplosionEvent = chestSkeleton->Data().FindEvent(FirstEventName);
  star2ndExplosionEvent = chestSkeleton->Data().FindEvent(SecondEventName);
  starBounceEvent = chestSkeleton->Data().FindEvent(ThirdEventName);
  chestSkeleton->onEvent.Add({this, &LevelUpStarSkeletonController::OnSkeletonEvent});
}

void LevelUpStarSkeletonController::HideEffects() {
  for (const auto& effect : {fXStarShow, fXLevelUpdatePreparation, fXLevelUpdateExplosion, fXRewardThrow}) effect->SetActive(false);
}

void LevelUpStarSkeletonController::Init() {
  // The explosion effect must be off again, because `UpdateLevel` takes its active state as the
  // sign of the burst.
  HideEffects();
  // Without this, `SetAnimation` would skip the first animation if it was also the last one
  // played.
  currentAnimation.clear();
  SetSkeletonState(ShowStateName);
}

void LevelUpStarSkeletonController::SetSkeletonState(std::string_view state) {
  currentState = state;
  if (state == IdleStaticStateName) SetAnimation(starStatic, true, 1);
  if (state == ShowStateName) SetAnimation(starShow, false, 1);
  if (state == BounceStateName) SetAnimation(starBounce, false, 1);
  if (state == UpdateLongStateName) SetAnimation(starLevelUpdateLong, false, UpdateLongSpeedUp);
}

void LevelUpStarSkeletonController::SetAnimation(const std::string& animation, bool loop, float timeScale) {
  if (std::exchange(currentAnimation, animation) != animation) chestSkeleton->SetAnimation(animation, loop, timeScale);
}

void LevelUpStarSkeletonController::OnSkeletonEvent(const SkeletonEvent* event) {
  if (event == star1stExplosionEvent) {
    fXStarShow->SetActive(true);
    StartRoutine(UpdateLevel());
  } else if (event == star2ndExplosionEvent) {
    LevelUpDialog->ShowCurrentLevel();
    fXLevelUpdateExplosion->SetActive(true);
  }
}

Routine LevelUpStarSkeletonController::UpdateLevel() {
  co_yield Seconds(LevelUpdateAnimationDelay);
  SetSkeletonState(UpdateLongStateName);
  fXLevelUpdatePreparation->SetActive(true);
  // At 1.25 times the speed, these 1.08 seconds cover 1.35 seconds of the animation.
  co_yield Seconds(StarStaticAnimationDelay);
  // Waits for the burst, however slow the frames are. If the bounce began before the burst, the dialog would never show the new level.
  while (!fXLevelUpdateExplosion->IsActiveSelf()) co_yield NextFrame();
  SetSkeletonState(BounceStateName);
}

void LevelUpStarSkeletonController::ThrowReward() {
  // Goes past the private `SetAnimation`, which would ignore a bounce that is already the current
  // one. Switching the effect off and on restarts it for a further reward.
  chestSkeleton->SetAnimation(starBounce, false, 2);
  fXRewardThrow->SetActive(false);
  fXRewardThrow->SetActive(true);
}

}  // namespace ludo
