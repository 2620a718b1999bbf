#pragma once

#include <string>
#include <string_view>

namespace ludo {

// All texts are UTF-8. Limits of their length count UTF-16 units, in which a character above U+FFFF counts twice.

// Reads the character at `at`, and moves `at` to the next one. A byte that is no UTF-8 reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t character);
// Where the character before `at` begins; 0 at the start.
size_t PreviousIndex(std::string_view text, size_t at);
size_t Utf16Length(std::string_view text);
// The longest beginning of `text` with at most `limit` UTF-16 units; never cuts through a character.
std::string_view CutToUtf16(std::string_view text, size_t limit);
// The text in capital letters, in every script that has them.
std::string ToUpper(std::string_view text);
// These two change or compare only the letters A to Z. Use them for names and keys, which have no others.
std::string ToLowerAscii(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

}  // namespace ludo
