#include "platform/ui/interface.h"

#include <optional>
#include <vector>

#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/device/input.h"
#include "platform/loop/engine.h"
#include "platform/loop/time.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout.h"
#include "platform/ui/pointer_targets.h"
#include "platform/ui/selectable.h"
#include "platform/ui/tap_search.h"

namespace ludo {

struct Interface::State {
  bool started = false;
  Ref<SceneObject> pointed;  // what the pointer is over
  bool isOver = false;       // whether an object was under the pointer, even if that object is gone by now
  Vec2 latchedAt{-1, -1};
  Ref<Selectable> selected;

  Vec2 lastTapPosition;
  double lastTapAt = -10;
  uint64_t lastTapFrame = 0;
  std::optional<double> firstTapAt;  // the time of the first tap, if the last press was the second one of a double tap

  // The running press: the object under the finger, the one that was told of the press, and the one that is dragged.
  Ref<SceneObject> touched, pressed, dragged;
  bool isDown = false, isDragging = false;
  Vec2 pressPosition, lastPosition;

  PointerEvent Event() const { return {Input::PointerPosition(), pressPosition}; }
};

namespace {

// How far a finger may move before its press becomes a drag, in canvas units.
constexpr float dragThreshold = 24;
// The most time and distance between the two taps of a double tap. What the first tap opens is on the screen only some frames later. On a
// slow phone these frames take longer than a double tap, so a second tap within this many frames counts, too.
constexpr double doubleTapSeconds = 0.3;
constexpr uint64_t doubleTapFrames = 4;
constexpr float doubleTapDistance = 112;

// Calls `action` for each active component of an object that is a T. If one throws, this is logged, and the others are still called.
template <class T, class F>
void ForParts(const Ref<SceneObject>& object, F action, bool alsoHidden = false) {
  if (!object) return;
  for (Component* one : std::vector(object->Components())) {
    if (one->IsDestroyed() || !(one->IsActive() || alsoHidden)) continue;
    if (T* part = dynamic_cast<T*>(one)) Guarded([&] { return ClassNameOf(*one); }, [&] { action(*part); });
  }
}

// The nearest object, from this one upwards, with an active component that is a T and for which `suits` returns true.
template <class T, class F>
SceneObject* Nearest(SceneObject* from, F suits) {
  for (SceneObject* object = from; object; object = object->Parent()) {
    bool found = false;
    ForParts<T>(object, [&](T& part) { found = found || suits(part); });
    if (found) return object;
  }
  return nullptr;
}

SceneObject* NearestPressTarget(SceneObject* from) {
  return Nearest<PressTarget>(from, [](PressTarget& target) { return target.HandlesPress(); });
}

}  // namespace

Interface::State& Interface::Current() {
  static AppStatic<State> state;
  return *state;
}

void Interface::Start() {
  if (std::exchange(Current().started, true)) return;
  Layout::Start();
  Engine& engine = Engine::Get();
  engine.AddHook(FrameStep::Input, LatchPointer);
  engine.AddHook(FrameStep::InterfaceEvents, HandleEvents);
  engine.AddHook(FrameStep::Layout, Layout::UpdateAll);
}

bool Interface::IsPointerOver() { return Current().isOver; }

SceneObject* Interface::PointedObject() {
  SceneObject* object = Current().pointed.Get();
  return object && object->IsActive() ? object : nullptr;
}

void Interface::LatchPointer() {
  State& state = Current();
  Vec2 position = Input::PointerPosition();
  bool isBusy = Input::IsPointerDown() || Input::WasPointerReleased() || Input::Wheel() != 0;
  if (!isBusy && position == state.latchedAt) return;
  state.latchedAt = position;
  state.pointed = TapSearch::At(position);
  state.isOver = state.pointed != nullptr;
}

Selectable* Interface::Pressed() { return Current().pressed ? Current().pressed->Get<Selectable>() : nullptr; }

Selectable* Interface::Selected() { return Current().selected.Get(); }

void Interface::Select(Selectable* widget) {
  State& state = Current();
  Selectable* old = state.selected.Get();
  if (old == widget) return;
  state.selected = widget;
  if (old) Guarded([&] { return ClassNameOf(*old); }, [&] { old->OnDeselect(); });
  // A listener of the ended edit may have selected something else.
  if (!widget || state.selected != widget) return;
  Guarded([&] { return ClassNameOf(*widget); }, [&] { widget->OnSelect(); });
  ForParts<EventTrigger>(widget->Object(), [&](EventTrigger& trigger) { trigger.Tell(TriggerType::Select, state.Event()); });
}

void Interface::HandleEvents() {
  if (InputField* field = InputField::Edited()) field->HandleKeys();
  if (Input::WasPointerPressed()) BeginPress();
  if (Current().isDown) MovePress();
  if (Input::WasPointerReleased()) EndPress();
  if (float steps = Input::Wheel(); steps != 0) TurnWheel(steps);
}

void Interface::BeginPress() {
  State& state = Current();
  state.isDown = true;
  state.isDragging = false;
  state.pressPosition = state.lastPosition = Input::PointerPosition();
  state.dragged = nullptr;
  state.touched = PointedObject();

  SceneObject* widget = Nearest<Selectable>(state.touched.Get(), [](Selectable&) { return true; });
  Selectable* selectable = widget ? widget->Get<Selectable>() : nullptr;
  const double now = Time::UnscaledNow();
  const bool isNearLast = (state.pressPosition - state.lastTapPosition).Length() < doubleTapDistance * Canvas::PixelsPerUnit();
  const bool isSoon = now - state.lastTapAt < doubleTapSeconds || Time::FrameCount() - state.lastTapFrame < doubleTapFrames;
  state.firstTapAt = isNearLast && isSoon ? std::optional(state.lastTapAt) : std::nullopt;
  state.lastTapAt = now;
  state.lastTapFrame = Time::FrameCount();
  state.lastTapPosition = state.pressPosition;
  if (selectable && IsStrayTap(selectable->shownAt)) {
    state.touched = state.pressed = nullptr;
    return;
  }

  // If this press ends the edit of a text, that happens first. So the pressed widget finds the final text.
  Select(selectable && selectable->IsInteractable() ? selectable : nullptr);

  for (SceneObject* object = state.touched.Get(); object; object = object->Parent())
    ForParts<DragTarget>(object, [](DragTarget& target) { target.OnTouched(); });
  state.pressed = NearestPressTarget(state.touched.Get());
  ForParts<PressTarget>(state.pressed, [&](PressTarget& target) { target.OnPress(state.Event()); });
}

bool Interface::IsStrayTap(double shownAt) { return Current().firstTapAt && shownAt >= *Current().firstTapAt; }

void Interface::MovePress() {
  State& state = Current();
  Vec2 position = Input::PointerPosition(), way = position - state.pressPosition;
  if (!state.isDragging) {
    const float threshold = dragThreshold * Canvas::PixelsPerUnit();
    if (way.Length() < threshold) return;
    state.isDragging = true;
    SceneObject* target = Nearest<DragTarget>(state.touched.Get(), [&](DragTarget& one) { return one.HandlesDrag(way); });
    if (!target) target = Nearest<DragTarget>(state.touched.Get(), [&](DragTarget& one) { return one.HandlesDrag({way.y, way.x}); });
    state.dragged = target;
    if (target && state.pressed != target) {
      ForParts<PressTarget>(state.pressed, [&](PressTarget& one) { one.OnRelease(state.Event()); });
      state.pressed = nullptr;
    }
    // On a slow phone the finger can be far away by now. The drag begins where it passed the threshold.
    const Vec2 begin = state.pressPosition + way * (threshold / way.Length());
    ForParts<DragTarget>(state.dragged, [&](DragTarget& one) { one.OnDragBegin({begin, state.pressPosition}); });
  }
  if (position == state.lastPosition) return;
  state.lastPosition = position;
  ForParts<DragTarget>(state.dragged, [&](DragTarget& one) { one.OnDrag(state.Event()); });
}

void Interface::EndPress() {
  State& state = Current();
  if (!std::exchange(state.isDown, false)) return;
  Ref<SceneObject> pressed = std::exchange(state.pressed, nullptr), dragged = std::exchange(state.dragged, nullptr);
  // Objects that were hidden meanwhile are told as well, because every listener that was told of a press must hear of its end.
  ForParts<PressTarget>(
      pressed, [&](PressTarget& target) { target.OnRelease(state.Event()); }, true);
  if (state.isDragging)
    ForParts<DragTarget>(
        dragged, [&](DragTarget& target) { target.OnDragEnd(state.Event()); }, true);
  if (pressed && pressed == NearestPressTarget(PointedObject()))
    ForParts<PressTarget>(pressed, [&](PressTarget& target) { target.OnClick(state.Event()); });
}

void Interface::TurnWheel(float steps) {
  Nearest<DragTarget>(PointedObject(), [&](DragTarget& target) { return target.OnWheel(steps); });
}

}  // namespace ludo
