#include "platform/realtime/name_guesses.h"

#include <algorithm>

#include "platform/realtime/address_groups.h"

namespace ludo {

// What a wrong name costs an address and its network, and how much of that may be open: sixty names at once, then three a minute. So ten
// addresses need more than a day to find one of twenty friends' rooms among a million codes.
static constexpr int64_t guessMicros[] = {20'000'000, 5'000'000}, mostGuessMicros = 1'200'000'000;
static constexpr size_t longestCode = 20;

bool NameGuesses::MayGuess(std::string_view name, std::string_view address, int64_t now) const {
  if (name.size() > longestCode) return true;
  return std::ranges::none_of(GroupsOfAddress(address), [&](const std::string& group) {
    const auto found = debts.find(group);
    return found != debts.end() && found->second - now > mostGuessMicros;
  });
}

void NameGuesses::NoteWrong(std::string_view name, std::string_view address, int64_t now) {
  if (name.size() > longestCode) return;
  const ClientGroups groups = GroupsOfAddress(address);
  for (size_t i = 0; i < groups.size(); i++) {
    int64_t& until = debts[groups[i]];
    until = std::max(until, now) + guessMicros[std::min(i, std::size(guessMicros) - 1)];
  }
  if (debts.size() < sweepFrom) return;
  std::erase_if(debts, [now](const auto& entry) { return entry.second <= now; });
  sweepFrom = std::max<size_t>(1000, 2 * debts.size());
}

}  // namespace ludo
