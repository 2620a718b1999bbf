#include "support/monkey/holdings.h"

#include <cmath>
#include <utility>

#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/models/user_models.h"
#include "data/records/rewards.h"
#include "data/records/user_data.h"

namespace ludo {

int NumberIn(const std::string& text) {
  double number = 0, unit = 0;
  for (char c : text) {
    if (c >= '0' && c <= '9') number = unit > 0 ? number + (c - '0') * std::exchange(unit, unit / 10) : number * 10 + (c - '0');
    if (c == '.') unit = 0.1;
    if (c == 'k') number *= 1000;
  }
  return static_cast<int>(std::lround(number));
}

Holdings::Holdings(const UserData& user) {
  Add(Coins, user.coins);
  Add(Gems, user.gems);
  Add(Exp, user.exp);
  for (const auto& [type, entries] : user.userCollectionItems)
    for (const auto& entry : *entries) {
      const CollectionItemData& item = *entry->collectionItemData;
      Add(item.id, entry->Count());
      if (item.shardsAmountToAcquire > 0 && entry->state == CollectionItemState::Acquired && type != CollectionItemType::Key)
        Add(Whole(item.id), 1);
    }
  for (const auto* entries : {&user.unknown->UserKeyDataModels, &user.unknown->UserDiceDataModels, &user.unknown->UserTokenDataModels,
                              &user.unknown->UserEmojiDataModels})
    for (const auto& entry : *entries) Add(*entry->CollectionItemDataId, entry->Count);
}

Holdings::Holdings(const UserDataModel& user) {
  Add(Coins, user.Coins);
  Add(Gems, user.Gems);
  Add(Exp, user.Exp);
  for (const auto* entries : {&user.UserKeyDataModels, &user.UserDiceDataModels, &user.UserTokenDataModels, &user.UserEmojiDataModels})
    for (const auto& entry : *entries) Add(*entry->CollectionItemDataId, entry->Count);
}

Holdings::Holdings(const DataList<RewardData>& rewards) {
  for (const auto& reward : rewards) Add(*reward, reward->rewardValue);
}

void Holdings::Add(const std::string& what, int amount) {
  if (amount != 0 && (amounts[what] += amount) == 0) amounts.erase(what);
}

void Holdings::Add(RewardType type, int amount) {
  if (type == RewardType::Coin) Add(Coins, amount);
  if (type == RewardType::Gem) Add(Gems, amount);
  if (type == RewardType::Exp) Add(Exp, amount);
}

void Holdings::Add(const RewardData& reward, int amount) {
  if (reward.rewardType == RewardType::Collection)
    Add(reward.collectionItem ? reward.collectionItem->id : reward.unknownItemId, amount);
  else
    Add(reward.rewardType, amount);
}

Holdings Holdings::Of(const Gains& gains) {
  Holdings sum;
  for (const auto& gain : gains)
    for (const auto& [what, amount] : gain->What) {
      const auto type = EnumFromName<RewardType>(what);
      if (type) sum.Add(*type, amount);
      if (!type && !what.starts_with(GainModel::Race)) sum.Add(what, amount);
    }
  std::erase_if(sum.amounts, [](const auto& entry) { return entry.second < 0; });
  return sum;
}

Holdings Holdings::Named(const std::string& prefix) const {
  Holdings named;
  for (const auto& [what, amount] : amounts) named.Add(prefix + what, amount);
  return named;
}

Holdings Holdings::Part(const std::string& prefix) const {
  Holdings part;
  for (const auto& [what, amount] : amounts)
    if (what.starts_with(prefix)) part.Add(what.substr(prefix.size()), amount);
  return part;
}

int Holdings::operator[](const std::string& what) const {
  const auto found = amounts.find(what);
  return found == amounts.end() ? 0 : found->second;
}

Holdings Holdings::operator+(const Holdings& other) const {
  Holdings sum = *this;
  for (const auto& [what, amount] : other.amounts) sum.Add(what, amount);
  return sum;
}

Holdings Holdings::operator-(const Holdings& other) const {
  Holdings rest = *this;
  for (const auto& [what, amount] : other.amounts) rest.Add(what, -amount);
  return rest;
}

std::string Holdings::ToString() const {
  std::string text;
  for (const auto& [what, amount] : amounts) text += (text.empty() ? "" : ", ") + std::to_string(amount) + " " + what;
  return text.empty() ? "nothing" : text;
}

}  // namespace ludo
