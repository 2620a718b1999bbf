/*
 * Steps coroutines through the frame, knowing each one only by its number. Starting or continuing
 * a routine runs it to its next wait, and the kind of that wait decides which list takes the
 * number. BeginFrame moves `incoming` into a heap sorted by due time, and RunDue then continues
 * what is due. A stopped routine can leave its number in these lists; Advance finds no such entry
 * in `running` and skips it.
 */
#include "platform/loop/routine_scheduler.h"

#include <algorithm>

#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"
#include "platform/loop/time.h"
#include "platform/object/scene_object.h"

namespace ludo {

bool RoutineHandle::IsRunning() const { return number != 0 && Engine::Exists() && Engine::Get().Routines().IsRunning(*this); }

bool Routine::Advance() {
  if (!handle || handle.done()) return false;
  handle.resume();
  // The promise only stores an exception, so it is thrown here, once `resume` has returned and the
  // coroutine stands at its end.
  if (handle.promise().error) std::rethrow_exception(std::exchange(handle.promise().error, nullptr));
  return !handle.done();
}

Routine WaitForSeconds(double seconds, Callback<void()> onComplete) {
  co_yield Seconds(seconds);
  onComplete();
}

RoutineHandle RoutineScheduler::Start(Component& host, Routine routine) {
  if (!routine || host.IsDestroyed() || !host.Object().IsActive()) return {};
  // Numbers start at 1 and rise, so the 0 of a default handle never names a routine.
  uint64_t number = ++lastNumber;
  running.emplace(number, Running{std::move(routine), &host, ClassNameOf(host)});
  Advance(number);
  return {number};
}

void RoutineScheduler::Stop(RoutineHandle handle) { End(handle.number, false); }

void RoutineScheduler::StopAllOf(const Component& host) {
  std::vector<uint64_t> numbers;
  // End erases from `running`, so the numbers are collected before the first call.
  for (auto& [number, one] : running)
    if (one.host == &host) numbers.push_back(number);
  for (uint64_t number : numbers) End(number, false);
}

void RoutineScheduler::StopAll() {
  while (!running.empty()) {
    std::vector<uint64_t> numbers;
    for (auto& [number, one] : running) numbers.push_back(number);
    for (uint64_t number : numbers) End(number, false);
  }
}

bool RoutineScheduler::IsRunning(RoutineHandle handle) const {
  auto found = running.find(handle.number);
  return found != running.end() && !found->second.stopped;
}

void RoutineScheduler::BeginFrame() {
  for (const Entry& entry : incoming) {
    heap.push_back(entry);
    std::push_heap(heap.begin(), heap.end());
  }
  incoming.clear();
}

void RoutineScheduler::RunDue(int64_t scaledNow) {
  // A routine that yields NextFrame here gets a due time of now, but it goes into `incoming`, not
  // the heap. So it can't run twice in one frame, and it still continues next frame if game time
  // stands still.
  while (!heap.empty() && heap.front().due <= scaledNow) {
    uint64_t number = heap.front().number;
    std::pop_heap(heap.begin(), heap.end());
    heap.pop_back();
    Advance(number);
  }
}

void RoutineScheduler::RunFrameEnd() {
  if (frameEnd.empty()) return;
  // The list is swapped out first: a routine that waits for the end of the frame again joins the
  // new list.
  for (uint64_t number : std::exchange(frameEnd, {})) Advance(number);
}

void RoutineScheduler::SceneWasLoaded() {
  for (uint64_t number : std::exchange(sceneLoad, {})) Advance(number);
}

void RoutineScheduler::Advance(uint64_t number) {
  auto found = running.find(number);
  if (found == running.end() || found->second.executing) return;
  // References into the map stay valid while it grows, so the routine may start other routines meanwhile.
  Running& one = found->second;
  one.executing = true;
  bool waits = false;
  bool sound = Guarded(one.hostName, [&] { waits = one.routine.Advance(); });
  one.executing = false;
  if (one.stopped) {
    // Erased by number, because routines started meanwhile may have rehashed the map and made
    // `found` invalid.
    running.erase(number);
  } else if (waits) {
    Register(number, one.routine.Current());
  } else {
    End(number, sound);
  }
}

void RoutineScheduler::Register(uint64_t number, const Wait& wait) {
  switch (wait.kind) {
    case Wait::Kind::NextFrame:
      incoming.push_back({Time::ScaledMicros(), ++lastOrder, number});
      break;
    case Wait::Kind::Seconds:
      // At game time 2'000'000, a wait of 0.25 seconds falls due at 2'250'000; a negative wait
      // counts as 0.
      incoming.push_back({Time::ScaledMicros() + std::max<int64_t>(0, static_cast<int64_t>(wait.seconds * 1e6)), ++lastOrder, number});
      break;
    case Wait::Kind::EndOfFrame:
      frameEnd.push_back(number);
      break;
    case Wait::Kind::SceneLoad:
      sceneLoad.push_back(number);
      break;
    case Wait::Kind::Routine:
      // If the other routine has already ended, nothing would wake this one, so it goes on next
      // frame.
      if (IsRunning(wait.routine))
        running.at(wait.routine.number).waiters.push_back(number);
      else
        incoming.push_back({Time::ScaledMicros(), ++lastOrder, number});
      break;
  }
}

void RoutineScheduler::End(uint64_t number, bool resumeWaiters) {
  auto found = running.find(number);
  if (found == running.end()) return;
  // A coroutine can't be destroyed while it executes. It is only marked, and Advance erases it
  // afterwards.
  if (found->second.executing) {
    found->second.stopped = true;
    return;
  }
  // Moved out first, so the waiters already find this routine gone from the map.
  Running ended = std::move(found->second);
  running.erase(found);
  if (!resumeWaiters) return;
  for (uint64_t waiter : ended.waiters) Advance(waiter);
}

}  // namespace ludo
