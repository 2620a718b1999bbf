#pragma once

#include "platform/base/math.h"

namespace ludo {

// One finger on the interface, in screen pixels.
struct PointerEvent {
  Vec2 position;
  Vec2 pressPosition;  // where it went down
};

// A component that reacts to a finger on its object or on anything below that has no such component itself.
class PressTarget {
 public:
  virtual ~PressTarget() = default;
  // Whether it wants presses at all; if not, they go to the next one above.
  virtual bool HandlesPress() const { return true; }
  virtual void OnPress(const PointerEvent&) {}
  // The finger went up, or began to drag something else.
  virtual void OnRelease(const PointerEvent&) {}
  // After `OnRelease`, when the finger went up on the same object.
  virtual void OnClick(const PointerEvent&) {}
};

// A component that can be dragged. A drag begins once the finger has moved a little, and takes the press away from a widget inside.
class DragTarget {
 public:
  virtual ~DragTarget() = default;
  // Whether it wants drags in this direction. If no widget does, the nearest one that wants drags across gets it.
  virtual bool HandlesDrag(Vec2 /*direction*/) const { return true; }
  // A finger went down on it or on something inside.
  virtual void OnTouched() {}
  virtual void OnDragBegin(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
  // The wheel turned over it; tells whether it used that.
  virtual bool OnWheel(float /*steps*/) { return false; }
};

}  // namespace ludo
