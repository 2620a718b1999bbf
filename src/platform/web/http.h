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
  // The caller can set this flag to true while the transfer runs, to break it off.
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
  std::string url;  // the address that has answered, after all redirects

  // The value of a header, whatever the case of its name; empty when there is none.
  std::string Header(std::string_view name) const;
};

// Transfers over HTTP and HTTPS, with a check of certificates. They run in the background while the frames go on. The answer arrives when
// the loop continues tasks. A failure is told by `HttpResponse::result`, never by an exception. A virtual clock stands still until the
// answer is there.
class Http {
 public:
  using Route = std::function<Task<HttpResponse>(HttpRequest)>;

  static Task<HttpResponse> Send(HttpRequest request);
  // From now on, `route` gets all requests of this app life. It answers them itself, or passes them on to `SendOverNetwork`.
  static void SetRoute(Route route);
  static Task<HttpResponse> SendOverNetwork(HttpRequest request);
  // Makes a text safe inside a URL or form: escapes everything but letters, digits and "-_.~".
  static std::string Escape(std::string_view text);
  // Replaces the escapes in a text by their characters. Everything else stays as it is.
  static std::string Unescape(std::string_view text);
  // Fields as the body of a form, "a=1&b=x%20y".
  static std::string EncodeForm(const HttpHeaders& fields);
};

}  // namespace ludo
