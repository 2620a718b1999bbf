#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace ludo {

#pragma GCC diagnostic push
#ifndef __clang__
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#endif  // false alarms of g++ 12 where a new Scalar is moved

// One plain value: nothing, a flag, a whole number, a fraction or a text. Database columns, the arguments of SQL statements, and the tables
// of mixed values that programs send each other consist of Scalars. Enums don't convert by themselves: pass their number or name.
class Scalar {
 public:
  Scalar() = default;
  Scalar(std::nullptr_t) {}
  Scalar(bool flag) : value(flag) {}
  template <std::integral T>
  requires(!std::same_as<T, bool>) Scalar(T number) : value(static_cast<int64_t>(number)) {}
  template <std::floating_point T>
  Scalar(T number) : value(static_cast<double>(number)) {}
  Scalar(const char* text) : value(std::string(text)) {}
  Scalar(std::string_view text) : value(std::string(text)) {}
  Scalar(std::string text) : value(std::move(text)) {}
  template <class T>
  Scalar(const std::optional<T>& value) {
    if (value) *this = Scalar(*value);
  }

  bool IsNone() const { return std::holds_alternative<std::monostate>(value); }
  bool IsFlag() const { return std::holds_alternative<bool>(value); }
  bool IsInteger() const { return std::holds_alternative<int64_t>(value); }
  bool IsFraction() const { return std::holds_alternative<double>(value); }
  bool IsText() const { return std::holds_alternative<std::string>(value); }

  // The value converted to another kind, as databases do it: the text "1" becomes true or 1, and a Scalar without a value becomes false, 0
  // or no text.
  bool AsFlag() const { return AsNumber() != 0; }
  int64_t AsInteger() const;
  double AsNumber() const;
  std::optional<std::string> AsText() const;
  // The text itself, without a copy; empty for all other kinds.
  std::string_view Text() const { return IsText() ? std::get<std::string>(value) : std::string_view(); }

  friend bool operator==(const Scalar&, const Scalar&) = default;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string> value;
};

#pragma GCC diagnostic pop

// The shortest text that reads back as the same number, independent of the system's language.
std::string NumberText(double number);
std::string NumberText(float number);

}  // namespace ludo
