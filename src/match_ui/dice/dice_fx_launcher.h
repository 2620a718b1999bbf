#pragma once

#include "engine/events/gameplay_events.h"
#include "platform/animation/skeleton.h"

namespace ludo {

// The effects of a die that lands: dust, and a burst for a six. The third six in a row, which costs the player the dice, bursts in red.
class DiceFXLauncher : public Component {
 public:
  static constexpr const char *DiceLandingEventName = "SimpleLanding", *DiceRollingSixEventName = "RollingSix";

  // Adds the effects to a die of the interface.
  static DiceFXLauncher& Build(Skeleton& diceSkeleton);

  Ref<Skeleton> diceSkeleton;
  Ref<SceneObject> fXRollingSix, fXRollingThirdSix, fXDust;
  float delayStopFX = 1;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnGameplayEvent(const AGameplayEvent& gameplayEvent);
  void OnDiceEvent(const SkeletonEvent* event);
  void HideEffects();

  bool isPenalty = false;
};

}  // namespace ludo
