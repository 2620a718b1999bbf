#pragma once

#include <array>
#include <ostream>
#include <tuple>

#include "data/models/user_models.h"
#include "data/records/user_profile.h"

namespace ludo {

// The packaged race runs from Monday for six days, and its prize waits for one more. In microseconds since 1970.
inline constexpr int64_t Tuesday = 1'767'657'600'000'000;

// What a player owns on one device.
struct Purse {
  int coins = 0, gems = 0, exp = 0, level = 0;
  int64_t raceEnd = 0, paidRace = 0;  // of a race that is won, and whose prize hasn't come yet; of the last one that has been paid
  int prizeCoins = 0, prizeGems = 0;  // of the race that is won
  int points = 0, pointsWon = 0, latePoints = 0;  // in that race: all, those won here, and those from elsewhere
  std::array<int, 3> won{}, late{};  // of the coins, gems and exp: what matches and money have brought here, and what came from elsewhere

  static Purse Of(const UserProfile& user) { return {user.coins, user.gems, user.exp, user.level}; }
  static Purse Of(const UserDataModel& user) { return {user.Coins, user.Gems, user.Exp, user.Level}; }
  bool operator==(const Purse& other) const {
    return std::tie(coins, gems, exp, level) == std::tie(other.coins, other.gems, other.exp, other.level);
  }
  friend std::ostream& operator<<(std::ostream& out, const Purse& purse) {
    return out << purse.coins << " coins, " << purse.gems << " gems, " << purse.exp << " exp, level " << purse.level;
  }
};

}  // namespace ludo
