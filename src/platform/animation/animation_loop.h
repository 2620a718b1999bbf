#pragma once

#include "platform/object/engine_object.h"

namespace ludo {

class Engine;

// Something that plays on by itself in game time. Registered while it is active.
class Animated {
 public:
  virtual ~Animated() = default;
  virtual void AdvanceAnimation() = 0;
};

// Moves everything that is animated on, once a frame, after the game's updates and before it is drawn: animators and skeletons, then
// tweens, then particles. Events fire here, from time alone, so a run without a screen goes through the same ones.
class AnimationLoop {
 public:
  // Makes the engine's frames advance animations. Needed once for each engine; further calls do nothing.
  static void Start(Engine& engine);

  // For animated components: called when they become active and when they cease to be.
  static void Add(Animated& one);
  static void Remove(Animated& one);
};

}  // namespace ludo
