/*
 * Wraps a routine in another that advances it and passes on its waits, so an error reaches a
 * callback.
 */
#include "core/singletons/coroutine_runner.h"

namespace ludo {

void CoroutineRunner::ClearInstance() {
  if (CoroutineRunner* runner = Instance()) runner->StopAllRoutines();
}

RoutineHandle SceneCoroutineRunner::StartThrowingCoroutine(Routine routine, Done done) {
  return StartRoutine(RunThrowingIterator(std::move(routine), std::move(done)));
}

Routine SceneCoroutineRunner::RunThrowingIterator(Routine routine, Done done) {
  std::exception_ptr error;
  while (true) {
    bool waits = false;
    try {
      waits = routine.Advance();
    } catch (...) {
      error = std::current_exception();
    }
    // After an exception `waits` is still false, so an error leaves the loop just as a normal end
    // does.
    if (!waits) break;
    Wait wait = routine.Current();
    co_yield wait;
  }
  done(error);
}

}  // namespace ludo
