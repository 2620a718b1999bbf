#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/base/errors.h"
#include "platform/object/engine_object.h"

namespace ludo {

class AppLife;

namespace internal {

// The state behind a task, shared by the code that completes it and the code that waits. Changed on the main thread only.
class TaskStateBase {
 public:
  enum class Status { Pending, Succeeded, Faulted, Cancelled };
  virtual ~TaskStateBase() = default;
  Status status = Status::Pending;
  std::exception_ptr error;
  std::vector<std::function<void()>> waiters;

  // Ends the task, and runs the waiting code inside this call. Returns false when it had ended before.
  bool Complete(Status end, std::exception_ptr why = nullptr);
};

template <class T>
class TaskState : public TaskStateBase {
 public:
  std::optional<T> value;
};
template <>
class TaskState<void> : public TaskStateBase {};

// A task coroutine that has not ended. All of them are linked, so that the end of an app life can drop those that will never be completed.
class TaskFrame {
 public:
  TaskFrame();
  TaskFrame(const TaskFrame&) = delete;
  ~TaskFrame();
  static void DropAll();

  std::coroutine_handle<> handle;
  Keep keep;
  std::shared_ptr<const void> shared;

 private:
  friend class ::ludo::AppLife;
  TaskFrame *before = nullptr, *after = nullptr;
  static TaskFrame* first;
};

// Runs `action` at once when called on the main thread. From another thread, it runs in the next phase of the loop that continues tasks.
void RunOnMainThread(std::function<void()> action);
void LogUnobserved(const TaskStateBase& state);

}  // namespace internal

// The result of an operation that may take longer than a frame. A function that returns a task is a coroutine: it runs at once to its
// first real wait, and goes on when what it awaits completes.
//   Task<bool> Runner::JoinRoom(std::string name) { if (!co_await ConnectToMaster()) co_return false; ... }
// When code on the main thread completes a task, the awaiting code runs inside that very call, before its next line. Workers and timers
// complete tasks in the phase of the loop that continues tasks. A task has no owner and outlives scenes: after an await, ask whether the
// scene objects that you use still live. Pass parameters by value. A task runs on even when nothing awaits it: call `RunWithoutAwait` then,
// which logs a failure.
template <class T = void>
class [[nodiscard]] Task {
 public:
  struct Returning {
    std::shared_ptr<internal::TaskState<T>> state = std::make_shared<internal::TaskState<T>>();
    template <class U>
    void return_value(U&& value) {
      state->value.emplace(std::forward<U>(value));
    }
  };
  struct ReturningVoid {
    std::shared_ptr<internal::TaskState<void>> state = std::make_shared<internal::TaskState<void>>();
    void return_void() {}
  };

  struct promise_type : std::conditional_t<std::is_void_v<T>, ReturningVoid, Returning> {
    internal::TaskFrame frame;
    std::exception_ptr error;
    bool cancelled = false;

    promise_type() = default;
    template <class Self, class... Args>
    explicit promise_type(Self& self, Args&...) {
      if constexpr (std::is_base_of_v<EngineObject, std::remove_cvref_t<Self>>)  // g++ 12 passes a reference type here
        frame.keep = Keep(self);
      else if constexpr (requires { self.weak_from_this(); })
        frame.shared = self.weak_from_this().lock();
    }
    Task get_return_object() {
      frame.handle = std::coroutine_handle<promise_type>::from_promise(*this);
      return Task(this->state);
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    auto final_suspend() noexcept {
      struct End {
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<promise_type> handle) noexcept {
          auto& promise = handle.promise();
          auto state = std::move(promise.state);
          auto error = std::move(promise.error);
          bool cancelled = promise.cancelled;
          // The object whose member this coroutine was must live until the awaiting code has run, not only until this coroutine frame has
          // ended.
          Keep keep = std::move(promise.frame.keep);
          auto shared = std::move(promise.frame.shared);
          handle.destroy();
          using Status = internal::TaskStateBase::Status;
          Status end = cancelled ? Status::Cancelled : error ? Status::Faulted : Status::Succeeded;
          state->Complete(end, std::move(error));
        }
        void await_resume() noexcept {}
      };
      return End{};
    }
    void unhandled_exception() {
      error = std::current_exception();
      try {
        throw;
      } catch (const OperationCancelledError&) {
        cancelled = true;
      } catch (...) {
      }
    }
  };

  // An empty task, which stands for no operation. It converts to false.
  Task() = default;
  explicit Task(std::shared_ptr<internal::TaskState<T>> state) : state(std::move(state)) {}

  // A task that has already succeeded.
  template <class U = T>
  static Task FromResult(U&& value) {
    auto state = std::make_shared<internal::TaskState<T>>();
    state->value.emplace(std::forward<U>(value));
    state->status = internal::TaskStateBase::Status::Succeeded;
    return Task(state);
  }

