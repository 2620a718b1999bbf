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

// The step of a frame's update in which a component is called. Within a step, components are called in the order of their creation. A class
// chooses its step with `static constexpr UpdateOrder updateOrder = ...;`
enum class UpdateOrder : uint8_t {
  Queue,      // runs actions that other threads, or earlier code, have queued
  BoardTaps,  // after the interface has taken its taps, before dialogs close on the same tap
  Default,
  Dialogs  // dialogs and popups, which close themselves on a tap outside
};

// A part of a scene object: the game's behaviour lives in classes derived from this. A scene object owns its components and the loop
// calls them; override only the callbacks you need (they must stay public), a class without them costs nothing per frame.
class Component : public EngineObject {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Default;

  // The scene object this belongs to. Not there yet in the constructor.
  SceneObject& Object() const { return *object; }
  // Whether it is switched on and its object is active in the scene.
  bool IsActive() const;
  bool IsEnabled() const { return enabled; }
  // Whether it is a `Visual`. Drawing asks this of every component.
  bool IsVisual() const { return callbacks & Visible; }
  void SetEnabled(bool on);

  // Removes only this component, inside the call.
  void DestroyNow();

  // Runs a routine of this component to its first wait; it ends with the component and when its object is hidden.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(RoutineHandle routine);
  void StopAllRoutines();
  // Calls back after this many seconds of game time, also while hidden, unless the component is destroyed by then. Any number may be
  // pending.
  void CallLater(double seconds, Callback<void()> call);

  // Called when the component is added and its authored fields are filled. While a scene or template is built, called once all of it is
  // there.
  virtual void OnCreate() {}
  // Each time it becomes active.
  virtual void OnEnable() {}
  // Once, before its first update.
  virtual void OnStart() {}
  virtual void OnFixedUpdate() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  // The app goes to the background (true) or comes back (false).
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
