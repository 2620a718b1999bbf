#include "core/localisation/format_text.h"

#include <charconv>

namespace ludo {

// Copies the text piece by piece and swaps each numbered placeholder for its argument: "{0}d {1}h"
// with "2" and "5" gives "2d 5h". Arguments are not searched again, so braces inside a player's
// name stay as they are.
std::string FormatText(std::string_view text, const std::vector<std::string>& args) {
  std::string filled;
  while (!text.empty()) {
    const size_t open = text.find('{');
    // Without a further brace, `open` is npos and this takes the whole rest.
    filled += text.substr(0, open);
    if (open == std::string_view::npos) break;
    text.remove_prefix(open + 1);

    size_t index = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, index);
    // The number must be followed directly by the closing brace. Otherwise only the opening brace
    // is copied and the search goes on behind it, so "{7}" with one argument comes out unchanged,
    // and "{{0}" still has its inner placeholder filled.
    if (error == std::errc() && rest != end && *rest == '}' && index < args.size()) {
      filled += args[index];
      text.remove_prefix(static_cast<size_t>(rest - text.data()) + 1);
    } else {
      filled += '{';
    }
  }
  return filled;
}

}  // namespace ludo
