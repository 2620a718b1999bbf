#pragma once

#include "platform/animation/skeleton.h"
#include "platform/object/component.h"

namespace ludo {

// The chest of the reward dialog: it drops in, opens, shows beside it how many cards it holds, and vanishes. Each sequence starts from a
// closed chest, whatever the one before left behind; its steps follow the events of the chest's animations.
class PostMatchChest : public Component {
 public:
  static constexpr const char *IdleClosed = "IdleClosed", *ChestDropping = "ChestDropping", *ChestOpening = "ChestOpening",
                              *ChestShooting = "ChestShooting", *ChestLanded = "ChestLanded", *ChestOpened = "ChestOpened",
                              *IdleOpened = "IdleOpened";

  static PostMatchChest& Build(SceneObject& parent);

  // In seconds: from landing to the counter card, and from `HideChest` until counter card and chest vanish.
  float ChestCardShowDelay = 0.15F, chestCounterCardDelay = 0.45F, chestHideDelay = 0.6F;
  Ref<SceneObject> chest;  // the figure on its shadow
  Ref<Skeleton> chestSkeleton;
  // The names of its animations.
  std::string idleClosed = "idleClosed", idleOpened = "idleOpened", droping = "droping", opening = "opening", shooting = "shooting";
  Ref<SceneObject> fXChestRaysBack, fXChestRaysFront, fXChestExplosion, fXChestDustBack, fXChestDustFront, fXCounterCardDissapear,
      fXChestDissapear, chestCounterCard;

  void OnCreate() override;
  // Lets a chest in the look of a stake (empty: the look it has) drop in and open. Tells when it has opened and when it has gone.
  void InitChestOpening(const std::string& feeMultiplierId, Callback<void()> onChestOpen, Callback<void()> onChestHide);
  // Lets counter card and chest vanish after their delays. Each call reports once more that the chest has gone.
  void HideChest();
  // Plays the animation of one of the states above; other names play nothing.
  void SetCharacterState(std::string_view state);
  // An animation that runs already is not started again.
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
  int sequence = 0;  // number of the present sequence; delayed steps of earlier ones do nothing
};

}  // namespace ludo
