/*
 * Converts a stored value of one of several types to an integer, a floating-point number or text.
 * Conversions don't fail: what can't be read as a number counts as 0, and only the text form can
 * be absent.
 */
#include "platform/base/scalar.h"

#include <charconv>
#include <cmath>

namespace ludo {
namespace {

// Reads as much of the beginning as forms a number: "12abc" gives 12. Without a number there, or
// with one out of range, the result stays 0.
template <class T>
T Parse(std::string_view text) {
  T number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

template <class T>
std::string Print(T number) {
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

}  // namespace

std::string NumberText(double number) { return Print(number); }
std::string NumberText(float number) { return Print(number); }

int64_t Scalar::AsInteger() const {
  if (auto* number = std::get_if<int64_t>(&value)) return *number;
  // Parsed directly as an integer, since a detour through double would lose digits above 2^53.
  // Reading stops at a decimal point, so "2.7" gives 2.
  if (auto* text = std::get_if<std::string>(&value)) return Parse<int64_t>(*text);
  double number = AsNumber();
  // Beyond this range a conversion would be undefined.
  constexpr double limit = 9223372036854774784.0;
  // Fractions are cut towards zero, so -2.7 gives -2, while 1e300 ends at `limit`.
  return std::isnan(number) ? 0 : static_cast<int64_t>(number > limit ? limit : number < -limit ? -limit : number);
}

double Scalar::AsNumber() const {
  if (auto* number = std::get_if<int64_t>(&value)) return static_cast<double>(*number);
  if (auto* number = std::get_if<double>(&value)) return *number;
  if (auto* flag = std::get_if<bool>(&value)) return *flag ? 1 : 0;
  if (auto* text = std::get_if<std::string>(&value)) return Parse<double>(*text);
  return 0;
}

std::optional<std::string> Scalar::AsText() const {
  if (auto* text = std::get_if<std::string>(&value)) return *text;
  if (auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
  if (auto* number = std::get_if<double>(&value)) return NumberText(*number);
  if (auto* flag = std::get_if<bool>(&value)) return *flag ? "1" : "0";
  return {};
}

}  // namespace ludo
