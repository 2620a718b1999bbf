#pragma once

#include "platform/animation/animation_events.h"
#include "platform/object/scene_object.h"

namespace ludo {

// Tells the level-up dialog when the animation in which a feature opens has ended. Sits on the animated object.
class LevelUpAnimationListener : public Component {
 public:
  void Init(Callback<void()> onEnd) { onFeatureUnlockEnd = std::move(onEnd); }
  void FeatureUnlocked() { onFeatureUnlockEnd(); }

  void OnCreate() override {
    Object().GetOrAdd<AnimationEvents>().On("FeatureUnlocked", {this, &LevelUpAnimationListener::FeatureUnlocked});
  }

 private:
  Callback<void()> onFeatureUnlockEnd;
};

}  // namespace ludo
