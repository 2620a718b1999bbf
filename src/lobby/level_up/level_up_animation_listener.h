#pragma once

#include "platform/animation/animation_events.h"
#include "platform/object/scene_object.h"

namespace ludo {

// Passes the end of the clip in which a feature opens, on its own object, to the level-up dialog.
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
