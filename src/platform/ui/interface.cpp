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

  // A finger that taps on in one place: where, since when, and when it did so last.
  Vec2 tapPlace;
  double tapsSince = -10, lastTapAt = -10;
  uint64_t lastTapFrame = 0;
  std::optional<Ref<Selectable>> meant;  // the widget that these taps are for; none if they began beside all widgets
  bool isStray = false;                  // whether the last one has met something else, and doesn't count
  double straysSince = -10;              // since when this is so

  // The running press: the object under the finger, the one that was told of the press, and the one that is dragged.
  Ref<SceneObject> touched, pressed, dragged;
  bool isDown = false, isDragging = false;
  Vec2 pressPosition, lastPosition;

  PointerEvent Event() const { return {Input::PointerPosition(), pressPosition}; }
};

namespace {

// How far a finger may move before its press becomes a drag, in canvas units.
constexpr float dragThreshold = 24;
// The most time and distance between two taps of a finger that taps on in one place. Nobody sees something new, understands it and taps it
// in less time. What a tap opens is on the screen only some frames later. On a slow phone these frames take longer, so a tap within this
// many frames counts, too.
constexpr double tapOnSeconds = 0.4;
constexpr uint64_t tapOnFrames = 4;
constexpr float tapOnDistance = 112;
// A button that comes where such a finger taps on nothing is one that the player has waited for, for example to go on after a reward. It
// counts once it has been there for so long that they have seen it.
constexpr double awaitedSeconds = 0.9;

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

Selectable* NearestWidget(SceneObject* from) {
  SceneObject* object = Nearest<Selectable>(from, [](Selectable&) { return true; });
  return object ? object->Get<Selectable>() : nullptr;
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

  Selectable* widget = NearestWidget(state.touched.Get());
  JudgeTap(widget);
  state.pressed = nullptr;
  if (state.isStray) return;  // it can still become a drag

  // If this press ends the edit of a text, that happens first. So the pressed widget finds the final text.
  Select(widget && widget->IsInteractable() ? widget : nullptr);

  for (SceneObject* object = state.touched.Get(); object; object = object->Parent())
    ForParts<DragTarget>(object, [](DragTarget& target) { target.OnTouched(); });
  state.pressed = NearestPressTarget(state.touched.Get());
  ForParts<PressTarget>(state.pressed, [&](PressTarget& target) { target.OnPress(state.Event()); });
}

// Decides whether the tap that has just begun counts. It doesn't while the finger taps on in one place and finds another widget there than
// it began with.
void Interface::JudgeTap(Selectable* widget) {
  State& state = Current();
  const double now = Time::UnscaledNow();
  const bool isThere = (state.pressPosition - state.tapPlace).Length() < tapOnDistance * Canvas::PixelsPerUnit();
  const bool isSoon = now - state.lastTapAt < tapOnSeconds || Time::FrameCount() - state.lastTapFrame < tapOnFrames;
  state.lastTapAt = now;
  state.lastTapFrame = Time::FrameCount();
  const auto isMeant = [&](const Selectable* one) { return state.meant ? one && *state.meant == one : !one; };
  const bool isNew = widget && widget->shownAt >= state.tapsSince;
  if (!isThere || !isSoon) {
    state.isStray = false;
    state.tapsSince = now;
  } else if (isMeant(NearestWidget(TapSearch::At(state.tapPlace))) && (isMeant(widget) || !isNew)) {
    state.isStray = false;  // also when the finger has gone on to a neighbour that has been there all the time
  } else {
    if (!state.isStray) state.straysSince = now;
    const bool isAwaited = !widget || (!state.meant && isNew);
    state.isStray = !isAwaited || now - state.straysSince < awaitedSeconds;
    if (state.isStray) return;
  }
  state.tapPlace = state.pressPosition;
  state.meant = widget ? std::optional(Ref(*widget)) : std::nullopt;
}

bool Interface::IsStrayTap(double shownAt) { return Current().isStray || shownAt >= Current().tapsSince; }

void Interface::OfferAnew(const SceneObject& object) {
  std::optional<Ref<Selectable>>& meant = Current().meant;
  if (meant && *meant && (&(*meant)->Object() == &object || (*meant)->Object().IsChildOf(object))) *meant = nullptr;
}

void Interface::MovePress() {
  State& state = Current();
  Vec2 position = Input::PointerPosition(), way = position - state.pressPosition;
  if (!state.isDragging) {
    const float threshold = dragThreshold * Canvas::PixelsPerUnit();
    if (way.Length() < threshold) return;
    state.isDragging = true;
    state.lastTapAt = -10;  // the next tap is meant for what the player sees after the drag
    state.lastTapFrame = 0;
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
