#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace ludo {

// Friends' rooms have short names that could be guessed. So a client that names a room that doesn't exist has to wait before the next try,
// and so have all others at its address and in its network.
class NameGuesses {
 public:
  bool MayGuess(std::string_view address, int64_t now) const;
  void NoteWrong(std::string_view address, int64_t now);

 private:
  std::unordered_map<std::string, int64_t> debts;  // by address and network: when the last will be paid off
  size_t sweepFrom = 1000;
};

}  // namespace ludo
