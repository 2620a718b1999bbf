#pragma once

#include <limits>

#include "platform/base/math.h"
#include "platform/object/scene_object.h"

namespace ludo {

class Selectable;

// Hands the player's taps, drags and keys to the widgets. When a frame begins, it finds the object under the finger in the picture that the
// player saw last. During the update it calls the widgets. Only after that the board gets its taps, and dialogs close when the player taps
// outside. A listener that throws doesn't stop the others. The first canvas after each start or restart of the app starts it.
class Interface {
 public:
  // Whether the finger (or the mouse) is over an interface object that takes taps, as it was when the frame began.
  static bool IsPointerOver();
  // The frontmost interface object that was under the pointer when the frame began. None if there was none, or if it has been hidden since.
  static SceneObject* PointedObject();

  // The widget that the finger presses. None if the finger came down beside all widgets, or is dragging another object.
  static Selectable* Pressed();

  // The widget that was pressed or activated last. Selecting another one, or none, ends a running edit first.
  static Selectable* Selected();
  static void Select(Selectable* widget);

  // Whether the finger taps on in one place, and what is there now isn't what it began to tap, or was shown since (`shownAt`). The player
  // can't have seen it yet, so the tap must have no effect. After a short pause, every tap counts again.
  static bool IsStrayTap(double shownAt = -std::numeric_limits<double>::infinity());
  // Says that a widget, or all that lies below an object, now offers something else, for example the same at another price. Taps that were
  // meant for the former offer don't count.
  static void OfferAnew(const SceneObject& object);

  static void Start();

 private:
  struct State;
  static void LatchPointer();
  static void HandleEvents();
  static void BeginPress();
  static void JudgeTap(Selectable* widget);
  static void MovePress();
  static void EndPress();
  static void TurnWheel(float steps);
  static State& Current();
};

}  // namespace ludo
