#pragma once

#include "platform/object/engine_object.h"

namespace ludo {

class Engine;

// A component that moves by itself in game time, such as an animator. It is registered here while it is active.
class Animated {
 public:
  virtual ~Animated() = default;
  virtual void AdvanceAnimation() = 0;
};

// Advances all animations once a frame, after the game's updates and before drawing: animators and skeletons, then tweens, then particles.
// Events depend on time alone, so a run without a screen raises the same ones.
class AnimationLoop {
 public:
  // Makes the engine's frames advance animations. Needed once for each engine; further calls do nothing.
  static void Start(Engine& engine);

  // For animated components: called when they become active and when they cease to be.
  static void Add(Animated& one);
  static void Remove(Animated& one);
};

}  // namespace ludo
