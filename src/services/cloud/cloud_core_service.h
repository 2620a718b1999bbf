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
  // Calls `callback` as soon as the runtime is known to work, which can be at once. If the check fails, `onFail` is called instead, and
  // `callback` waits for the next check.
  void Init(Callback<void()> callback = nullptr, Callback<void()> onFail = nullptr);
  EInitState InitState() const { return state; }
  // Raised once, when the runtime is known to work. For listeners that don't start the check themselves.
  Event<> OnInit;

 private:
  Task<> CheckDependencies();

  EInitState state = EInitState::NotStarted;
  std::vector<Callback<void()>> pendingFailureCallbacks;
};

}  // namespace ludo
