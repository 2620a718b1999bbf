/*
 * Implements JsonValue as a shared pointer into an immutable tree. Parsing checks the depth of the
 * text first, then builds the tree and turns the library's exceptions into DataError. Lookups
 * return values that point into the same tree, and a value without a tree acts as null.
 */
#include "platform/record/json_value.h"

#include <nlohmann/json.hpp>

#include "platform/base/errors.h"

namespace ludo {

JsonValue::JsonValue(JsonTree value) : value(std::make_shared<const JsonTree>(std::move(value))) {}

namespace {

// The functions that read and write nested values call themselves for each level. So a text that is nested deeper than any real one is
// refused before it can overflow the stack.
void CheckDepth(std::string_view text) {
  int depth = 0;
  bool isInText = false;
  for (size_t i = 0; i < text.size(); i++) {
    char c = text[i];
    // Skips the character after a backslash, so that an escaped quote doesn't end the text and the
    // brackets behind it aren't counted.
    if (isInText && c == '\\')
      i++;
    else if (c == '"')
      isInText = !isInText;
    else if (!isInText && (c == '{' || c == '['))
      depth++;
    else if (!isInText && (c == '}' || c == ']'))
      depth--;
    // 200 open levels pass, the 201st is refused.
    if (depth > 200) throw DataError("The JSON is nested too deeply");
  }
}

}  // namespace

JsonTree ParseJson(std::string_view text) {
  CheckDepth(text);
  try {
    return JsonTree::parse(text);
  } catch (const JsonTree::exception& error) {
    throw DataError(std::string("The text is no JSON: ") + error.what());
  }
}

JsonValue JsonValue::Parse(std::string_view text) { return JsonValue(ParseJson(text)); }

const JsonTree& JsonValue::Json() const {
  static const JsonTree null;
  return value ? *value : null;
}

bool JsonValue::IsNull() const { return Json().is_null(); }
bool JsonValue::IsObject() const { return Json().is_object(); }
bool JsonValue::IsList() const { return Json().is_array(); }
size_t JsonValue::Size() const { return Json().is_structured() ? Json().size() : 0; }

Scalar ToScalar(const JsonTree& json) {
  if (json.is_boolean()) return json.get<bool>();
  // Comes before the test for any number, which integers pass too; as doubles, those above 2^53
  // could lose digits.
  if (json.is_number_integer()) return json.get<int64_t>();
  if (json.is_number()) return json.get<double>();
  if (json.is_string()) return json.get_ref<const std::string&>();
  return {};
}

Scalar JsonValue::ToScalar() const { return ludo::ToScalar(Json()); }

JsonValue JsonValue::operator[](std::string_view key) const {
  JsonValue result;
  if (!IsObject()) return result;
  auto found = Json().find(key);
  // Points at the member but shares ownership of the whole tree, without copying. So even a small
  // member keeps the complete tree in memory.
  if (found != Json().end()) result.value = std::shared_ptr<const JsonTree>(value, &*found);
  return result;
}

JsonValue JsonValue::operator[](size_t index) const {
  JsonValue result;
  if (IsList() && index < Size()) result.value = std::shared_ptr<const JsonTree>(value, &Json()[index]);
  return result;
}

// Bytes that aren't valid UTF-8 are replaced; by default the library would throw.
std::string JsonValue::Text() const { return Json().dump(-1, ' ', false, JsonTree::error_handler_t::replace); }

bool operator==(const JsonValue& a, const JsonValue& b) { return a.Json() == b.Json(); }

}  // namespace ludo
