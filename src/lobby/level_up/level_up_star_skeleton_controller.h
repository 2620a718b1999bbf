#pragma once

#include "platform/animation/skeleton.h"

namespace ludo {

class LevelUpDialog;

// Plays the animations of the star in the level-up dialog: it appears, contracts and bursts. At the burst it tells the dialog to show the
// new number. The skeleton is on the same object.
class LevelUpStarSkeletonController : public Component {
 public:
  static constexpr const char *FirstEventName = "1stExplosion", *SecondEventName = "2ndExplosion", *ThirdEventName = "Bounce";
  static constexpr const char *ShowStateName = "Show", *IdleStaticStateName = "IdleStatic", *BounceStateName = "Bounce",
                              *UpdateLongStateName = "UpdateLong";
  static constexpr float LevelUpdateAnimationDelay = 0.45F, StarStaticAnimationDelay = 1.08F, UpdateLongSpeedUp = 1.25F;

  Ref<ludo::LevelUpDialog> LevelUpDialog;
  // Names of the skeleton's animations. `update_long` must raise the event of the second explosion, because the bounce waits for it.
  std::string starShow = "show", starLevelUpdateLong = "update_long", starBounce = "bounce", starStatic = "static";
  Ref<SceneObject> fXStarShow, fXLevelUpdatePreparation, fXLevelUpdateExplosion, fXRewardThrow;

  // Resets the star. Its animation starts when it is shown.
  void Init();
  void SetSkeletonState(std::string_view state);
  // Plays the effect for a reward that leaves the star.
  void ThrowReward();

  void OnCreate() override;

 private:
  void HideEffects();
  void SetAnimation(const std::string& animation, bool loop, float timeScale);
  void OnSkeletonEvent(const SkeletonEvent* event);
  Routine UpdateLevel();

  Ref<Skeleton> chestSkeleton;
  const SkeletonEvent *star1stExplosionEvent = nullptr, *star2ndExplosionEvent = nullptr, *starBounceEvent = nullptr;
  std::string currentState, currentAnimation;
};

}  // namespace ludo
