#pragma once

#include <string_view>

namespace ludo {

// The English name of the language that the device is set to, such as "German"; empty when the game has no name for that language.
std::string_view SystemLanguage();

}  // namespace ludo
