/*
 * Turns a finished response into usable JSON or an exception, and logs on the way. `HandleRsponse`
 * judges whether the send succeeded, `GetResponseObject` what kind of body came back, and
 * `RequireConfirmation` asks for both.
 */
#include "net/web/net_util_functions.h"

#include <algorithm>
#include <stdexcept>

#include "platform/base/log.h"

namespace ludo {

void NetUtilFunctions::HandleRsponse(const WebResponse& response) {
  if (response.Succeed) return;
  const std::string message = WithoutSecrets(response.Url) + ": " + response.Error;
  Log::Error(message);
  throw WebError(message, response.ResponseCode);
}

void NetUtilFunctions::RequireConfirmation(const WebResponse& response) {
  HandleRsponse(response);
  Logged(response, [&] { GetResponseObject(response); });
}

// The reference points into `response`, which must therefore outlive it.
const JsonResult& NetUtilFunctions::GetResponseObject(const WebResponse& response) {
  if (const auto* refusal = std::get_if<CustomErrorResult>(&response.Result)) {
    Log::Error(refusal->Message);
    throw std::runtime_error(refusal->Message);
  }
  const auto* json = std::get_if<JsonResult>(&response.Result);
  if (!json) throw InvalidCastError("The answer is no JSON");
  Log::Info(WithoutSecrets(response.Url) + ": " + json->Content);
  return *json;
}

std::string NetUtilFunctions::WithoutSecrets(std::string url) {
  constexpr std::string_view Key = "sessionId=";
  const size_t key = url.find(Key);
  if (key == url.npos) return url;
  const size_t value = key + Key.size();
  // Without a following '&', `find` gives `npos`, the largest `size_t`, and `min` then cuts at the
  // end of the address. So "sessionId=ab&x=1" becomes "sessionId=***&x=1".
  return url.replace(value, std::min(url.find('&', value), url.size()) - value, "***");
}

void NetUtilFunctions::LogFailure(const WebResponse& response, const std::exception& error) {
  Log::Error(WithoutSecrets(response.Url) + ": " + error.what());
}

}  // namespace ludo
