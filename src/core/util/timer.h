#pragma once

#include "platform/base/callback.h"
#include "platform/loop/routine.h"

namespace ludo {

// Measures real time, whatever the game's time scale, in waits that are checked at the end of each frame. It runs on CoroutineRunner and so
// outlives scenes; the code that made it owns it. Used as an endless ticker, a countdown, and a one-shot delay.
class Timer {
 public:
  // Length of one wait in seconds; read anew for each wait.
  float Frequency;
  // Total length of a looping timer in seconds; 0 or less is endless. Read only when the timer starts.
  float Interval;
  // Sum of all times that `onTick` has reported. The timer itself never resets it.
  float PastTime = 0;
  float LeftTime() const { return Interval - PastTime; }
  bool IsPlaying = false;

  Event<float> onTick;  // the real seconds since the last tick, usually a little more than `Frequency`
  Event<> onComplete;

  Timer(float frequency, bool isLooping, bool isPlaying, float interval);
  Timer(const Timer&) = delete;
  ~Timer();

  // Begins a full run. A run that is under way is dropped.
  void Start();
  // Ends the run at the end of this frame, after one more tick with the time that has passed until then. A one-shot timer also completes
  // then.
  void Pause() { IsPlaying = false; }
  // Stops at once and forgets all handlers.
  void Dispose();

 private:
  struct Running;
  static Routine Wait(std::shared_ptr<Running> running, double seconds);
  static Routine RunOnce(std::shared_ptr<Running> running);
  static Routine RunLooping(std::shared_ptr<Running> running);

  bool isLooping;
  RoutineHandle timerCoroutine;
  std::shared_ptr<Running> running;
};

}  // namespace ludo
