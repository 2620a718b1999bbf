#pragma once

#include <string>
#include <string_view>

namespace ludo {

// Secrets, and the hashes that are kept in their place. All are plain text. Callable from any thread.
class Secrets {
 public:
  // 256 random bits as hexadecimal digits.
  static std::string New();
  static bool IsWellFormed(std::string_view secret);
  // The same for the same secret, so that it can be looked up. Only for what `New` made: nobody can guess those.
  static std::string Hash(std::string_view secret);

  // For what a person made up: salted, and slow on purpose (some 30 ms).
  static std::string HashPhrase(std::string_view phrase);
  static bool MatchesPhrase(const std::string& hash, std::string_view phrase);
};

}  // namespace ludo
