#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <utility>

#include "platform/base/callback.h"
#include "platform/object/engine_object.h"

namespace ludo {

// Names a started routine. Harmless to keep and to use after the routine has ended.
struct RoutineHandle {
  uint64_t number = 0;
  // Whether the routine has been started, and has neither ended nor been stopped.
  bool IsRunning() const;
  friend bool operator==(RoutineHandle, RoutineHandle) = default;
};

// What a routine waits for when it yields. Make one with the functions below.
struct Wait {
  enum class Kind : uint8_t { NextFrame, EndOfFrame, Seconds, Routine, SceneLoad };
  Kind kind = Kind::NextFrame;
  double seconds = 0;
  RoutineHandle routine;

  Wait() = default;
  explicit Wait(Kind kind, double seconds = 0) : kind(kind), seconds(seconds) {}
  // Waits until another started routine has ended. If the waiting routine is stopped, the other one runs on.
  Wait(RoutineHandle routine) : kind(Kind::Routine), routine(routine) {}
};

// Waits for the next frame; the routine never goes on in the same frame.
inline Wait NextFrame() { return Wait(Wait::Kind::NextFrame); }
// Waits until this frame has been laid out and drawn.
inline Wait EndOfFrame() { return Wait(Wait::Kind::EndOfFrame); }
// Waits for this many seconds of game time; 0 or less waits for the next frame.
inline Wait Seconds(double seconds) { return Wait(Wait::Kind::Seconds, seconds); }
// Waits until a requested scene load has been carried out.
inline Wait SceneLoaded() { return Wait(Wait::Kind::SceneLoad); }

// A frame-stepped routine: a coroutine that yields waits.
//   Routine Door::Open() { while (angle < 90) { Turn(Time::Delta()); co_yield NextFrame(); } }
// Calling the function only makes the routine. `Component::StartRoutine` runs it to its first wait, and later frames continue it. It ends
// silently when its component is destroyed or hidden. If the function is a member, its object stays in memory as long as the routine does.
// Pass parameters by value.
class Routine {
 public:
  struct promise_type {
    promise_type() = default;
    template <class Self, class... Args>
    explicit promise_type(Self& self, Args&...) {
      if constexpr (std::is_base_of_v<EngineObject, std::remove_cvref_t<Self>>)  // g++ 12 passes a reference type here
        keep = Keep(self);
      else if constexpr (requires { self.weak_from_this(); })
        shared = self.weak_from_this().lock();
    }
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always yield_value(Wait next) {
      wait = next;
      return {};
    }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    Wait wait;
    std::exception_ptr error;
    Keep keep;
    std::shared_ptr<const void> shared;
  };

  Routine() = default;
  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle, other.handle);
    return *this;
  }
  ~Routine() {
    if (handle) handle.destroy();
  }

  // Runs the routine to its next wait. Returns false when the routine has ended. An exception ends the routine, and passes to the caller.
  bool Advance();
  // The wait at which the routine has stopped.
  const Wait& Current() const { return handle.promise().wait; }
  explicit operator bool() const { return static_cast<bool>(handle); }

 private:
  explicit Routine(std::coroutine_handle<promise_type> handle) : handle(handle) {}
  std::coroutine_handle<promise_type> handle;
};

// Calls `onComplete` after this many seconds of game time. Unlike a `Component::CallLater`, this routine can be stopped, and it ends when
// the object of its component is hidden.
Routine WaitForSeconds(double seconds, Callback<void()> onComplete);

}  // namespace ludo
