/*
 * Builds the attempts that `WebRequest` carries out, with one builder for each kind of request. An
 * address that is neither http nor https is refused with an `ArgumentError`, except for the file
 * addresses of pictures.
 */
#include "net/web/web_request_builders.h"

#include "net/web/net_util_functions.h"
#include "platform/base/errors.h"

namespace ludo {
namespace {

WebAttempt AttemptAt(const std::string& url, std::string method) {
  if (!NetUtilFunctions::IsWebAddress(url)) throw ArgumentError("Not a web address: " + NetUtilFunctions::WithoutSecrets(url));
  return {.request = {.method = std::move(method), .url = url}};
}

}  // namespace

WebAttempt GetWebRequestBuilder::CreateWebRequest(const std::string& url) const {
  if (!parameters) return AttemptAt(url, GetWebRequestMethod());
  std::string query;
  // The parameters a=1 and b=2 give "a=1&b=2"; only the first pair goes without the '&'.
  for (const auto& [key, value] : *parameters) query += (query.empty() ? "" : "&") + key + "=" + value;
  return AttemptAt(url + "?" + query, GetWebRequestMethod());
}

WebAttempt GetTextureWebRequestBuilder::CreateWebRequest(const std::string& url) const {
  WebAttempt attempt = url.starts_with(FileScheme) ? WebAttempt{.request = {.url = url}} : AttemptAt(url, GetWebRequestMethod());
  attempt.expectsTexture = true;
  return attempt;
}

WebAttempt PostWebRequestBuilder::CreateWebRequest(const std::string& url) const {
  WebAttempt attempt = AttemptAt(url, GetWebRequestMethod());
  attempt.request.body = data;
  // Empty data means that the form is the body. Its content type is set here, before `Send`
  // applies the caller's headers, which can still replace it.
  if (data.empty()) {
    attempt.request.body = Http::EncodeForm({form.begin(), form.end()});
    attempt.request.headers.push_back(*NetUtilFunctions::GetFormRequestHeaders().begin());
  }
  return attempt;
}

}  // namespace ludo
