#pragma once

#include <string>
#include <string_view>

namespace ludo {

// Whether one of the game's fonts has this character.
bool IsInFonts(char32_t character);

// What the game's fonts can show of a text, word by word: without emojis and other signs that they lack, and without words that would lose
// a letter. May be empty.
std::string ShownText(std::string_view text);

}  // namespace ludo
