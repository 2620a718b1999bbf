/*
 * Answers the game's requests inside this process. The core handles a request at once, and only
 * its answer waits for the simulated network, which can turn it into an error.
 */
#include "app/local_backend.h"

#include "platform/loop/clock.h"
#include "platform/loop/engine.h"

namespace ludo {

LocalBackend::LocalBackend(std::shared_ptr<const BackendContent> content, std::filesystem::path dataFolder)
    : now(VirtualClock().Utc()),
      core({.content = std::move(content), .clock = [this] { return Now(); }, .dataFolder = std::move(dataFolder)}) {}

// The last time read is kept, so that the core still has a clock between two engines.
int64_t LocalBackend::Now() {
  if (Engine::Exists()) now = Engine::Get().TheClock().Utc();
  return now;
}

Task<HttpResponse> LocalBackend::Send(HttpRequest request) {
  HttpResponse response = core.Handle(request);
  return Deliver(std::move(request), std::move(response), latency);
}

Task<HttpResponse> LocalBackend::Deliver(HttpRequest request, HttpResponse response, double seconds) {
  // With a limit of 10 seconds and a latency of 12, the error comes after 10, although the core
  // has handled the request. A limit of 0 means none.
  const bool isTooLate = request.timeoutSeconds > 0 && seconds > request.timeoutSeconds;
  const Task<> arrival = Delay(isTooLate ? request.timeoutSeconds : seconds);
  while (request.isAborted && !arrival.IsCompleted()) {
    co_await Yield();
    if (*request.isAborted) co_return HttpResponse{.error = "Request aborted"};
  }
  co_await arrival;
  co_return isTooLate ? HttpResponse{.error = "Timeout was reached"} : std::move(response);
}

}  // namespace ludo
