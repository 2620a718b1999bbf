#pragma once

#include <functional>

#include "core/singletons/mono_singleton.h"
#include "platform/loop/routine.h"

namespace ludo {

// Hands actions over to a later phase of the main loop, from any thread. Actions of one phase run in the order of queueing; one that is
// queued meanwhile waits for the next phase of its kind. If an action throws, the rest of its batch is dropped.
class MainThreadExecuter : public AService<MainThreadExecuter> {
 public:
  bool OutlivesRestart() const override { return true; }
  static constexpr UpdateOrder updateOrder = UpdateOrder::Queue;
  using Action = std::function<void()>;

  // These functions throw ArgumentNullError for an empty action.
  void ExecuteInUpdate(Action action);
  void ExecuteInLateUpdate(Action action);
  void ExecuteInFixedUpdate(Action action);
  // Starts a routine in the next update. While the app is quitting, the routine is dropped.
  static void ExecuteCoroutine(Routine routine);

  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnFixedUpdate() override;
};

}  // namespace ludo
