#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "platform/base/callback.h"
#include "platform/loop/routine.h"
#include "platform/object/engine_object.h"

namespace ludo {

class SceneObject;
class Visual;

// The step of a frame's update in which a component is called. Within a step, components are called in the order in which they first became
// active. A class chooses its step with `static constexpr UpdateOrder updateOrder = ...;`
enum class UpdateOrder : uint8_t {
  Queue,      // runs actions that other threads, or earlier code, have queued
  BoardTaps,  // taps on the board: after the interface has taken its taps, before dialogs close on the same tap
  Default,
  Dialogs  // dialogs and popups, which close themselves on a tap outside
};

// A part of a scene object. The game's behaviour lives in classes derived from this one. A scene object owns its components, and the loop
// calls them. Override only the callbacks that you need, because a class without them costs nothing per frame, and keep them public.
class Component : public EngineObject {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Default;

  // The scene object that this component belongs to. The constructor can't use it yet.
  SceneObject& Object() const { return *object; }
  // Whether this component is switched on and its object is active in the scene.
  bool IsActive() const;
  bool IsEnabled() const { return enabled; }
  // Whether this component is a `Visual`. Drawing asks this of every component, so the answer is stored.
  bool IsVisual() const { return callbacks & Visible; }
  void SetEnabled(bool on);

  // Removes this component at once. Its scene object stays.
  void DestroyNow();

  // Starts a routine, and runs it to its first wait inside this call. The routine ends when this component is destroyed or its object is
  // hidden.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(RoutineHandle routine);
  void StopAllRoutines();
  // Calls `call` after this many seconds of game time, also while the object is hidden, but not if the component is destroyed by then.
  // Several calls can be pending at once.
  void CallLater(double seconds, Callback<void()> call);

  // Called when the component is added and its authored fields are filled. While a scene or template is built, this waits until all of its
  // objects exist.
  virtual void OnCreate() {}
  // Called each time the component becomes active.
  virtual void OnEnable() {}
  // Called once, before the component's first update.
  virtual void OnStart() {}
  virtual void OnFixedUpdate() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  // Called when the app goes to the background (true) or comes back (false).
  virtual void OnAppPause(bool /*paused*/) {}
  virtual void OnAppQuit() {}

 private:
  friend class SceneObject;
  friend class Engine;
  friend class BuildQueue;

  enum Callbacks : uint8_t { Update = 1, LateUpdate = 2, FixedUpdate = 4, Start = 8, Visible = 16 };
  // Which of the loop's callbacks T overrides, and whether it is drawn.
  template <class T>
  static constexpr uint8_t CallbacksOf() {
    using Base = void (Component::*)();
    return static_cast<uint8_t>((std::is_same_v<decltype(&T::OnUpdate), Base> ? 0 : Update) |
                                (std::is_same_v<decltype(&T::OnLateUpdate), Base> ? 0 : LateUpdate) |
                                (std::is_same_v<decltype(&T::OnFixedUpdate), Base> ? 0 : FixedUpdate) |
                                (std::is_same_v<decltype(&T::OnStart), Base> ? 0 : Start) | (std::is_base_of_v<Visual, T> ? Visible : 0));
  }
  void RefreshActive();

  SceneObject* object = nullptr;
  Keep keepObject;
  uint8_t callbacks = 0;
  UpdateOrder order = UpdateOrder::Default;
  bool enabled = true, created = false, active = false, startQueued = false, started = false;
};

}  // namespace ludo
