/*
 * Builds a lock with its skeleton and switches it between resting and unlocking. Init puts it into
 * the resting state, and both ways in pass through SetAnimation, which leaves a running animation
 * alone.
 */
#include "lobby/cities/lock_skeleton_controller.h"

#include "core/theme/theme.h"

namespace ludo {

LockSkeletonController& LockSkeletonController::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "LockSkeleton");
  Skeleton& skeleton = object.Add<Skeleton>([](Skeleton& lock) { lock.SetData("city_lock"); });
  return object.Add<LockSkeletonController>([&](LockSkeletonController& controller) { controller.lockSkeleton = skeleton; });
}

void LockSkeletonController::Init() { SetSkeletonState(Static); }

void LockSkeletonController::SetSkeletonState(std::string_view state) {
  // Other states are ignored. The resting state loops, while unlocking plays once.
  if (state == Static || state == Unlocking) SetAnimation(state, state == Static, 1);
}

void LockSkeletonController::SetAnimation(std::string_view animation, bool loop, float timeScale) {
  if (lockSkeleton->CurrentAnimation() != animation) lockSkeleton->SetAnimation(animation, loop, timeScale);
}

}  // namespace ludo
