#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/records/data.h"

namespace ludo {

struct IncomeKey;
struct RewardData;
struct UserData;
struct UserProfile;

// Remembers on the device what has been given to the player and must not be given again, although the store or the backend may not have
// heard of it. The entry and all that the giving writes reach the disk together, so an app that is killed has both or neither. While the
// disk takes nothing, nothing is given: it stays waiting.
class GrantLedger {
 public:
  static std::string Purchase(const std::string& transactionId) { return "purchase/" + transactionId; }
  // The player's daily gift of the server's present day.
  static std::string TodaysGift(const UserProfile& user);
  // The request that claims it from the backend.
  static std::string ClaimOfTodaysGift();
  // Whether the player has had it, on whichever device.
  static bool HasTodaysGift(const UserData& user);

  static bool Has(const std::string& entry);
  // Whether the entry is on the disk too, so that whoever would give again may forget about it.
  static bool IsSafe(const std::string& entry);
  // Calls `give` unless the entry is there or the disk is full, and tells whether it did.
  static bool GrantOnce(const std::string& entry, const std::function<void()>& give);

  // The other way round: a reward that the backend grants once and the device then gives. The player's claim is written down before the
  // request leaves, so that it can be made again when the answer never arrives.
  struct Claim {
    enum class Kind { FriendGift, Referral, FirstLogin };  // stored as numbers
    Kind kind;
    std::string subject;  // the id of the gift, the invited player or the log-in
  };
  // The id for the request, under which the backend repeats its answer. It stays the same for as long as the claim is open.
  static std::string Open(const Claim& claim);
  static std::vector<Claim> OpenClaims();
  // Whether it is of an open claim.
  static bool IsOpen(const IncomeKey& key);
  // Closes the claim and gives the player what it has brought, if anything, unless it is closed already.
  static void Settle(const Claim& claim, const DataList<RewardData>& rewards);
};

}  // namespace ludo
