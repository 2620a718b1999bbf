#pragma once

#include <exception>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Hosts the routines that belong to no scene: timers, sound fades.
class CoroutineRunner : public AService<CoroutineRunner> {
 public:
  // Stops everything that runs on it.
  static void ClearInstance();
};

// Hosts the routines of the loaded scene: match, board, seats, dialogs. The routines end with the scene.
class SceneCoroutineRunner : public AMonoSingleton<SceneCoroutineRunner> {
 public:
  using Done = Callback<void(std::exception_ptr)>;
  // Runs a routine and calls `done` at its end, with its error or with none when it ended well. A routine that is stopped doesn't call
  // `done`.
  RoutineHandle StartThrowingCoroutine(Routine routine, Done done = nullptr);

 private:
  Routine RunThrowingIterator(Routine routine, Done done);
};

}  // namespace ludo
