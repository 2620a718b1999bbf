#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "support/monkey/holdings.h"

namespace ludo {

// The books of one account, kept beside the game's: what the player must have, and the rewards and fees that are still open. It knows
// nothing of the game. Each claim has a name and is booked once at most, so what is paid twice is not explained.
class Ledger {
 public:
  struct Claim {
    std::string name;
    std::vector<Holdings> amounts;  // one of them
    bool isOwed = false;            // else only offered
  };

  explicit Ledger(Holdings start = {}) : booked(std::move(start)) {}

  // What the player may take or leave. Both replace an open claim of the name, and do nothing when that has been booked.
  void Offer(const std::string& name, std::vector<Holdings> amounts);
  void Owe(const std::string& name, Holdings amount);
  // The player has claimed what is offered under this name, and is owed it unless it may be nothing.
  void Demand(const std::string& name);
  // Takes back the offers whose names begin like this.
  void Withdraw(std::string_view prefix);
  // Offers all that is booked for a match that was lost.
  void OfferBack(const std::string& match);
  // What was paid under this name may come back, and can then be paid again.
  void OfferReturnOf(const std::string& name);
  bool IsBooked(const std::string& name) const { return bookedClaims.contains(name); }

  // The fewest open claims that lead to what the player has now. None when no claims do.
  std::optional<std::vector<Claim>> Explain(const Holdings& actual) const;
  // Books what has been explained.
  void Book(const std::vector<Claim>& claims);
  const Holdings& Booked() const { return booked; }
  const std::vector<Claim>& Open() const { return open; }

 private:
  void Put(Claim claim);
  bool Choose(const Holdings& rest, size_t from, int most, std::vector<Claim>& chosen) const;

  Holdings booked;
  std::vector<Claim> open;
  std::map<std::string, Holdings> bookedClaims;
};

}  // namespace ludo
