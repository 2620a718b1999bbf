#pragma once

#include "platform/base/callback.h"
#include "platform/loop/engine.h"
#include "platform/loop/task.h"

namespace ludo {

// Turns a callback into something to wait for: `ExecuteAsync` yields the next value given to `EventRaised`, or ends cancelled when the
// delay runs out. Values raised while no code waits are lost. Usage:
//   AsyncEvent<bool> joined(60);
//   client.onJoined.Add(joined.Handler());
//   bool success = co_await joined.ExecuteAsync();
//   client.onJoined.Remove(joined.Handler());
template <class T>
class AsyncEvent {
 public:
  // `cancelDelay` is in whole seconds.
  explicit AsyncEvent(int cancelDelay) : cancelDelay(cancelDelay) {}

  // Throws OperationCancelledError at the await when nothing was raised in time.
  Task<T> ExecuteAsync() {
    if (state->disposed) throw ObjectDisposedError("AsyncEvent");
    TaskSource<T> source;
    state->waiting.push_back(source);
    Engine::Get().CallAfter(cancelDelay, [source, state = std::weak_ptr(state), round = state->round] {
      // All tasks wait equally long, so the time of the first one runs out first.
      if (auto event = state.lock(); event && event->round == round) event->waiting.erase(event->waiting.begin());
      source.SetCancelled();
    });
    co_return co_await source.Task();
  }

  // Completes all tasks that wait, in the order of waiting, inside this call. When called from another thread, it does so in the next
  // frame.
  void EventRaised(T result) { state->Raise(std::move(result)); }

  // `EventRaised` as a callback to subscribe and to take back.
  const Callback<void(T)>& Handler() const { return handler; }

  // Ends the event: raising or awaiting it then throws. Tasks that wait already are cancelled at the end of their delay.
  void Dispose() {
    state->disposed = true;
    state->waiting.clear();
    state->round++;
  }

 private:
  struct State : std::enable_shared_from_this<State> {
    std::vector<TaskSource<T>> waiting;
    int round = 0;  // grows whenever `waiting` is emptied
    bool disposed = false;

    void Raise(T result) {
      if (Engine& engine = Engine::Get(); !engine.IsMainThread())
        return engine.Post([self = this->shared_from_this(), result = std::move(result)] { self->Raise(result); });
      if (disposed) throw ObjectDisposedError("AsyncEvent");
      round++;
      for (auto& source : std::exchange(waiting, {})) source.SetResult(result);
    }
  };
  int cancelDelay;
  std::shared_ptr<State> state = std::make_shared<State>();
  Callback<void(T)> handler = [state = state](T result) { state->Raise(std::move(result)); };
};

}  // namespace ludo
