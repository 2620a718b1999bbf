#pragma once

#include <functional>
#include <string>

namespace ludo {

// Remembers on the device what has been given to the player and must not be given again, although the store or the backend may not have
// heard of it. The entry and all that the giving writes are one transaction, so an app that is killed has both or neither.
class GrantLedger {
 public:
  static std::string Purchase(const std::string& transactionId) { return "purchase/" + transactionId; }
  // The player's daily gift of the server's present day.
  static std::string TodaysGift();

  static bool Has(const std::string& entry);
  // Calls `give` unless the entry is there, and tells whether it did.
  static bool GrantOnce(const std::string& entry, const std::function<void()>& give);
};

}  // namespace ludo
