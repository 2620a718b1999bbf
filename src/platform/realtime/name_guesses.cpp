#include "platform/realtime/name_guesses.h"

#include <algorithm>

#include "platform/realtime/address_groups.h"

namespace ludo {

static constexpr size_t longestCode = 20;

// While 20 friends' rooms are open, and codes have six digits, a stranger enters one after 50,000 tries on average:
// - An address has 60 tries at once, and then 3 a minute. Ten addresses need more than a day.
// - A network has 240 at once, and then 12 a minute. It needs three days.
// - A regular has 3 at once, and then one a day. 3,000 regulars need two weeks, and no network can get that many regulars in a day.
static constexpr int64_t guessSecond = 1'000'000, guessDay = 86'400 * guessSecond;

std::vector<NameGuesses::Debtor> NameGuesses::AddressOf(const Guesser& guesser) {
  const ClientGroups groups = GroupsOfAddress(guesser.address);
  if (groups.empty()) return {};
  return {{groups.front(), 20 * guessSecond, 1200 * guessSecond}, {groups.back(), 5 * guessSecond, 1200 * guessSecond}};
}

std::vector<NameGuesses::Debtor> NameGuesses::RegularOf(const Guesser& guesser) {
  return {{"regular " + guesser.regular, guessDay, 2 * guessDay}};
}

bool NameGuesses::HaveTriesLeft(const std::vector<Debtor>& debtors, int64_t now) const {
  return std::ranges::none_of(debtors, [&](const Debtor& one) {
    const auto found = debts.find(one.name);
    return found != debts.end() && found->second - now > one.limit;
  });
}

bool NameGuesses::MayGuess(std::string_view name, const Guesser& guesser, int64_t now) const {
  if (name.size() > longestCode || HaveTriesLeft(AddressOf(guesser), now)) return true;
  return !guesser.regular.empty() && HaveTriesLeft(RegularOf(guesser), now);
}

// A wrong name uses up a try of the address and its network. Only when they have none left does it use up a try of the regular.
void NameGuesses::NoteWrong(std::string_view name, const Guesser& guesser, int64_t now) {
  if (name.size() > longestCode) return;
  std::vector<Debtor> debtors = AddressOf(guesser);
  if (!HaveTriesLeft(debtors, now)) debtors = RegularOf(guesser);
  for (const Debtor& one : debtors) {
    int64_t& until = debts[one.name];
    until = std::max(until, now) + one.price;
  }
  if (debts.size() < sweepFrom) return;
  std::erase_if(debts, [now](const auto& entry) { return entry.second <= now; });
  sweepFrom = std::max<size_t>(1000, 2 * debts.size());
}

}  // namespace ludo
