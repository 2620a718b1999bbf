#pragma once

#include <array>
#include <ostream>
#include <tuple>

#include "data/models/user_models.h"
#include "data/records/user_profile.h"

namespace ludo {

// A Tuesday on which the packaged race is running, in microseconds since 1970. That race lasts six days from Monday.
inline constexpr int64_t Tuesday = 1'767'657'600'000'000;

// What a player owns on one device.
struct Purse {
  int coins = 0, gems = 0, exp = 0, level = 0;
  int64_t raceEnd = 0, paidRace = 0;              // the end of the won race whose prize hasn't come yet; the end of the last paid race
  int64_t claimEnd = 0;                           // when the prize of the won race comes by itself
  int prizeCoins = 0, prizeGems = 0;              // the prize of that race
  int points = 0, pointsWon = 0, latePoints = 0;  // points in that race: all, those won here, and those from the other device
  std::array<int, 3> won{}, late{};               // coins, gems and exp: won or bought here, and received from elsewhere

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
