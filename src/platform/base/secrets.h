#pragma once

#include <string>
#include <string_view>

namespace ludo {

// Makes secrets, and the hashes that are stored in their place. All are plain text. Callable from any thread.
class Secrets {
 public:
  // 256 random bits as hexadecimal digits.
  static std::string New();
  static bool IsWellFormed(std::string_view secret);
  // A secret always has the same hash, so that it can be looked up by it. Only for secrets from `New`, because nobody can guess those.
  static std::string Hash(std::string_view secret);

  // For passwords that a person has chosen: salted, and slow on purpose (some 30 ms).
  static std::string HashPhrase(std::string_view phrase);
  static bool MatchesPhrase(const std::string& hash, std::string_view phrase);
};

}  // namespace ludo
