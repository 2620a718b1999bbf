#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/scalar.h"
#include "platform/record/json_tree.h"

namespace ludo {

// Any JSON value, kept as it was read: for members whose form isn't fixed, and for small answers that need no record. Copies share the
// value, which never changes. Missing members and elements read as null, so that lookups can be chained.
class JsonValue {
 public:
  JsonValue() = default;
  explicit JsonValue(JsonTree value);
  // Throws DataError when the text is no JSON.
  static JsonValue Parse(std::string_view text);

  bool IsNull() const;
  bool IsObject() const;
  bool IsList() const;
  // The text, number or flag; none for null, objects and lists.
  Scalar ToScalar() const;
  // The member of an object, or the element of a list.
  JsonValue operator[](std::string_view key) const;
  JsonValue operator[](size_t index) const;
  // The number of members or elements; 0 for plain values.
  size_t Size() const;
  // The value as compact JSON text.
  std::string Text() const;
  const JsonTree& Json() const;

  friend bool operator==(const JsonValue& a, const JsonValue& b);

 private:
  std::shared_ptr<const JsonTree> value;
};

// Parses a text, with the checks of `JsonValue::Parse`, into a tree that the caller can change.
JsonTree ParseJson(std::string_view text);
Scalar ToScalar(const JsonTree& json);

}  // namespace ludo
