#pragma once

#include <string>
#include <string_view>

namespace ludo {

// The text that the player copied, here or in another program. Without a window it is kept by the program itself.
class Clipboard {
 public:
  static std::string Text();
  static void SetText(std::string_view text);
};

}  // namespace ludo
