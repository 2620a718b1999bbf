/*
 * Explains a change in what a player has by the claims that are open, then books them. `Offer`,
 * `Owe` and the returns put claims into `open`, where what is owed stands before what is merely
 * possible. `Explain` searches there without changing anything; `Book` takes over the claims it is
 * given, so that the next search starts from the new `booked` sum.
 */
#include "support/monkey/ledger.h"

#include <algorithm>

namespace ludo {

static constexpr std::string_view ReturnOf = "return of ";

void Ledger::Offer(const std::string& name, std::vector<Holdings> amounts) {
  // An owed claim isn't weakened to a mere offer.
  const auto known = std::ranges::find(open, name, &Claim::name);
  if (known == open.end() || !known->isOwed) Put({name, std::move(amounts), false});
}

void Ledger::Owe(const std::string& name, Holdings amount) {
  if (amount.IsEmpty())
    std::erase_if(open, [&](const Claim& claim) { return claim.name == name; });
  else
    Put({name, {std::move(amount)}, true});
}

void Ledger::Demand(const std::string& name) {
  // A claim that may come to nothing can't be demanded. The partition then restores the order that
  // `Put` relies on.
  for (Claim& claim : open) claim.isOwed |= claim.name == name && std::ranges::none_of(claim.amounts, &Holdings::IsEmpty);
  std::ranges::stable_partition(open, &Claim::isOwed);
}

void Ledger::Put(Claim claim) {
  if (IsBooked(claim.name)) return;
  std::erase_if(open, [&](const Claim& other) { return other.name == claim.name; });
  // What is owed is tried first.
  open.insert(claim.isOwed ? std::ranges::find(open, false, &Claim::isOwed) : open.end(), std::move(claim));
}

void Ledger::Withdraw(std::string_view prefix) {
  std::erase_if(open, [&](const Claim& claim) { return !claim.isOwed && claim.name.starts_with(prefix); });
}

void Ledger::OfferBack(const std::string& match) {
  Holdings paid;
  for (const auto& [name, amount] : bookedClaims)
    if (name == "fee of " + match || name.starts_with("reroll in " + match + " for ")) paid = paid + amount;
  // The sum is negated: -100 coins and -5 gems come back as 100 coins and 5 gems.
  if (!paid.IsEmpty()) Offer(std::string(ReturnOf) + match, {Holdings() - paid});
}

void Ledger::OfferReturnOf(const std::string& name) {
  if (const auto paid = bookedClaims.find(name); paid != bookedClaims.end())
    Offer(std::string(ReturnOf) + name, {Holdings() - paid->second});
}

std::optional<std::vector<Ledger::Claim>> Ledger::Explain(const Holdings& actual) const {
  constexpr int mostAtOnce = 16;  // a start pays together all that was bought for it, and claimed without a network
  std::vector<Claim> chosen;
  // Everything that was bought while nothing could arrive, however much that is.
  std::ranges::copy_if(open, std::back_inserter(chosen), [](const Claim& claim) { return claim.name.starts_with("purchase"); });
  Holdings rest = actual - booked;
  for (const Claim& claim : chosen) rest = rest - claim.amounts.front();
  if (rest.IsEmpty()) return chosen;
  chosen.clear();
  // Allows one more claim each round, so the fewest that fit are found: 50 coins are explained by
  // one claim of 50 rather than by 30 and 20. `Choose` adds to `chosen` only on success, so failed
  // rounds leave nothing behind.
  for (int most = 0; !Choose(actual - booked, 0, most, chosen); most++)
    if (most == mostAtOnce) return std::nullopt;
  return chosen;
}

void Ledger::Book(const std::vector<Claim>& claims) {
  for (const Claim& claim : claims) {
    booked = booked + claim.amounts.front();
    // The return of a booked claim deletes that claim's record instead of leaving its own. If
    // there is no record under exactly that name, the return is recorded itself.
    const bool isReturn = claim.name.starts_with(ReturnOf) && bookedClaims.erase(claim.name.substr(ReturnOf.size())) > 0;
    if (!isReturn) bookedClaims.emplace(claim.name, claim.amounts.front());
  }
  // The second test also removes returns that left no record.
  std::erase_if(open, [&](const Claim& one) { return IsBooked(one.name) || std::ranges::count(claims, one.name, &Claim::name) > 0; });
}

bool Ledger::Choose(const Holdings& rest, size_t from, int most, std::vector<Claim>& chosen) const {
  if (rest.IsEmpty()) return true;
  for (size_t i = from; most > 0 && i < open.size(); i++)
    for (const Holdings& amount : open[i].amounts) {
      // Goes on behind claim `i`, so each claim is used once at most, with one of its amounts.
      if (!Choose(rest - amount, i + 1, most - 1, chosen)) continue;
      chosen.push_back({open[i].name, {amount}, open[i].isOwed});
      return true;
    }
  return false;
}

}  // namespace ludo
