#pragma once

#include "platform/base/callback.h"
#include "platform/base/math.h"

namespace ludo {

// The screen the game is shown on, in pixels with the origin in the lower left corner. Set by the window, or by tests and tools that run
// the game without one.
class Screen {
 public:
  static Vec2 Size();
  // The part that no notch, rounded corner or system bar covers.
  static Rect SafeArea();
  static float Dpi();
  static void Set(Vec2 size, float dpi = 400);
  static void SetSafeArea(Rect area);
  // Raised inside the calls that change it.
  static Event<>& Changed();
};

}  // namespace ludo
