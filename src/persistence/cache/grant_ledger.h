#pragma once

#include <functional>
#include <string>

namespace ludo {

// Remembers on the device which purchases the player has got, so that none is given twice when the store delivers it again. The entry
// reaches the disk together with all that giving the purchase changes, so an app that is killed has both or neither. While the disk is
// full, nothing is given: the purchase waits.
class GrantLedger {
 public:
  static std::string Purchase(const std::string& transactionId) { return "purchase/" + transactionId; }
  static bool Has(const std::string& entry);
  // Whether the entry exists and has reached the disk. Only then may the store be told that the purchase is complete.
  static bool IsSafe(const std::string& entry);
  // Stores the entry and calls `give`, unless the entry exists already or the disk is full. Returns whether `give` was called.
  static bool GrantOnce(const std::string& entry, const std::function<void()>& give);
};

}  // namespace ludo
