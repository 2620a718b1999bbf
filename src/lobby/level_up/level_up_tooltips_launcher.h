#pragma once

#include "platform/animation/animator.h"
#include "platform/object/scene_object.h"

namespace ludo {

// A small star that flies from the large one into the feature's bar, and bursts there.
class LevelUpStarTooltip : public Component {
 public:
  // States of its animator.
  static constexpr const char *Empty = "Empty", *StarTooltipFlyingStateName = "A_UI_LevelUp_StarTooltipFlying_001";

  // The star lands on the bar at the distance `x` from the bar's middle. `side` is 1 or -1, the side to which its way bends.
  static LevelUpStarTooltip& Build(SceneObject& parent, float x, float side);

  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Ref<Animator> starTooltipAnimator;
  Ref<SceneObject> fXTooltipTrail, fXTooltipExplosion, tooltipImage;
};

// Sends off three of these small stars, one after the other, each time the launcher is shown.
class LevelUpTooltipsLauncher : public Component {
 public:
  // Builds the launcher, switched off.
  static LevelUpTooltipsLauncher& Build(SceneObject& parent);

  void OnCreate() override { HideTooltips(); }
  void OnEnable() override;
  void OnDisable() override { HideTooltips(); }

 private:
  void HideTooltips();
  void Show2ndTooltip();
  void Show3rdTooltip() { tooltip3->Object().SetActive(true); }

  float delayBetweenTooltips = 0.2F;
  Ref<LevelUpStarTooltip> tooltip1, tooltip2, tooltip3;
};

}  // namespace ludo
