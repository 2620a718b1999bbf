#pragma once

#include <map>
#include <string>

#include "data/models/journal.h"
#include "data/records/data.h"

namespace ludo {

struct RewardData;
struct UserData;
struct UserDataModel;
enum class RewardType;

// As a screen writes it: "1 200", "1.2k".
int NumberIn(const std::string& text);

// Coins, gems, experience, keys, shards and the items made of them, as somebody has them, is owed them or owes them.
class Holdings {
 public:
  static constexpr const char *Coins = "coins", *Gems = "gems", *Exp = "exp";
  static bool IsItem(const std::string& what) { return what != Coins && what != Gems && what != Exp; }

  Holdings() = default;
  Holdings(const std::string& what, int amount) { Add(what, amount); }
  explicit Holdings(const UserData& user);
  explicit Holdings(const UserDataModel& user);
  explicit Holdings(const DataList<RewardData>& rewards);
  // The sums above 0.
  static Holdings Of(const Gains& gains);
  Holdings Named(const std::string& prefix) const;
  // The amounts whose names begin like this, without that.
  Holdings Part(const std::string& prefix) const;
  // The name under which an item counts once it has been made of its shards.
  static std::string Whole(const std::string& itemId) { return "whole " + itemId; }

  void Add(const std::string& what, int amount);
  // Points of a race are nobody's property, and are left out.
  void Add(RewardType type, int amount);
  void Add(const RewardData& reward, int amount);

  int operator[](const std::string& what) const;
  Holdings operator+(const Holdings& other) const;
  Holdings operator-(const Holdings& other) const;
  bool operator==(const Holdings&) const = default;
  const std::map<std::string, int>& Amounts() const { return amounts; }
  bool IsEmpty() const { return amounts.empty(); }
  std::string ToString() const;

 private:
  std::map<std::string, int> amounts;  // none is 0
};

}  // namespace ludo
