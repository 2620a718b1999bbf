/*
 * Combines a component's own switch with the state of its object, and calls OnEnable or OnDisable
 * only when the result changes. Routines, delayed calls and the final burial are handed to the
 * engine.
 */
#include "platform/object/component.h"

#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"
#include "platform/object/scene_object.h"

namespace ludo {

bool Component::IsActive() const { return active; }

void Component::SetEnabled(bool on) {
  if (IsDestroyed() || enabled == on) return;
  enabled = on;
  RefreshActive();
}

void Component::RefreshActive() {
  bool now = created && enabled && !IsDestroyed() && object->IsActive();
  if (now == active) return;
  active = now;
  // A component that is only drawn, with no loop callbacks, never enters the start queue.
  if (now && (callbacks & ~Visible) != 0 && !started && !startQueued) {
    startQueued = true;
    Engine::Get().startQueue.push_back(this);
  }
  Guarded([&] { return ClassNameOf(*this); }, [&] { now ? OnEnable() : OnDisable(); });
}

void Component::DestroyNow() {
  if (IsDestroyed()) return;
  // Switching off first makes OnDisable run before OnDestroy.
  SetEnabled(false);
  StopAllRoutines();
  if (created) Guarded([&] { return ClassNameOf(*this); }, [&] { OnDestroy(); });
  // OnDestroy runs before the component is marked, so a nested call may have finished the work; it
  // must not be buried twice.
  if (IsDestroyed()) return;
  MarkDestroyed();
  std::erase(object->components, this);
  Engine::Get().Bury(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) { return Engine::Get().Routines().Start(*this, std::move(routine)); }

void Component::StopRoutine(RoutineHandle routine) { Engine::Get().Routines().Stop(routine); }

void Component::StopAllRoutines() { Engine::Get().Routines().StopAllOf(*this); }

void Component::CallLater(double seconds, Callback<void()> call) {
  Engine::Get().CallAfterGameTime(seconds, [self = Ref<Component>(this), call = std::move(call)] {
    if (self) call();
  });
}

}  // namespace ludo
