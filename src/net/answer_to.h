#pragma once

#include "core/util/async_event.h"

namespace ludo {

// Waits for the answer to a request to rooms or chat, which the client's event `answer` brings. Ends with false when the request was
// refused, or no answer has come in time. `client` is only a parameter so that the client lives as long as the task.
template <class Client>
Task<bool> AnswerTo(Client& /*client*/, bool isAccepted, Event<bool>& answer) {
  if (!isAccepted) co_return false;
  AsyncEvent<bool> next(Client::RequestTimeoutInSeconds);
  answer.Add(next.Handler());
  bool hasSucceeded = false;
  try {
    hasSucceeded = co_await next.ExecuteAsync();
  } catch (const OperationCancelledError&) {
    // No answer in time.
  }
  answer.Remove(next.Handler());
  co_return hasSucceeded;
}

}  // namespace ludo
