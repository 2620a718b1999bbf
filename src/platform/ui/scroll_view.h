#pragma once

#include "platform/base/callback.h"
#include "platform/ui/layout.h"
#include "platform/ui/pointer_targets.h"

namespace ludo {

// Shows how much of a scroll view's content is in sight, and where: its handle is stretched to that part of the bar.
class ScrollBar : public Component {
 public:
  Ref<SceneObject> handle;
  Axis axis = Axis::Vertical;
  // Hides the handle while everything is in sight.
  bool hidesWhenUseless = true;

  void Show(float position, float share);
};

// A window onto larger content. Fingers drag the content. It coasts on when thrown, and springs back when pulled over its ends. Put a
// `Mask` on the viewport to cut the content off. Positions run from 0 (left, bottom) to 1 (right, top) and may lie outside while the
// content is pulled over an end; content that fits entirely is at 0.
class ScrollView : public Component, public DragTarget, public LayoutFollower {
 public:
  // The object that moves. Its pivot decides which end stays in place when its size changes.
  Ref<SceneObject> content;
  // The area in which the content moves; without one, this object.
  Ref<SceneObject> viewport;
  Ref<ScrollBar> horizontalBar, verticalBar;
  bool horizontal = false, vertical = true;
  bool inertia = true;
  // Lets the content be pulled over its ends a little.
  bool elastic = true;
  // Whether the mouse wheel moves the content. If not, another widget can use the wheel.
  bool takesWheel = true;
  // The share of its speed that the content keeps after a second of coasting.
  float decelerationRate = 0.135F;

  // Raised with the position whenever it has changed, by a finger or by code.
  Event<Vec2> onValueChanged;

  Vec2 Position();
  float HorizontalPosition() { return Position().x; }
  float VerticalPosition() { return Position().y; }
  // Moves the content at once, and ends its motion.
  void SetHorizontalPosition(float value) { SetPosition(Axis::Horizontal, value); }
  void SetVerticalPosition(float value) { SetPosition(Axis::Vertical, value); }
  // Speed of the content in units a second.
  Vec2 Velocity() const { return velocity; }
  void StopMovement() { velocity = {}; }
  bool IsDragging() const { return dragging; }
  SceneObject& Viewport() const { return viewport ? *viewport : Object(); }

  void OnEnable() override;
  void OnDisable() override;
  bool HandlesDrag(Vec2 direction) const override;
  void OnTouched() override;
  void OnDragBegin(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  bool OnWheel(float steps) override;
  void OnLayoutSettled() override;

 private:
  friend class RecyclingList;

  // The content's rectangle in the viewport's space, and the viewport's own.
  struct Bounds {
    Rect content, view;
  };
  Bounds Measure() const;
  // How far the content, once moved by `moved`, would have to go back to fill the view again.
  Vec2 Overshoot(Vec2 moved) const;
  void SetPosition(Axis axis, float value);
  void MoveContent(Vec2 by);
  // Updates the bars, and tells the listeners if the position has changed.
  void Report();
  void KeepMoving();
  Routine Move();
  bool Step(float seconds);

  Callback<void()> onMoved;  // set by the `RecyclingList` that fills this view
  Vec2 velocity, told;       // `told`: the position that listeners know
  Vec2 dragFrom, contentFrom, lastContent;
  bool dragging = false;
  RoutineHandle moving;
};

}  // namespace ludo
