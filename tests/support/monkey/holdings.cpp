/*
 * Turns player records, rewards and named amounts into one kind of sum that can be added,
 * subtracted and compared. The constructors and the other `Add` overloads end in `Add(what,
 * amount)`, which keeps zero amounts out of the map; equality and `IsEmpty` depend on that.
 * Amounts may be negative, so a difference can also describe a payment.
 */
#include "support/monkey/holdings.h"

#include <cmath>
#include <utility>

#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/rewards.h"
#include "support/game_stage.h"

namespace ludo {

// The number of shards that make the item.
static int ShardsOf(const std::string& itemId) {
  // A key counts 0 shards, as does an item that the packaged configuration lacks.
  for (const auto& item : GameStage::PackagedConfig().CollectionItems)
    if (item->Id == itemId) return item->ItemType == static_cast<int>(CollectionItemType::Key) ? 0 : item->ShardsAmountToAcquire;
  return 0;
}

// Spaces and other characters are skipped, so "1 200" gives 1200. In "1.2k" the point sets `unit`
// to 0.1, the 2 adds 0.2, and the k multiplies 1.2 by 1000. A text without digits gives 0.
int NumberIn(const std::string& text) {
  double number = 0, unit = 0;
  for (char c : text) {
    if (c >= '0' && c <= '9') number = unit > 0 ? number + (c - '0') * std::exchange(unit, unit / 10) : number * 10 + (c - '0');
    if (c == '.') unit = 0.1;
    if (c == 'k') number *= 1000;
  }
  // Rounds, because decimal fractions are inexact in a double and a plain cast could cut off
  // nearly 1.
  return static_cast<int>(std::lround(number));
}

Holdings::Holdings(const UserDataModel& user) {
  Add(Coins, user.Coins);
  Add(Gems, user.Gems);
  Add(Exp, user.Exp);
  for (const auto* entries : {&user.UserKeyDataModels, &user.UserDiceDataModels, &user.UserTokenDataModels, &user.UserEmojiDataModels})
    for (const auto& entry : *entries) {
      const bool isMade = entry->State == static_cast<int>(CollectionItemState::Acquired);
      // With 10 shards to acquire and a `Count` of 3, this adds 3 before the item is made and 13
      // afterwards.
      Add(*entry->CollectionItemDataId, entry->Count + (isMade ? ShardsOf(*entry->CollectionItemDataId) : 0));
    }
}

Holdings::Holdings(const DataList<RewardData>& rewards) {
  for (const auto& reward : rewards) Add(*reward, reward->rewardValue);
}

Holdings::Holdings(const ludo::Amounts& given) {
  for (const auto& [what, amount] : given)
    if (const auto type = EnumFromName<RewardType>(what))
      Add(*type, amount);
    else
      Add(what, amount);
}

void Holdings::Add(const std::string& what, int amount) {
  // The test for 0 comes first because `amounts[what]` would insert an entry. Adding 5 and then -5
  // leaves none.
  if (amount != 0 && (amounts[what] += amount) == 0) amounts.erase(what);
}

void Holdings::Add(RewardType type, int amount) {
  if (type == RewardType::Coin) Add(Coins, amount);
  if (type == RewardType::Gem) Add(Gems, amount);
  if (type == RewardType::Exp) Add(Exp, amount);
}

void Holdings::Add(const RewardData& reward, int amount) {
  // An item without a loaded description is still counted, under its unknown id.
  if (reward.rewardType == RewardType::Collection)
    Add(reward.collectionItem ? reward.collectionItem->id : reward.unknownItemId, amount);
  else
    Add(reward.rewardType, amount);
}

Holdings Holdings::Gained() const {
  Holdings gained = *this;
  std::erase_if(gained.amounts, [](const auto& entry) { return entry.second < 0; });
  return gained;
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
