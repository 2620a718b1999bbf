#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <variant>

#include "platform/base/ordered_map.h"
#include "platform/record/json_value.h"

namespace ludo {

class Texture;

// Headers, query parameters and form fields, in the order in which they are sent.
using WebFields = OrderedMap<std::string, std::string>;

// The body of an answer with status 400.
struct CustomErrorResult {
  std::string Message;
};
struct TextureResult {
  std::shared_ptr<Texture> Content;
};
struct JsonResult {
  std::string Content;  // as it came
  JsonValue Value;
};
struct TextResult {
  std::string Content;
};
// An exception on the device has ended the send.
struct LocalExceptionResult {
  std::exception_ptr Exception;
};
// The body of an answer, in the form that a handler has recognised; `monostate` when none has.
using WebResult = std::variant<std::monostate, CustomErrorResult, TextureResult, JsonResult, TextResult, LocalExceptionResult>;

// How a send ended: the answer to its last attempt, or why there was none.
struct WebResponse {
  std::string Url, Method;
  std::string Error;         // empty on success
  int64_t ResponseCode = 0;  // 0 without an answer, -1 after a failure on the device
  bool Succeed = false;      // answered with a status below 400
  double SentAt = 0;         // when the last attempt began, by `Time::UnscaledNow`
  WebFields Headers;
  WebResult Result;

  // The body as JSON; null when it is none. Unlike the readers of `NetUtilFunctions` it logs nothing, so it suits answers with secrets.
  JsonValue Json() const {
    const auto* json = std::get_if<JsonResult>(&Result);
    return json ? json->Value : JsonValue();
  }
};

}  // namespace ludo
