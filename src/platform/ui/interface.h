#pragma once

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

  // Whether the present press is the second tap of a double tap, and the widget was shown (`shownAt`) after the first one. The player then
  // didn't mean this widget.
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
