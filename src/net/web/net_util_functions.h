#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/web/web_response.h"
#include "platform/base/errors.h"
#include "platform/record/record_json.h"

namespace ludo {

// A request that has not succeeded; the status is that of its answer, if it had one.
struct WebError : std::runtime_error {
  WebError(const std::string& message, int64_t status) : std::runtime_error(message), status(status) {}
  int64_t status;
};

// What the users of `WebRequest` share: the usual headers, the check of a response, and the reading of JSON bodies. What fails here is
// logged and thrown.
class NetUtilFunctions {
 public:
  static WebFields GetStandartRequestHeaders() { return {{"Content-Type", "application/json"}}; }
  static WebFields GetFormRequestHeaders() { return {{"Content-Type", "application/x-www-form-urlencoded"}}; }

  // Throws the WebError "address: error" unless the response is a success.
  static void HandleRsponse(const WebResponse& response);
  // Like `HandleRsponse`, but also throws for a successful answer without JSON. Such an answer doesn't come from the backend, but from
  // something on the way, like the log-in page of a public Wi-Fi.
  static void RequireConfirmation(const WebResponse& response);
  // The body, which must be JSON. The body of status 400 is thrown as the message of an error.
  static const JsonResult& GetResponseObject(const WebResponse& response);
  // The body as a record.
  template <class T>
  static std::shared_ptr<T> GetResponseObjectFromJson(const WebResponse& response) {
    return Logged(response, [&] { return ReadRecord<T>(GetResponseObject(response).Value); });
  }
  // The body as a list of records.
  template <class T>
  static RecordList<T> GetResponseListFromJson(const WebResponse& response) {
    return Logged(response, [&] { return ReadJson<RecordList<T>>(GetResponseObject(response).Value); });
  }
  // The member "value" of the body.
  template <class T>
  static T GetResponseValueFromJson(const WebResponse& response) {
    return Logged(response, [&] {
      const JsonValue value = GetResponseObject(response).Value["value"];
      if (value.IsNull()) throw DataError("The answer has no value");
      return ReadJson<T>(value);
    });
  }

  static bool IsWebAddress(std::string_view url) { return url.starts_with("https://") || url.starts_with("http://"); }
  // An address as it may stand in a log: without the session id.
  static std::string WithoutSecrets(std::string url);

 private:
  static void LogFailure(const WebResponse& response, const std::exception& error);
  template <class Read>
  static auto Logged(const WebResponse& response, Read read) {
    try {
      return read();
    } catch (const std::exception& error) {
      LogFailure(response, error);
      throw;
    }
  }
};

}  // namespace ludo
