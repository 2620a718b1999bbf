#pragma once

#include <string>
#include <string_view>

namespace ludo {

// Makes secrets, and the hashes that are stored in their place. Both are printable texts. Callable from any thread.
class Secrets {
 public:
  // 256 random bits as hexadecimal digits.
  static std::string New();
  static bool IsWellFormed(std::string_view secret);
  // The same secret always gives the same hash, so that a stored hash can be looked up. Only for secrets from `New`: a password could be
  // guessed from such a fast hash.
  static std::string Hash(std::string_view secret);

  // For passwords that a person has chosen: salted, and slow on purpose (some 30 ms).
  static std::string HashPhrase(std::string_view phrase);
  static bool MatchesPhrase(const std::string& hash, std::string_view phrase);
};

}  // namespace ludo
