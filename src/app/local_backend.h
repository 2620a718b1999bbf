#pragma once

#include <filesystem>
#include <memory>

#include "platform/web/http.h"
#include "server/backend/backend_core.h"

namespace ludo {

// A backend inside this process, with a simulated network between it and the game. It takes the time from the engine of the app that asks.
// It outlives engines, so that an app that is started again can use the same backend. Hold it in a shared pointer.
class LocalBackend : public std::enable_shared_from_this<LocalBackend> {
 public:
  // Without a folder, the backend keeps its data only in memory.
  explicit LocalBackend(std::shared_ptr<const BackendContent> content, std::filesystem::path dataFolder = {});
  virtual ~LocalBackend() = default;

  // Seconds until an answer arrives. The request itself arrives at once, so that what the app saves as it quits is kept.
  double latency = 0.04;

  BackendCore& Core() { return core; }
  // `request.url` begins with the path, without a host. The answer never arrives inside this call.
  virtual Task<HttpResponse> Send(HttpRequest request);

 protected:
  // Gives `response` after this many seconds, unless the request times out or is cancelled first.
  static Task<HttpResponse> Deliver(HttpRequest request, HttpResponse response, double seconds);
  // The date and time by the app's clock, in microseconds since 1970 began.
  virtual int64_t Now();

 private:
  int64_t now;
  BackendCore core;
};

}  // namespace ludo
