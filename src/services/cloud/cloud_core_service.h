#pragma once

#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/loop/task.h"

namespace ludo {

enum class EInitState { NotStarted, InProgress, Failed, Succeeded };

// The gate in front of the outside services that share one runtime on the device: it finds out once in the life of the app (and again
// after a failure) whether that runtime works, and only then lets them start. It also outlives a restart of the game.
class CloudCoreService : public AService<CloudCoreService> {
 public:
  bool OutlivesRestart() const override { return true; }
  // Calls back once the runtime is known to work, at once when that has been found out before. `onFail` is called when the check that this
  // call waits for fails; the first callback then waits for the next check.
  void Init(Callback<void()> callback = nullptr, Callback<void()> onFail = nullptr);
  EInitState InitState() const { return state; }
  // What waits for the gate to open without asking for the check; raised once.
  Event<> OnInit;

 private:
  Task<> CheckDependencies();

  EInitState state = EInitState::NotStarted;
  std::vector<Callback<void()>> pendingFailureCallbacks;
};

}  // namespace ludo
