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
  // Whether this component wants presses at all. If not, they go to the next press target above.
  virtual bool HandlesPress() const { return true; }
  virtual void OnPress(const PointerEvent&) {}
  // The finger went up, or began to drag something else.
  virtual void OnRelease(const PointerEvent&) {}
  // Called after `OnRelease`, if the finger went up on the same object.
  virtual void OnClick(const PointerEvent&) {}
};

// A component that can be dragged. A drag begins once the finger has moved a little, and takes the press away from a widget inside.
class DragTarget {
 public:
  virtual ~DragTarget() = default;
  // Whether this component wants drags in this direction. If none under the finger does, the drag goes to the nearest one that wants drags
  // at a right angle to it.
  virtual bool HandlesDrag(Vec2 /*direction*/) const { return true; }
  // A finger went down on this object or on one below it.
  virtual void OnTouched() {}
  virtual void OnDragBegin(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
  // The mouse wheel was turned over this object. Returns whether the component has used the turn.
  virtual bool OnWheel(float /*steps*/) { return false; }
};

}  // namespace ludo
