/*
 * Reads and checks what a request carries, and builds the answers that go back. The methods of
 * Call take fields, headers or the body and throw a Refusal when a required value is malformed, so
 * endpoints needn't check the form again. Refusal::Answer later turns that exception into a
 * response through the same helpers that successful answers use. JSON passes HasModestShape before
 * it is parsed here.
 */
#include "server/backend/call.h"

#include <algorithm>
#include <charconv>
#include <vector>

#include "platform/base/secrets.h"
#include "platform/base/unicode.h"

namespace ludo::backend {
namespace {

Refusal BadField(std::string_view name) { return {Status::BadRequest, "\"" + std::string(name) + "\" is missing or malformed"}; }

// The time to read an object grows with the square of its members, and each value takes some hundred bytes of memory. So a text that is
// wider, deeper or fuller than any model is refused before it is read.
bool HasModestShape(std::string_view json) {
  constexpr size_t MaxDepth = 12, MaxMembers = 256, MaxValues = 20'000;
  std::vector<size_t> members;  // of each object or list that is open
  size_t values = 0;
  bool isInText = false;
  for (size_t i = 0; i < json.size(); i++) {
    const char c = json[i];
    // Signs within quotes don't count. A backslash there skips the next character, so the quote in
    // "a\"b" doesn't end the text.
    if (c == '"') isInText = !isInText;
    if (isInText) {
      if (c == '\\') i++;
    } else if (c == '{' || c == '[') {
      members.push_back(0);
      if (members.size() > MaxDepth) return false;
    } else if (c == ',' && ++values > MaxValues) {
      return false;
    } else if (!members.empty()) {
      // Counts the colons of the innermost open object; the 257th is refused. Lists have no
      // colons, so just the total number of commas limits their length. Brackets that don't match
      // are left to the parser.
      if (c == ':' && ++members.back() > MaxMembers) return false;
      if (c == '}' || c == ']') members.pop_back();
    }
  }
  return true;
}

}  // namespace

// A null `contentType` leaves the header out, as for an answer without a body.
HttpResponse Answer(Status status, const char* contentType, std::string body) {
  HttpResponse response{.result = HttpResponse::Result::Success, .code = static_cast<int>(status), .body = std::move(body)};
  if (contentType) response.headers.emplace_back("Content-Type", contentType);
  if (response.code >= 400) {
    response.result = HttpResponse::Result::ProtocolError;
    response.error = "HTTP/1.1 " + std::to_string(response.code);
  }
  return response;
}

HttpResponse JsonText(std::string json, Status status) { return Answer(status, "application/json", std::move(json)); }

// Only labels the text: with Form::Gzip, `json` must be compressed already.
HttpResponse JsonText(std::string json, TextWriter::Form form) {
  HttpResponse response = JsonText(std::move(json));
  if (form == TextWriter::Form::Gzip) response.headers.emplace_back("Content-Encoding", "gzip");
  return response;
}

HttpResponse JsonAnswer(const nlohmann::json& json) { return JsonText(json.dump()); }

HttpResponse Refusal::Answer() const {
  // The game takes the whole body of a 400 as the message.
  if (status == Status::BadRequest) return backend::Answer(status, "text/plain", what());
  return JsonText(nlohmann::json{{"error", what()}}.dump(), status);
}

std::string Call::Device() const {
  const std::string secret = Header("ludo-device");
  if (!Secrets::IsWellFormed(secret)) throw Refusal(Status::Forbidden, "The request doesn't prove its device");
  return Secrets::Hash(secret);
}

std::string Call::Field(std::string_view name) const {
  // In "/api/x?a=1" the question mark is at 6, so the fields start at 7. Without one, min gives
  // size - 1, and the sum is the end of the address, which leaves no fields. An empty address
  // works too, because size - 1 wraps around and adding 1 gives 0.
  const size_t query = std::min(request.url.find('?'), request.url.size() - 1) + 1;
  std::string_view fields = request.method == "GET" ? std::string_view(request.url).substr(query) : std::string_view(request.body);
  while (!fields.empty()) {
    const std::string_view field = fields.substr(0, fields.find('&'));
    // The equals sign must follow at once, so "user" doesn't match "userId=5". The first match
    // wins.
    if (field.starts_with(name) && field.substr(name.size()).starts_with('=')) {
      std::string value(field.substr(name.size() + 1));
      // Has to come before Unescape, or a plus sent as %2B would become a space as well.
      std::ranges::replace(value, '+', ' ');
      return Http::Unescape(value);
    }
    fields.remove_prefix(std::min(field.size() + 1, fields.size()));
  }
  // An absent field and an empty one look the same to the caller.
  return {};
}

int Call::Number(std::string_view name, int lowest, int highest) const {
  const std::string text = Field(name);
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole text: "12x", an empty text and a number too large for int are
  // all refused.
  if (error != std::errc() || end != text.data() + text.size() || number < lowest || number > highest) throw BadField(name);
  return number;
}

// Never returns null. A header that is too complex, damaged or without a record ends in the same
// refusal.
std::shared_ptr<GainModel> Call::Gain() const {
  const std::string gain = Header("ludo-gain");
  try {
    if (auto model = HasModestShape(gain) ? ReadRecord<GainModel>(gain) : nullptr) return model;
  } catch (const DataError&) {
  }
  throw BadField("ludo-gain");
}

JsonValue Call::BodyJson() const {
  // Our own reader skips this mark, but the JSON functions of SQLite fail on it, and saves are stored as they come.
  constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
  const bool isReadable = HasModestShape(request.body) && !request.body.starts_with(ByteOrderMark);
  // A body that can't be read gives an empty value here, not a refusal.
  return isReadable ? JsonValue::Parse(request.body) : JsonValue();
}

std::string Call::CheckedId(const MaybeText& id, std::string_view name) {
  constexpr std::string_view Allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_";
  if (!id || id->empty() || id->size() > 64 || id->front() == '-' || id->find_first_not_of(Allowed) != id->npos) throw BadField(name);
  return *id;
}

std::string Call::CheckedText(const MaybeText& given, size_t limit, std::string_view name) {
  const std::string text = given.value_or("");
  std::string readable;
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    const bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
    if (character >= ' ' && character <= 0x10FFFF && !isSurrogate) AppendCharacter(readable, character);
  }
  // Disallowed characters were left out of `readable`, so a difference means that there was one,
  // such as a line break or a surrogate. The limit counts UTF-16 units: an emoji beyond U+FFFF
  // takes two. Null passes as an empty text.
  if (readable != text || Utf16Length(text) > limit) throw BadField(name);
  return text;
}

}  // namespace ludo::backend
