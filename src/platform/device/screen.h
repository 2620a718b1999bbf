#pragma once

#include "platform/base/callback.h"
#include "platform/base/math.h"

namespace ludo {

// The screen on which the game is shown, in pixels with the origin in the lower left corner. The window sets its size. Tests and tools that
// run the game without a window set it themselves.
class Screen {
 public:
  static Vec2 Size();
  // The part that no notch, rounded corner or system bar covers.
  static Rect SafeArea();
  static float Dpi();
  static void Set(Vec2 size, float dpi = 400);
  static void SetSafeArea(Rect area);
  // Raised inside `Set` and `SetSafeArea`.
  static Event<>& Changed();
};

}  // namespace ludo
