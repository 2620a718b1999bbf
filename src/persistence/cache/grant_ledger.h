#pragma once

#include <functional>
#include <string>

namespace ludo {

// Remembers on the device what has been given to the player and must not be given again, although the store or the backend may not have
// heard of it. The entry and all that the giving writes reach the disk together, so an app that is killed has both or neither. While the
// disk takes nothing, nothing is given: it stays waiting.
class GrantLedger {
 public:
  static std::string Purchase(const std::string& transactionId) { return "purchase/" + transactionId; }
  static bool Has(const std::string& entry);
  // Whether the entry is on the disk too, so that whoever would give again may forget about it.
  static bool IsSafe(const std::string& entry);
  // Calls `give` unless the entry is there or the disk is full, and tells whether it did.
  static bool GrantOnce(const std::string& entry, const std::function<void()>& give);
};

}  // namespace ludo
