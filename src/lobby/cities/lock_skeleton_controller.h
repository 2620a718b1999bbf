#pragma once

#include <string>
#include <string_view>

#include "platform/animation/skeleton.h"

namespace ludo {

// The padlock of a locked city, which hangs still or bursts open.
class LockSkeletonController : public Component {
 public:
  static constexpr const char *Static = "static", *Unlocking = "unlocking";

  static LockSkeletonController& Build(SceneObject& parent);

  // Closes the padlock.
  void Init();
  // `Static` loops, `Unlocking` plays once; any other name does nothing.
  void SetSkeletonState(std::string_view state);
  // Does nothing if this is the animation that was started last.
  void SetAnimation(std::string_view animation, bool loop, float timeScale);

 private:
  Ref<Skeleton> lockSkeleton;
};

}  // namespace ludo
