/*
 * Sends web requests and turns their outcome into a `WebResponse`. The `Get`, `GetTexture` and
 * `Post` methods differ only in the builder they give to `Send`, which makes a new attempt for
 * each try, carries it out and lets `Evaluate` run the result handlers over the answer. Only a
 * connection error is tried again, and only while retries remain, the probe succeeds and the
 * caller hasn't cancelled.
 */
#include "net/web/web_request.h"

#include <algorithm>

#include "net/web/net_util_functions.h"
#include "net/web/web_request_builders.h"
#include "net/web/web_result_handlers.h"
#include "platform/base/log.h"
#include "platform/base/unicode.h"
#include "platform/loop/time.h"
#include "platform/storage/files.h"

namespace ludo {
namespace {

void SetRequestHeader(HttpRequest& request, const std::string& name, const std::string& value) {
  // In HTTP a line break ends a header, so the rest of the value would be read as a further one.
  if ((name + value).find_first_of("\r\n") != std::string::npos) throw ArgumentError("A header must not contain a line break");
  // Header names are equal in any case. A caller's "content-type" thus replaces the builder's
  // "Content-Type" instead of being sent beside it.
  std::erase_if(request.headers, [&](const auto& header) { return EqualsIgnoringCase(header.first, name); });
  request.headers.emplace_back(name, value);
}

// Reads a file address from storage and anything else over HTTP. A file's outcome is put in HTTP
// terms, so that `Send` and `Evaluate` need no special case. An unreadable file is a protocol
// error and therefore isn't tried again.
Task<HttpResponse> CarryOut(const HttpRequest& request) {
  constexpr std::string_view FileScheme = GetTextureWebRequestBuilder::FileScheme;
  if (!request.url.starts_with(FileScheme)) return Http::Send(request);
  // The path is copied into the lambda, because the worker may run it after this function has
  // returned.
  return RunOnWorker([path = request.url.substr(FileScheme.size())]() -> HttpResponse {
    std::optional<std::string> content = ReadFile(path);
    if (!content) return {.result = HttpResponse::Result::ProtocolError, .code = 404, .error = "The file can't be read"};
    return {.result = HttpResponse::Result::Success, .code = 200, .body = std::move(*content)};
  });
}

WebResponse Evaluate(const WebAttempt& attempt, double sentAt, const IWebResultHandler& resultHandler) {
  using Result = HttpResponse::Result;
  const HttpResponse& answer = attempt.response;
  WebResponse response{.Url = attempt.request.url,
                       .Method = attempt.request.method,
                       .Error = answer.error,
                       .ResponseCode = answer.code,
                       .Succeed = answer.result == Result::Success,
                       .SentAt = sentAt,
                       .Result = resultHandler.Handle(attempt).value_or(WebResult())};
  // If a header name comes more than once, the last value stays.
  for (const auto& [name, value] : answer.headers) response.Headers[name] = value;
  // An answer can succeed as HTTP and still be no picture. It then counts as failed, but keeps its
  // status, such as 200.
  if (response.Succeed && attempt.expectsTexture && !std::holds_alternative<TextureResult>(response.Result)) {
    response.Succeed = false;
    response.Error = "The answer is no picture";
  }
  // Only a warning, because the caller decides whether a refusal or a missing network is an error.
  if (!response.Succeed) {
    const char* kind = answer.result == Result::ProtocolError ? "HTTP Error" : "Error";
    Log::Warning("url : [" + NetUtilFunctions::WithoutSecrets(response.Url) + "], " + kind + ": [" + response.Error + "]");
  }
  return response;
}

}  // namespace

// Negative retry values become 0, which means a single attempt and no wait.
WebRequest::WebRequest(int timeout, int silentRetryCount, int silentRetryDelayInMilliseconds, std::string checkHostUrl)
    : timeout(timeout),
      silentRetryCount(std::max(0, silentRetryCount)),
      silentRetryDelayInMilliseconds(std::max(0, silentRetryDelayInMilliseconds)),
      checkHostUrl(std::move(checkHostUrl)),
      resultHandler(std::make_unique<CustomErrorResultHandler>()) {
  // `Evaluate` calls only the first handler and reaches the others through it, so this order
  // decides which of them gets to an answer first.
  resultHandler->SetNext(std::make_unique<TextureResultHandler>())
      .SetNext(std::make_unique<JsonResultHandler>())
      .SetNext(std::make_unique<TextResultHandler>())
      .SetNext(std::make_unique<ResultHandler>());
}

// Defined here because the header only declares `IWebResultHandler`, and a `unique_ptr` needs the
// complete type to delete it.
WebRequest::~WebRequest() = default;

Task<WebResponse> WebRequest::Get(std::string url, WebFields headers, CancellationToken token) {
  return Send(std::make_unique<GetWebRequestBuilder>(), std::move(url), std::move(headers), std::move(token));
}

Task<WebResponse> WebRequest::Get(std::string url, WebFields parameters, WebFields headers, CancellationToken token) {
  return Send(std::make_unique<GetWebRequestBuilder>(std::move(parameters)), std::move(url), std::move(headers), std::move(token));
}

Task<WebResponse> WebRequest::GetTexture(std::string url, WebFields headers, CancellationToken token) {
  return Send(std::make_unique<GetTextureWebRequestBuilder>(), std::move(url), std::move(headers), std::move(token));
}

Task<WebResponse> WebRequest::Post(std::string url, std::string data, WebFields headers, CancellationToken token) {
  return Send(std::make_unique<PostWebRequestBuilder>(std::move(data)), std::move(url), std::move(headers), std::move(token));
}

Task<WebResponse> WebRequest::Post(std::string url, WebFields form, WebFields headers, CancellationToken token) {
  return Send(std::make_unique<PostWebRequestBuilder>(std::move(form)), std::move(url), std::move(headers), std::move(token));
}

Task<bool> WebRequest::CheckInternetConnection() {
  try {
    const HttpResponse answer = co_await Http::Send({.url = checkHostUrl, .timeoutSeconds = pingTimeout});
    // A refusal by the probed host also counts as no connection, since only a success gives true.
    co_return answer.result == HttpResponse::Result::Success;
  } catch (const std::exception&) {
    co_return false;
  }
}

Task<WebResponse> WebRequest::Send(std::unique_ptr<IWebRequestBuilder> builder, std::string url, WebFields headers,
                                   CancellationToken token) {
  const auto isCancelled = [&token] { return token && *token; };
  // Has no end condition; the loop ends through the returns inside. A `silentRetryCount` of 2
  // allows three attempts.
  for (int retries = silentRetryCount;; retries--) {
    // Stands outside the `try`, so that the builder's error for an impossible address fails the
    // task instead of becoming a response.
    WebAttempt attempt = builder->CreateWebRequest(url);
    try {
      // Holds for one attempt, not for the send. With 10 seconds and two retries, the attempts
      // alone may take 30, and the probes and waits come on top.
      attempt.request.timeoutSeconds = timeout;
      attempt.request.isAborted = token;
      for (const auto& [name, value] : headers) SetRequestHeader(attempt.request, name, value);
      // Taken anew for each attempt, so the response tells when the last one began.
      const double sentAt = Time::UnscaledNow();
      attempt.response = co_await CarryOut(attempt.request);

      const bool mayRetry = attempt.response.result == HttpResponse::Result::ConnectionError && retries > 0 && !isCancelled();
      // The probe runs only if a retry is possible. The token is read again after it, because the
      // caller may have cancelled during the probe. Without a retry, the answer at hand is
      // evaluated, even if it is a connection error.
      if (!mayRetry || !co_await CheckInternetConnection() || isCancelled()) co_return Evaluate(attempt, sentAt, *resultHandler);
      RetryHandler.Raise(url);
    } catch (const std::exception& error) {
      Log::Error("url : [" + NetUtilFunctions::WithoutSecrets(attempt.request.url) + "], Exception: [" + error.what() + "]");
      // There is no answer to report, so the headers are those of the caller, and -1 stands where
      // the status would be. The exception itself travels in the result.
      co_return WebResponse{.Url = url,
                            .Method = builder->GetWebRequestMethod(),
                            .Error = error.what(),
                            .ResponseCode = -1,
                            .Headers = headers,
                            .Result = LocalExceptionResult{std::current_exception()}};
    }
    // Dividing by 1000.0 keeps fractions of a second: 500 becomes 0.5, where a whole-number
    // division would give 0.
    co_await Delay(silentRetryDelayInMilliseconds / 1000.0);
  }
}

}  // namespace ludo
