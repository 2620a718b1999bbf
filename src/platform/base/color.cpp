/*
 * Turns a colour text into four floats from 0 to 1, either through a small table of names or by
 * reading hexadecimal digits after a '#'. Any text that fits neither form gives an empty result
 * instead of an error.
 */
#include <array>
#include <utility>

#include "platform/base/math.h"

namespace ludo {

std::optional<Color> Color::Parse(std::string_view html) {
  static constexpr std::array<std::pair<std::string_view, uint32_t>, 16> names{{{"red", 0xFF0000},
                                                                                {"cyan", 0x00FFFF},
                                                                                {"blue", 0x0000FF},
                                                                                {"darkblue", 0x0000A0},
                                                                                {"lightblue", 0xADD8E6},
                                                                                {"purple", 0x800080},
                                                                                {"yellow", 0xFFFF00},
                                                                                {"lime", 0x00FF00},
                                                                                {"white", 0xFFFFFF},
                                                                                {"silver", 0xC0C0C0},
                                                                                {"grey", 0x808080},
                                                                                {"black", 0x000000},
                                                                                {"orange", 0xFFA500},
                                                                                {"brown", 0xA52A2A},
                                                                                {"green", 0x008000},
                                                                                {"magenta", 0xFF00FF}}};
  if (html.empty()) return {};
  if (html[0] != '#') {
    // The comparison is exact, so "red" is found but "Red" is not.
    for (auto& [name, rgb] : names)
      if (name == html) return Hex(rgb);
    return {};
  }
  html.remove_prefix(1);
  size_t count = html.size();
  // This check also keeps the loop below within the eight elements of `digits`.
  if (count != 3 && count != 4 && count != 6 && count != 8) return {};
  std::array<int, 8> digits{};
  for (size_t i = 0; i < count; i++) {
    char c = html[i];
    if (c >= '0' && c <= '9')
      digits[i] = c - '0';
    else if (c >= 'a' && c <= 'f')
      digits[i] = c - 'a' + 10;
    else if (c >= 'A' && c <= 'F')
      digits[i] = c - 'A' + 10;
    else
      return {};
  }
  bool shortForm = count < 6;
  // A single digit stands for itself doubled, and 17 does that: 8 becomes 136, which is 0x88, and
  // f becomes 255. In the long form "80" gives 8 * 16 + 0 = 128, or about 0.5 after the division.
  auto part = [&](size_t i) { return static_cast<float>(shortForm ? digits[i] * 17 : digits[2 * i] * 16 + digits[2 * i + 1]) / 255; };
  // Opacity is read only when the text has it. With three or six digits its places in `digits` are
  // still 0, and reading them would make the colour fully transparent.
  return Color{part(0), part(1), part(2), count == 4 || count == 8 ? part(3) : 1};
}

}  // namespace ludo
