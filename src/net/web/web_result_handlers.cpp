/*
 * Finds out what kind of body an answer has, by passing the attempt along a chain of links. Each
 * link here tests the status, the content type or the body itself, and hands the attempt to the
 * next link through the base class when its test fails. The first match wins, so the order in
 * which links are joined matters.
 */
#include "net/web/web_result_handlers.h"

#include <algorithm>

#include "net/web/net_util_functions.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/draw/texture.h"

namespace ludo {

bool AWebResultHandler::MatchesContentType(const WebAttempt& attempt) const {
  const std::string given = attempt.response.Header(KeyContentType);
  // Looks for the type inside the header, so "application/json; charset=utf-8" still matches
  // "application/json".
  return std::ranges::any_of(ContentTypes(), [&](std::string_view type) { return given.find(type) != given.npos; });
}

std::optional<WebResult> CustomErrorResultHandler::Handle(const WebAttempt& attempt) const {
  if (attempt.response.code == 400) return CustomErrorResult{attempt.response.body};
  return AWebResultHandler::Handle(attempt);
}

std::optional<WebResult> TextureResultHandler::Handle(const WebAttempt& attempt) const {
  const std::string& body = attempt.response.body;
  const bool isExpected = attempt.expectsTexture && attempt.response.result == HttpResponse::Result::Success;
  if (!body.empty() && (isExpected || MatchesContentType(attempt))) {
    const std::span bytes(reinterpret_cast<const uint8_t*>(body.data()), body.size());
    // A picture that can't be decoded doesn't end the search; the next link gets the same attempt.
    if (auto texture = Texture::Decode(bytes, NetUtilFunctions::WithoutSecrets(attempt.request.url))) return TextureResult{texture};
  }
  return AWebResultHandler::Handle(attempt);
}

std::optional<WebResult> JsonResultHandler::Handle(const WebAttempt& attempt) const {
  const std::string& body = attempt.response.body;
  const size_t first = body.find_first_not_of(" \n\t\r");
  if (first != body.npos && MatchesContentType(attempt)) {
    try {
      // A bare value such as `12` is refused before parsing. The error is caught below, logged,
      // and the attempt goes on.
      if (body[first] != '{' && body[first] != '[') throw DataError("The Result is not a valid JSON");
      return JsonResult{body, JsonValue::Parse(body)};
    } catch (const DataError& error) {
      Log::Error(error.what());
    }
  }
  return AWebResultHandler::Handle(attempt);
}

std::optional<WebResult> TextResultHandler::Handle(const WebAttempt& attempt) const {
  if (!attempt.response.body.empty() && MatchesContentType(attempt)) return TextResult{attempt.response.body};
  return AWebResultHandler::Handle(attempt);
}

}  // namespace ludo
