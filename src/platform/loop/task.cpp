/*
 * Completes tasks on the main thread and runs the code that waits for them. Timers and posted
 * actions end a task through its TaskSource, and Complete then calls the waiters directly.
 */
#include "platform/loop/task.h"

#include "platform/base/guard.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace internal {

bool TaskStateBase::Complete(Status end, std::exception_ptr why) {
  if (status != Status::Pending) return false;
  // Set before the waiters run, because a resumed coroutine reads the status and error at once.
  status = end;
  error = std::move(why);
  for (auto& waiter : std::exchange(waiters, {})) Guarded("Task", waiter);
  return true;
}

TaskFrame* TaskFrame::first = nullptr;

TaskFrame::TaskFrame() : after(first) {
  if (first) first->before = this;
  first = this;
}

TaskFrame::~TaskFrame() {
  (before ? before->after : first) = after;
  if (after) after->before = before;
}

// Destroying a coroutine also destroys its TaskFrame, whose destructor moves `first` on, so the
// loop ends.
void TaskFrame::DropAll() {
  while (first) first->handle.destroy();
}

void RunOnMainThread(std::function<void()> action) {
  if (!Engine::Exists() || Engine::Get().IsMainThread())
    action();
  else
    Engine::Get().Post(std::move(action));
}

void LogUnobserved(const TaskStateBase& state) {
  if (state.status == TaskStateBase::Status::Faulted) LogException("Task", state.error);
}

void QueueWork(std::function<void()> work) { Engine::Get().QueueWork(std::move(work)); }

}  // namespace internal

Task<> Delay(double seconds) {
  TaskSource<> source;
  Engine::Get().CallAfter(seconds, [source] { source.SetResult(); });
  return source.Task();
}

Task<> Yield() {
  TaskSource<> source;
  Engine::Get().Post([source] { source.SetResult(); });
  return source.Task();
}

Task<size_t> WhenAny(std::vector<Task<>> tasks) {
  TaskSource<size_t> source;
  // Later tasks call SetResult too, but it ignores a task that is no longer pending.
  for (size_t i = 0; i < tasks.size(); i++) tasks[i].WhenEnded([source, i] { source.SetResult(i); });
  return source.Task();
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr error;
  for (Task<>& task : tasks) {
    // A failure is held back so that the remaining tasks are still awaited. Tasks that have ended
    // meanwhile don't suspend the loop.
    try {
      co_await task;
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  }
  if (error) std::rethrow_exception(error);
}

}  // namespace ludo
