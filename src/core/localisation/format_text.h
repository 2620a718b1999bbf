#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// Fills the numbered placeholders {0}, {1}, ... of a text. Texts come from files and from the server, so a placeholder without an argument
// stays as it stands.
std::string FormatText(std::string_view text, const std::vector<std::string>& args);

}  // namespace ludo
