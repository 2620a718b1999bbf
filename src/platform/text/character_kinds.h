#pragma once

#include <string>
#include <string_view>

namespace ludo {

// Whether the character is a mark that sits on another letter, an accent by itself, or a pictogram: Unicode's categories Mn, Sk and So.
bool IsMarkOrSymbol(char32_t character);

// Returns '0' to '9' for a digit of any script, since Arabic keyboards type digits of their own. Other characters are returned unchanged.
char32_t PlainDigit(char32_t character);
std::string WithPlainDigits(std::string_view text);

}  // namespace ludo
