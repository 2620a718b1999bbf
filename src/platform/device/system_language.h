#pragma once

#include <string_view>

namespace ludo {

// The English name of the language that the device is set to, such as "German"; empty for one that we have no name for.
std::string_view SystemLanguage();

}  // namespace ludo
