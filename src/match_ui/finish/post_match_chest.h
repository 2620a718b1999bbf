#pragma once

#include "platform/animation/skeleton.h"
#include "platform/object/component.h"

namespace ludo {

// The chest of the reward dialog: it drops in, opens, shows beside it how many cards it holds, and vanishes. Each opening starts with a
// closed chest, even if the one before was not finished. Events of the chest's animations start the next steps.
class PostMatchChest : public Component {
 public:
  static constexpr const char *IdleClosed = "IdleClosed", *ChestDropping = "ChestDropping", *ChestOpening = "ChestOpening",
                              *ChestShooting = "ChestShooting", *ChestLanded = "ChestLanded", *ChestOpened = "ChestOpened",
                              *IdleOpened = "IdleOpened";

  static PostMatchChest& Build(SceneObject& parent);

  // Seconds: from the landing until the counter card appears, and from `HideChest` until the counter card and the chest vanish.
  float ChestCardShowDelay = 0.15F, chestCounterCardDelay = 0.45F, chestHideDelay = 0.6F;
  Ref<SceneObject> chest;  // the figure on its shadow
  Ref<Skeleton> chestSkeleton;
  // The names of its animations.
  std::string idleClosed = "idleClosed", idleOpened = "idleOpened", droping = "droping", opening = "opening", shooting = "shooting";
  Ref<SceneObject> fXChestRaysBack, fXChestRaysFront, fXChestExplosion, fXChestDustBack, fXChestDustFront, fXCounterCardDissapear,
      fXChestDissapear, chestCounterCard;

  void OnCreate() override;
  // Lets a chest in the look of this stake drop in and open. With an empty id, it keeps its look. Calls back when it has opened and when it
  // has vanished.
  void InitChestOpening(const std::string& feeMultiplierId, Callback<void()> onChestOpen, Callback<void()> onChestHide);
  // Lets the counter card and the chest vanish after their delays. If this is called twice, `onChestHide` is called twice too.
  void HideChest();
  // Plays the animation of one of the states above; other names play nothing.
  void SetCharacterState(std::string_view state);
  // Does nothing if this animation was also the last one to be started.
  void SetAnimation(const std::string& animation, bool loop, float timeScale);

 private:
  void Reset();
  void After(double seconds, void (PostMatchChest::*step)());
  void ChestEvents(const SkeletonEvent* event);
  void AnimationCompleted(std::string animation);
  void ChestCardShow();
  void ChestCardHide();
  void ChestHide();

  const SkeletonEvent *chestLandEvent = nullptr, *chestOpenEvent = nullptr;
  Callback<void()> onChestOpenningComplete, onChestHide;
  std::string currentState, currentAnimation;
  int sequence = 0;  // number of the present opening, so that delayed steps of earlier ones do nothing
};

}  // namespace ludo
