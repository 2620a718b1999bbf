#pragma once

#include "core/util/async_event.h"

namespace ludo {

// How a request to rooms or chat ends: as the client's event `answer` says, or with false when it was not even accepted or nothing comes in
// time. Being its first parameter, the client lives as long as the task.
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
