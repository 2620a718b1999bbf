#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <string_view>

#include "data/models/journal.h"
#include "platform/base/errors.h"
#include "platform/record/record_json.h"
#include "platform/web/http.h"
#include "server/backend/packed_text.h"

namespace ludo::backend {

enum class Status {
  Ok = 200,
  NoContent = 204,
  Duplicate = 270,  // the social account belongs to another player
  BadRequest = 400,
  NotSignedIn = 401,
  Forbidden = 403,
  NotFound = 404,
  WrongMethod = 405,
  TooLarge = 413,
  TooManyTries = 429,
  SignedInElsewhere = 440,
  Refused = 470,
  AlreadyClaimed = 471,
  Fault = 500,
  Full = 507
};

HttpResponse Answer(Status status, const char* contentType = nullptr, std::string body = {});
HttpResponse JsonText(std::string json, Status status = Status::Ok);
// An answer with a text that is already in this form, plain or gzipped.
HttpResponse JsonText(std::string json, TextWriter::Form form);
HttpResponse JsonAnswer(const nlohmann::json& json = nlohmann::json::object());

// Ends a request with a status and a reason; all that it has written is undone. The reason never quotes the request.
class Refusal : public std::runtime_error {
 public:
  Refusal(Status status, const std::string& reason) : std::runtime_error(reason), status(status) {}
  HttpResponse Answer() const;

  const Status status;
};

struct PhraseCheck;

// One request, as the endpoints read it. Whatever doesn't have the form that they ask for is refused with status 400.
class Call {
 public:
  Call(const HttpRequest& request, std::string_view address, int64_t now) : address(address), now(now), request(request) {}

  const std::string_view address;            // of the client
  const PhraseCheck* phraseCheck = nullptr;  // a check that has been carried out before, or null
  const int64_t now;                         // seconds since 1970

  // The hash of the device's secret. A request without one is forbidden.
  std::string Device() const;
  std::string Header(std::string_view name) const { return request.Header(name); }

  // Whether the client wants a long answer gzipped.
  TextWriter::Form TextForm() const { return TakesGzip(request) ? TextWriter::Form::Gzip : TextWriter::Form::Plain; }
  static bool TakesGzip(const HttpRequest& request) { return request.Header("Accept-Encoding").find("gzip") != std::string::npos; }

  // A parameter of a GET, or a field of a POST's form; empty when it is missing.
  std::string Field(std::string_view name) const;
  std::string Id(std::string_view name) const { return CheckedId(Field(name), name); }
  std::string OptionalId(std::string_view name) const { return Field(name).empty() ? "" : Id(name); }
  int Number(std::string_view name, int lowest, int highest) const;

  // The rewards that the game will give the player for this claim.
  std::shared_ptr<GainModel> Gain() const;

  const std::string& BodyText() const { return request.body; }
  template <class Model>
  std::shared_ptr<Model> Body() const {
    try {
      if (auto model = ReadRecord<Model>(BodyJson())) return model;
    } catch (const DataError&) {
    }
    throw Refusal(Status::BadRequest, "The body is not the JSON that this endpoint takes");
  }

  // Ids are up to 64 letters, digits, "-" and "_". None begins with "-", as those of bots do.
  static std::string CheckedId(const MaybeText& id, std::string_view name);
  // Checks a text that players see. It must be UTF-8 without control characters, of at most `limit` characters as the game counts them.
  static std::string CheckedText(const MaybeText& text, size_t limit, std::string_view name);

 private:
  JsonValue BodyJson() const;

  const HttpRequest& request;
};

}  // namespace ludo::backend
