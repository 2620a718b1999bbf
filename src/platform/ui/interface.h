#pragma once

#include "platform/base/math.h"
#include "platform/object/scene_object.h"

namespace ludo {

class Selectable;

// The interface's part in every frame. When a frame begins it settles what the finger is over, from what the player saw last; later it
// hands presses, clicks, drags and keys to the widgets, before the board gets its taps and before dialogs close on them. Every listener
// stands behind the barrier. The first canvas of an app life starts it.
class Interface {
 public:
  // Whether the finger (or the mouse) is over an interface object that takes taps, as it was when the frame began.
  static bool IsPointerOver();
  // The frontmost such object; none when there is none, or when it has been hidden since.
  static SceneObject* PointedObject();

  // The widget that the finger holds; none when it came down on no widget, or drags something.
  static Selectable* Pressed();

  // The widget that was pressed or activated last. Selecting another one, or none, ends a running edit first.
  static Selectable* Selected();
  static void Select(Selectable* widget);

  // Whether this is the second press of a double tap. It was meant for the widgets that were there at the first press, not for one that has
  // been shown since.
  static bool IsStrayTap(double shownAt);

  static void Start();

 private:
  struct State;
  static void LatchPointer();
  static void HandleEvents();
  static void BeginPress();
  static void MovePress();
  static void EndPress();
  static void TurnWheel(float steps);
  static State& Current();
};

}  // namespace ludo
