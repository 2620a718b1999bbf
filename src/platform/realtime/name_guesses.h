#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace ludo {

// Friends' rooms have short names, which a stranger could guess. So all players of an address share a number of wrong names, and so do all
// of a network. Each regular, a player whom the service knows from another day, has a few more of their own. An example:
// - A stranger tries 60 wrong codes at a mobile address. From then on the address gets three new tries a minute, and the stranger takes
//   them all.
// - A newcomer there has the right code of a friend's room, and can't enter until the stranger stops.
// - A regular there enters with the right code at once. After three wrong codes, the regular has to wait too.
// Longer names are the service's own, and nobody guesses them: phones that come back to a match that was lost need not wait.
class NameGuesses {
 public:
  struct Guesser {
    std::string address;
    std::string regular;  // the player's id; empty for one who is no regular
  };
  bool MayGuess(std::string_view name, const Guesser& guesser, int64_t now) const;
  void NoteWrong(std::string_view name, const Guesser& guesser, int64_t now);

 private:
  // An address, a network or a regular. Each wrong name adds to its debt, which time pays off. Beyond the limit it has no tries left.
  struct Debtor {
    std::string name;
    int64_t price, limit;  // microseconds
  };
  static std::vector<Debtor> AddressOf(const Guesser& guesser);
  static std::vector<Debtor> RegularOf(const Guesser& guesser);
  bool HaveTriesLeft(const std::vector<Debtor>& debtors, int64_t now) const;

  std::unordered_map<std::string, int64_t> debts;  // by the debtors' names: when the last will be paid off
  size_t sweepFrom = 1000;
};

}  // namespace ludo
