#pragma once

#include <cctype>
#include <string>
#include <vector>

#include "platform/base/random.h"

namespace ludo {

// Changes a JSON text as a faulty or hostile program would do. The result often is still valid JSON, but its values make no sense.
inline void Mangle(std::string& text) {
  static const std::vector<std::string> values = {"-1",  "0",  "255",  "256",   "2147483647", "-2147483648", "9223372036854775807",
                                                  "1e9", "[]", "null", "false", "{}",         "\"x\"",       "99999999999999999999"};
  const auto at = static_cast<size_t>(Random::Int(0, static_cast<int>(text.size()) + 1));
  if (const size_t digit = text.find_first_of("0123456789", at); Random::Int(0, 4) && digit != text.npos) {
    size_t end = digit;
    while (end < text.size() && std::isdigit(static_cast<unsigned char>(text[end]))) end++;
    text.replace(digit, end - digit, Random::Pick(values));
  } else if (Random::Int(0, 2)) {
    text.erase(at, static_cast<size_t>(Random::Int(0, 40)));
  } else {
    text.insert(at, text.substr(static_cast<size_t>(Random::Int(0, static_cast<int>(text.size()) + 1)), 60));
  }
}

}  // namespace ludo
