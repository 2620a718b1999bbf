#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace ludo {

// Limits how often players can try wrong room names. Friends' rooms have short names (codes), which a stranger could guess. All players of
// one address share a number of tries, and so do all players of one network. A regular is a player whom the service knows from another day,
// and has a few more tries of their own. An example:
// - A stranger tries 60 wrong codes at a mobile address. From then on the address gets three new tries a minute, and the stranger takes
//   them all.
// - A newcomer there has the right code of a friend's room, and can't enter until the stranger stops.
// - A regular there enters with the right code at once. After three wrong codes, the regular has to wait too.
// Longer names are made by the service and can't be guessed, so tries with them don't count. Phones that come back to a lost match need not
// wait.
class NameGuesses {
 public:
  struct Guesser {
    std::string address;
    std::string regular;  // the player's id; empty for a player who is no regular
  };
  bool MayGuess(std::string_view name, const Guesser& guesser, int64_t now) const;
  void NoteWrong(std::string_view name, const Guesser& guesser, int64_t now);

 private:
  // An address, a network or a regular. Each wrong name adds `price` to its debt, which shrinks with time. While the debt is above `limit`,
  // there are no tries left.
  struct Debtor {
    std::string name;
    int64_t price, limit;  // microseconds
  };
  static std::vector<Debtor> AddressOf(const Guesser& guesser);
  static std::vector<Debtor> RegularOf(const Guesser& guesser);
  bool HaveTriesLeft(const std::vector<Debtor>& debtors, int64_t now) const;

  std::unordered_map<std::string, int64_t> debts;  // by the debtors' names: when the debt will be gone
  size_t sweepFrom = 1000;
};

}  // namespace ludo
