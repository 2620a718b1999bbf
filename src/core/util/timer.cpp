/*
 * Runs a timer as a routine that starts a second routine for each wait, then raises the events.
 * Both hold the shared `Running` record instead of the timer, because handlers may destroy the
 * timer while a routine is still under way. `IsPlaying` links the two sides: clearing it lets the
 * wait end at the next check.
 */
#include "core/util/timer.h"

#include "core/singletons/coroutine_runner.h"
#include "platform/loop/time.h"

namespace ludo {

// What the routines know of their timer. `timer` is null once the timer is destroyed.
struct Timer::Running {
  Timer* timer;
};

Timer::Timer(float frequency, bool isLooping, bool isPlaying, float interval)
    : Frequency(frequency), Interval(interval), isLooping(isLooping), running(std::make_shared<Running>(Running{this})) {
  if (isPlaying) Start();
}

Timer::~Timer() {
  running->timer = nullptr;
  if (CoroutineRunner* runner = CoroutineRunner::InstanceIfAny()) runner->StopRoutine(timerCoroutine);
}

void Timer::Start() {
  CoroutineRunner* runner = CoroutineRunner::Instance();
  if (!runner) return;
  // Also stops a routine that was paused in this frame. Otherwise that routine would see `IsPlaying` set again, and go on beside the new
  // one.
  runner->StopRoutine(timerCoroutine);
  // Must be set before the routine starts, because `RunLooping` ends as soon as it finds it false.
  IsPlaying = true;
  timerCoroutine = runner->StartRoutine(isLooping ? RunLooping(running) : RunOnce(running));
}

void Timer::Dispose() {
  IsPlaying = false;
  if (CoroutineRunner* runner = CoroutineRunner::InstanceIfAny()) runner->StopRoutine(timerCoroutine);
  timerCoroutine = {};
  onTick.Clear();
  onComplete.Clear();
}

Routine Timer::Wait(std::shared_ptr<Running> running, double seconds) {
  int64_t destination = Time::UnscaledMicros() + static_cast<int64_t>(seconds * 1e6);
  // Checks only after yielding, so even a wait of 0 seconds takes until the end of a frame.
  do {
    co_yield EndOfFrame();
  } while (running->timer && running->timer->IsPlaying && Time::UnscaledMicros() < destination);
}

Routine Timer::RunOnce(std::shared_ptr<Running> running) {
  int64_t start = Time::UnscaledMicros();
  co_yield CoroutineRunner::Instance()->StartRoutine(Wait(running, running->timer->Frequency));
  if (!running->timer) co_return;
  float elapsed = static_cast<float>(Time::UnscaledMicros() - start) / 1e6F;
  // Added before the tick, so that handlers already see the new sum in `PastTime` and `LeftTime`.
  running->timer->PastTime += elapsed;
  running->timer->onTick.Raise(elapsed);
  // Asks anew after each event, since a handler may have destroyed the timer.
  if (running->timer) running->timer->onComplete.Raise();
  if (running->timer) running->timer->Dispose();
}

Routine Timer::RunLooping(std::shared_ptr<Running> running) {
  float remaining = running->timer->Interval;
  bool mustComplete = remaining > 0;
  int64_t start = Time::UnscaledMicros();
  while (running->timer && running->timer->IsPlaying) {
    float frequency = running->timer->Frequency;
    co_yield CoroutineRunner::Instance()->StartRoutine(Wait(running, frequency));
    if (!running->timer) co_return;
    float elapsed = static_cast<float>(Time::UnscaledMicros() - start) / 1e6F;
    running->timer->PastTime += elapsed;
    running->timer->onTick.Raise(elapsed);
    // Measured anew after the handlers, so the time they take is in no tick.
    start = Time::UnscaledMicros();
    if (!mustComplete || !running->timer) continue;
    // Counts down by the planned wait, not by the measured time, so late frames don't change the
    // number of ticks: an interval of 10 with a frequency of 3 leaves 7, 4, 1, -2 and completes
    // with the fourth tick.
    remaining -= frequency;
    if (remaining > 0) continue;
    running->timer->onComplete.Raise();
    if (running->timer) running->timer->Dispose();
    co_return;
  }
}

}  // namespace ludo
