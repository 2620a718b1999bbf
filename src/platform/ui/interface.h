#pragma once

#include "platform/base/math.h"
#include "platform/object/scene_object.h"

namespace ludo {

class Selectable;

// Hands the player's taps, drags and keys to the widgets. When a frame begins, it finds the object under the finger in the picture that the
// player saw last. During the update it calls the widgets, before the board gets its taps and before dialogs close on them. A listener that
// throws doesn't stop the others. The first canvas of an app life starts it.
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
