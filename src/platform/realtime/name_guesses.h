#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace ludo {

// Friends' rooms have short names, so whoever names rooms that don't exist has to wait, with all who share the address or its network.
class NameGuesses {
 public:
  bool MayGuess(std::string_view address, int64_t now) const;
  void NoteWrong(std::string_view address, int64_t now);

 private:
  std::unordered_map<std::string, int64_t> debts;  // by address and network: when the last will be paid off
  size_t sweepFrom = 1000;
};

}  // namespace ludo
