#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace ludo {

// Friends' rooms have short names that could be guessed. So a client that gives such a name to no room has to wait before the next try, and
// so have all others at its address and in its network. Longer names are the service's own, and nobody guesses them: phones that come back
// to a match that was lost need not wait.
class NameGuesses {
 public:
  bool MayGuess(std::string_view name, std::string_view address, int64_t now) const;
  void NoteWrong(std::string_view name, std::string_view address, int64_t now);

 private:
  std::unordered_map<std::string, int64_t> debts;  // by address and network: when the last will be paid off
  size_t sweepFrom = 1000;
};

}  // namespace ludo
