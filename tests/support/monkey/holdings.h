#pragma once

#include <map>
#include <string>

#include "data/models/journal.h"
#include "data/records/data.h"

namespace ludo {

struct RewardData;
struct UserDataModel;
enum class RewardType;

// Reads a number as the screens write it: "1 200", "1.2k".
int NumberIn(const std::string& text);

// Coins, gems, experience, keys, shards and race points that a player has, gets or pays.
class Holdings {
 public:
  static constexpr const char *Coins = "coins", *Gems = "gems", *Exp = "exp";
  static bool IsItem(const std::string& what) { return what != Coins && what != Gems && what != Exp; }

  Holdings() = default;
  Holdings(const std::string& what, int amount) { Add(what, amount); }
  // An item counts as the shards that it is made of. Races are left out.
  explicit Holdings(const UserDataModel& user);
  explicit Holdings(const DataList<RewardData>& rewards);
  explicit Holdings(const ludo::Amounts& given);

  void Add(const std::string& what, int amount);
  // Race points are left out, because they belong to one race only.
  void Add(RewardType type, int amount);
  void Add(const RewardData& reward, int amount);
  // Without the amounts below 0.
  Holdings Gained() const;

  int operator[](const std::string& what) const;
  Holdings operator+(const Holdings& other) const;
  Holdings operator-(const Holdings& other) const;
  bool operator==(const Holdings&) const = default;
  const std::map<std::string, int>& Amounts() const { return amounts; }
  bool IsEmpty() const { return amounts.empty(); }
  std::string ToString() const;

 private:
  std::map<std::string, int> amounts;  // never contains an amount of 0
};

}  // namespace ludo