  explicit operator bool() const { return state != nullptr; }
  bool IsCompleted() const { return state && state->status != internal::TaskStateBase::Status::Pending; }
  bool IsFaulted() const { return state && state->status == internal::TaskStateBase::Status::Faulted; }
  bool IsCancelled() const { return state && state->status == internal::TaskStateBase::Status::Cancelled; }
  bool HasSucceeded() const { return state && state->status == internal::TaskStateBase::Status::Succeeded; }
  std::exception_ptr Error() const { return state ? state->error : nullptr; }

  // The value of a completed task. Throws the exception with which the task has failed.
  T Result() const {
    if (!IsCompleted()) throw InvalidOperationError("the task has not ended yet");
    if (state->error) std::rethrow_exception(state->error);
    if (IsCancelled()) throw OperationCancelledError("the task was cancelled");
    if constexpr (!std::is_void_v<T>) return *state->value;
  }

  // Calls `action` when the task ends, or at once if it has ended already.
  void WhenEnded(std::function<void()> action) const {
    if (IsCompleted())
      action();
    else
      state->waiters.push_back(std::move(action));
  }

  // Lets the task run on by itself. A failure is logged, a cancellation is not.
  void RunWithoutAwait() const {
    WhenEnded([state = std::weak_ptr(state)] {
      if (auto ended = state.lock()) internal::LogUnobserved(*ended);
    });
  }

  auto operator co_await() const {
    struct Awaiter {
      std::shared_ptr<internal::TaskState<T>> state;
      bool await_ready() { return state->status != internal::TaskStateBase::Status::Pending; }
      void await_suspend(std::coroutine_handle<> waiting) {
        state->waiters.push_back([waiting] { waiting.resume(); });
      }
      T await_resume() { return Task(state).Result(); }
    };
    if (!state) throw InvalidOperationError("an empty task was awaited");
    return Awaiter{state};
  }

 private:
  std::shared_ptr<internal::TaskState<T>> state;
};

// Makes a task, which its owner ends by one of the `Set` functions. Only the first such call counts. When it comes from another thread, the
// task ends in the next phase of the loop that continues tasks. Copies of a source end the same task.
template <class T = void>
class TaskSource {
 public:
  ludo::Task<T> Task() const { return ludo::Task<T>(state); }

  template <class U = T>
  requires(!std::is_void_v<T>) void SetResult(U value) const {
    internal::RunOnMainThread([state = state, value = std::move(value)]() mutable {
      if (state->status != internal::TaskStateBase::Status::Pending) return;
      state->value.emplace(std::move(value));
      state->Complete(internal::TaskStateBase::Status::Succeeded);
    });
  }
  void SetResult() const requires std::is_void_v<T> {
    internal::RunOnMainThread([state = state] { state->Complete(internal::TaskStateBase::Status::Succeeded); });
  }
  void SetError(std::exception_ptr error) const {
    internal::RunOnMainThread([state = state, error] { state->Complete(internal::TaskStateBase::Status::Faulted, error); });
  }
  void SetCancelled() const {
    internal::RunOnMainThread([state = state] { state->Complete(internal::TaskStateBase::Status::Cancelled); });
  }

 private:
  std::shared_ptr<internal::TaskState<T>> state = std::make_shared<internal::TaskState<T>>();
};

// Ends after this many seconds of real (unscaled) time, in the phase of the loop that continues tasks.
Task<> Delay(double seconds);
// Ends in the next phase of the loop that continues tasks, which can still be in this frame.
Task<> Yield();
// Ends when the first of these tasks has ended, and gives its position. When several have already ended, the one listed first counts.
Task<size_t> WhenAny(std::vector<Task<>> tasks);
// Ends when all of these tasks have ended. When some have failed, it fails like the first of them in the list.
Task<> WhenAll(std::vector<Task<>> tasks);
// The same task without its value, because WhenAny and WhenAll take only such tasks.
template <class T>
Task<> WithoutValue(Task<T> task) {
  co_await task;
}

namespace internal {
void QueueWork(std::function<void()> work);
}

// Runs `work` on the program's one worker thread, after everything queued there before. `work` must not touch scene objects.
template <class F>
auto RunOnWorker(F work) -> Task<std::invoke_result_t<F&>> {
  using T = std::invoke_result_t<F&>;
  TaskSource<T> source;
  internal::QueueWork([work = std::move(work), source]() mutable {
    try {
      if constexpr (std::is_void_v<T>) {
        work();
        source.SetResult();
      } else {
        source.SetResult(work());
      }
    } catch (...) {
      source.SetError(std::current_exception());
    }
  });
  return source.Task();
}

}  // namespace ludo
