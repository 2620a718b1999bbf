#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/loop/task.h"

namespace ludo {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string method = "GET";
  std::string url;
  HttpHeaders headers;  // sent in this order
  std::string body;
  int timeoutSeconds = 0;  // 0: no limit
  // Set it to true to break the transfer off.
  std::shared_ptr<std::atomic<bool>> isAborted;

  // The value of a header, whatever the case of its name; empty when there is none.
  std::string Header(std::string_view name) const;
};

struct HttpResponse {
  enum class Result {
    Success,          // answered with a status below 400
    ProtocolError,    // answered with 400 or more; the body can be read
    ConnectionError,  // no answer: unknown host, refused, timed out, aborted
    DataError         // answered with something unreadable
  };
  Result result = Result::ConnectionError;
  int code = 0;
  std::string error;  // empty on success
  HttpHeaders headers;
  std::string body;
  std::string url;  // where redirects ended

  // The value of a header, whatever the case of its name; empty when there is none.
  std::string Header(std::string_view name) const;
};

// HTTP and HTTPS transfers, certificates checked. They go on in the background of the frames; the answer arrives among a frame's task
// continuations and never fails by an exception. A virtual clock stands still meanwhile.
class Http {
 public:
  using Route = std::function<Task<HttpResponse>(HttpRequest)>;

  static Task<HttpResponse> Send(HttpRequest request);
  // Hands all that this app life sends to `route`, which answers it by itself or passes it on to `SendOverNetwork`.
  static void SetRoute(Route route);
  static Task<HttpResponse> SendOverNetwork(HttpRequest request);
  // A text as part of a URL or form: everything but letters, digits and "-_.~" is escaped.
  static std::string Escape(std::string_view text);
  // The reverse; what is no escape stays as it is.
  static std::string Unescape(std::string_view text);
  // Fields as the body of a form, "a=1&b=x%20y".
  static std::string EncodeForm(const HttpHeaders& fields);
};

}  // namespace ludo
