/*
 * Keeps a queue of actions for each of three loop phases. Threads add to a queue under its lock,
 * and the phase's callback takes the whole content and runs it.
 */
#include "core/singletons/main_thread_executer.h"

#include <atomic>
#include <mutex>
#include <vector>

#include "platform/base/errors.h"

namespace ludo {

namespace {

class Queue {
 public:
  void Add(MainThreadExecuter::Action action) {
    if (!action) throw ArgumentNullError("Action for execute is null.");
    std::scoped_lock lock(mutex);
    pending.push_back(std::move(action));
    isEmpty = false;
  }

  void Run() {
    // The atomic flag spares the lock in phases without work.
    if (isEmpty) return;
    // Emptied before the swap, so that `pending` gets an empty vector whose memory can be used
    // again.
    batch.clear();
    {
      std::scoped_lock lock(mutex);
      batch.swap(pending);
      isEmpty = true;
    }
    // The lock is released by now, so an action may queue another one without a deadlock. That one
    // lands in `pending`, not in this batch.
    for (size_t i = 0; i < batch.size(); i++) batch[i]();
  }

 private:
  std::mutex mutex;
  std::atomic<bool> isEmpty = true;
  std::vector<MainThreadExecuter::Action> pending, batch;
};

// The queues are not members of the component, because actions that are queued while there is no component must run on the next one.
AppStatic<Queue> updateQueue, lateUpdateQueue, fixedUpdateQueue;

}  // namespace

void MainThreadExecuter::ExecuteInUpdate(Action action) { updateQueue->Add(std::move(action)); }
void MainThreadExecuter::ExecuteInLateUpdate(Action action) { lateUpdateQueue->Add(std::move(action)); }
void MainThreadExecuter::ExecuteInFixedUpdate(Action action) { fixedUpdateQueue->Add(std::move(action)); }

void MainThreadExecuter::ExecuteCoroutine(Routine routine) {
  MainThreadExecuter* executer = Instance();
  if (!executer) return;
  // `std::function` needs a callable that can be copied, so the routine sits behind a shared
  // pointer and is moved out when the action runs.
  executer->ExecuteInUpdate([routine = std::make_shared<Routine>(std::move(routine))] { Instance()->StartRoutine(std::move(*routine)); });
}

void MainThreadExecuter::OnUpdate() { updateQueue->Run(); }
void MainThreadExecuter::OnLateUpdate() { lateUpdateQueue->Run(); }
void MainThreadExecuter::OnFixedUpdate() { fixedUpdateQueue->Run(); }

}  // namespace ludo
