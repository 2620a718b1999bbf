#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "net/web/web_response.h"
#include "platform/base/callback.h"
#include "platform/loop/task.h"

namespace ludo {

class IWebRequestBuilder;
class IWebResultHandler;

// Set it to true to cancel a send.
using CancellationToken = std::shared_ptr<std::atomic<bool>>;

// A web client for any number of sends at a time. A send that gets no answer is silently tried again, as long as a probe shows that the
// network is there. Every failure of the network ends in a response. Only an impossible address fails the task. Hold it in a shared
// pointer: running sends then keep it alive.
class WebRequest : public std::enable_shared_from_this<WebRequest> {
 public:
  // `timeout` is the seconds that each attempt may take, `checkHostUrl` the address of the probe.
  WebRequest(int timeout, int silentRetryCount, int silentRetryDelayInMilliseconds, std::string checkHostUrl);
  ~WebRequest();

  // Raised with the address of the send before each silent retry.
  Event<const std::string&> RetryHandler;

  Task<WebResponse> Get(std::string url, WebFields headers = {}, CancellationToken token = {});
  Task<WebResponse> Get(std::string url, WebFields parameters, WebFields headers, CancellationToken token = {});
  // Takes the body as a picture whatever its content type; also reads "file://" addresses.
  Task<WebResponse> GetTexture(std::string url, WebFields headers = {}, CancellationToken token = {});
  Task<WebResponse> Post(std::string url, std::string data, WebFields headers = {}, CancellationToken token = {});
  Task<WebResponse> Post(std::string url, WebFields form, WebFields headers = {}, CancellationToken token = {});

  // Whether the probe's address answers with success in time.
  Task<bool> CheckInternetConnection();

 private:
  static constexpr int pingTimeout = 5;

  Task<WebResponse> Send(std::unique_ptr<IWebRequestBuilder> builder, std::string url, WebFields headers, CancellationToken token);

  int timeout, silentRetryCount, silentRetryDelayInMilliseconds;
  std::string checkHostUrl;
  std::unique_ptr<IWebResultHandler> resultHandler;
};

}  // namespace ludo
