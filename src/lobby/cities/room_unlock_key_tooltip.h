#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

class Animator;

// A key that spins into sight, flies to the middle of its object with a trail, and ends there in a burst. Its animator moves it; the trail
// and the burst follow the animator's state.
class RoomUnlockKeyTooltip : public Component {
 public:
  static RoomUnlockKeyTooltip& Build(SceneObject& parent);

  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Ref<Animator> keyTooltipAnimator;
  Ref<SceneObject> fXTooltipTrail, fXTooltipExplosion, tooltipImage;
};

}  // namespace ludo
