/*
 * Builds rewards, chests, shop packs and daily gifts from configuration models, and turns lists of
 * rewards into sums by name and back. A reward points to a collectible of the configuration, or
 * keeps just the id when the configuration lacks it. A chest gets its fixed rewards and its
 * candidates in Init; a later call of InitCollectionItemsRewards draws the additional ones, and
 * GetRewardsData joins both. Pictures are requested while records are filled, so the configured
 * items have to be there before rewards that refer to them.
 */
#include "data/records/rewards.h"

#include "core/util/range.h"
#include "data/asset_manager.h"
#include "data/enums/items.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/models/service_models.h"
#include "data/records/building.h"
#include "platform/base/random.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(RewardData, Data) { return {FIELD(rewardType), FIELD(collectionItem), FIELD(icon), FIELD(bagIcon), FIELD(rewardValue)}; }

LUDO_FIELDS(LeaderboardRewardData, RewardData) { return {FIELD(objectiveType)}; }

LUDO_FIELDS(LeaderBoardGameBoardRewardData, RewardData) { return {FIELD(objectiveType)}; }

// additionalRewards isn't listed: it holds the result of a draw and doesn't come from the chest's
// model.
LUDO_FIELDS(ChestData, Data) {
  return {FIELD(chestRarity),
          FIELD(price),
          FIELD(displayName),
          FIELD(chestOpenImageUrl),
          FIELD(chestClosedImageUrl),
          FIELD(isChestOpenImageEmbedded),
          FIELD(isChestClosedImageEmbedded),
          FIELD(fixedRewards),
          FIELD(possibleRewardsMinCount),
          FIELD(possibleRewardsMaxCount),
          FIELD(possibleRewardsMinValue),
          FIELD(possibleRewardsMaxValue),
          FIELD(possibleCollectionItems),
          FIELD(visibleInShop)};
}

LUDO_FIELDS(ChestVideoRewardData, Data) {
  return {FIELD(rewardType), FIELD(goldRewardPercentage), FIELD(gemRewardAmount), FIELD(weight), FIELD(collectionRewardType)};
}

LUDO_FIELDS(ChestVideoRewardSettingsData, Data) { return {FIELD(adRewardMatchesRequired), FIELD(chestVideoRewardsData)}; }

LUDO_FIELDS(CurrencyData, Data) { return {}; }

LUDO_FIELDS(DailyGiftData, Data) { return {}; }

// A collectible counts under its item's id, or under unknownItemId when there is no item, so its
// amount isn't lost. Other types count under the name of the enum value, which OfAmounts can read
// back.
std::string RewardData::AmountName() const {
  if (rewardType == RewardType::Collection) return collectionItem ? collectionItem->id : unknownItemId;
  return rewardType == RewardType::EventCurrency ? "" : EnumName(rewardType);
}

// Rewards with the same name are added up: two of one type with 50 and 20 become a single entry of
// 70. Rewards without a name are left out.
OrderedMap<std::string, int> RewardData::AmountsOf(const DataList<RewardData>& rewards) {
  OrderedMap<std::string, int> amounts;
  for (const auto& reward : rewards)
    if (const std::string name = reward->AmountName(); !name.empty()) amounts[name] += reward->rewardValue;
  return amounts;
}

// The way back from AmountsOf, with one reward for each name. A name is tried as a RewardType
// first and as an item id second, so an item whose id equals the name of a type would be taken for
// that type.
DataList<RewardData> RewardData::OfAmounts(const OrderedMap<std::string, int>& amounts) {
  DataList<RewardData> rewards;
  for (const auto& [name, amount] : amounts) {
    RewardData& reward = *rewards.emplace_back(std::make_shared<RewardData>());
    if (const auto type = EnumFromName<RewardType>(name)) {
      reward.Init(*type, amount);
    } else if (const auto item = FindConfiguredItem(name)) {
      reward.Init(item, amount);
    } else {
      // The name is neither a type nor a configured item. Kept as unknownItemId, it comes out of
      // AmountName unchanged, and the amount survives another trip through AmountsOf.
      reward.Init(RewardType::Collection, amount);
      reward.unknownItemId = name;
    }
  }
  return rewards;
}

void RewardData::Init(RewardType type, int value) {
  rewardType = type;
  rewardValue = value;
  // Without an AssetManager the type and value are still set, and both pictures stay as they were.
  if (AssetManager* assets = AssetManager::Instance()) {
    icon = assets->RewardIcons().Get(type);
    bagIcon = assets->BagRewardIcons().Get(type);
  }
}

// The item must not be null, as its picture is read at once. That picture serves until LoadImage
// brings the one from the item's URL.
void RewardData::Init(const std::shared_ptr<CollectionItemData>& item, int value) {
  collectionItem = item;
  rewardType = RewardType::Collection;
  rewardValue = value;
  icon = item->icon;
  LoadImage(*this, &RewardData::icon, item->ImageUrl, item->IsEmbedded);
}

// Takes over the same item and picture objects, not copies of them. bagIcon and the inherited id
// keep the values they have in this record.
void RewardData::Init(const RewardData& other) {
  rewardType = other.rewardType;
  collectionItem = other.collectionItem;
  unknownItemId = other.unknownItemId;
  icon = other.icon;
  rewardValue = other.rewardValue;
}

// The item id decides where the picture comes from: without one it is the model's own IconUrl,
// with one it is the image of the configured item. The type is taken from the model in both cases.
void RewardData::Init(const RewardDataModel& model) {
  rewardType = static_cast<RewardType>(model.RewardType);
  rewardValue = model.RewardValue;
  std::string itemId = Text(model.CollectionItemId);
  if (itemId.empty()) {
    LoadImage(*this, &RewardData::icon, Text(model.IconUrl));
    return;
  }
  collectionItem = FindConfiguredItem(itemId);
  if (collectionItem)
    LoadImage(*this, &RewardData::icon, collectionItem->ImageUrl, collectionItem->IsEmbedded);
  else
    unknownItemId = itemId;
}

// The copy is pointed at the item that the configuration holds under the same type and id, so that
// it doesn't keep a separate item object.
std::shared_ptr<Data> RewardData::Clone() const {
  auto copy = std::static_pointer_cast<RewardData>(Data::Clone());
  if (collectionItem) copy->collectionItem = FindConfiguredItem(collectionItem->type, collectionItem->id);
  return copy;
}

void LeaderboardRewardData::Init(RewardType type, int value, EObjectiveType objective) {
  RewardData::Init(type, value);
  objectiveType = objective;
}

void LeaderBoardGameBoardRewardData::Init(RewardType type, int value, EObjectiveType objective) {
  RewardData::Init(type, value);
  objectiveType = objective;
}

void ChestData::Init(const ChestDataModel& model) {
  id = Text(model.Id);
  displayName = Text(model.DisplayName);
  chestClosedImageUrl = Text(model.ChestClosedImageUrl);
  chestOpenImageUrl = Text(model.ChestOpenImageUrl);
  possibleRewardsMinCount = model.PossibleRewardsMinCount;
  possibleRewardsMaxCount = model.PossibleRewardsMaxCount;
  possibleRewardsMinValue = model.PossibleRewardsMinValue;
  possibleRewardsMaxValue = model.PossibleRewardsMaxValue;
  chestRarity = static_cast<Rarity>(model.Rarity);
  price = model.Price;
  visibleInShop = model.VisibleInShop;
  possibleCollectionItems = FindItems(model.PossibleItems);
  fixedRewards = MakeRecords<RewardData>(model.FixedRewards);
  isChestOpenImageEmbedded = model.IsChestOpenImageEmbedded;
  isChestClosedImageEmbedded = model.IsChestClosedImageEmbedded;
  // Both pictures are requested now, ahead of the time when the chest is shown.
  PreloadImage(chestOpenImageUrl, isChestOpenImageEmbedded);
  PreloadImage(chestClosedImageUrl, isChestClosedImageEmbedded);
}

// Draws without repetition: `items` is this method's own copy, and each drawn item is erased from
// it, so the caller's list stays whole. An earlier draw is discarded first. An empty list gives no
// rewards.
void ChestData::InitCollectionItemsRewards(DataList<CollectionItemData> items) {
  additionalRewards.clear();
  int size = static_cast<int>(items.size());
  // Neither limit may exceed the number of items. With limits of 2 and 4 and three items, the
  // range is 2 to 3. Random::Int leaves out its upper bound, hence the + 1 below: Int(2, 4) gives
  // 2 or 3.
  Range counts(std::min(possibleRewardsMinCount, size), std::min(possibleRewardsMaxCount, size));
  Range amounts(possibleRewardsMinValue, possibleRewardsMaxValue);
  for (int count = Random::Int(counts.Start, counts.End + 1); count > 0 && !items.empty(); count--) {
    int index = Random::Int(0, static_cast<int>(items.size()));
    auto item = items[static_cast<size_t>(index)];
    // Rewards drawn before the null entry stay in the list.
    if (!item) return;
    auto reward = std::make_shared<RewardData>();
    reward->Init(item, Random::Int(amounts.Start, amounts.End + 1));
    additionalRewards.push_back(reward);
    items.erase(items.begin() + index);
  }
}

// As the lists are separate, a new draw in the copy leaves the drawn rewards of this chest alone.
std::shared_ptr<ChestData> ChestData::Duplicate() const { return std::make_shared<ChestData>(*this); }

// Unlike Duplicate, this looks up each fixed reward by id in the configuration. A reward that
// isn't found there is missing from the copy.
std::shared_ptr<Data> ChestData::Clone() const {
  auto copy = std::static_pointer_cast<ChestData>(Data::Clone());
  copy->fixedRewards.clear();
  for (const auto& reward : fixedRewards)
    if (auto found = FindConfigured(&ConfigData::rewardsData, reward->id)) copy->fixedRewards.push_back(found);
  return copy;
}

// The result shares the reward objects with the chests, so a change to one shows in both. No chest
// may be null.
DataList<RewardData> ChestData::GetRewardsData(const DataList<ChestData>& chests) {
  DataList<RewardData> rewards;
  for (const auto& chest : chests) {
    rewards.insert(rewards.end(), chest->fixedRewards.begin(), chest->fixedRewards.end());
    rewards.insert(rewards.end(), chest->additionalRewards.begin(), chest->additionalRewards.end());
  }
  return rewards;
}

void ChestVideoRewardData::Init(const ChestVideoRewardDataModel& model) {
  rewardType = model.RewardType;
  goldRewardPercentage = model.GoldRewardCostPercentage;
  gemRewardAmount = model.GemAmount;
  weight = model.Weight;
  collectionRewardType = model.CollectionRewardType;
}

void ChestVideoRewardSettingsData::Init(const ChestVideoRewardSettingsDataModel& model) {
  adRewardMatchesRequired = model.AdRewardMatchesRequired;
  chestVideoRewardsData = MakeRecords<ChestVideoRewardData>(model.ChestVideoRewards);
}

// localizedPrice starts as the configured price, and CurrencyIso stays empty until
// SetLocalizedPrice sets both together.
CurrencyData::CurrencyData(const CurrencyDataModel& model)
    : type(static_cast<RewardType>(model.Type)),
      value(model.Value),
      iconUrl(Text(model.IconUrl)),
      isRewardIconEmbedded(model.IsRewardIconEmbedded),
      discountType(Text(model.DiscountType)),
      discountValue(model.DiscountValue),
      productId(Text(model.ProductId)),
      Price(model.Price),
      localizedPrice(model.Price) {}

void CurrencyData::SetLocalizedPrice(float price, const std::string& currencyIso) {
  localizedPrice = price;
  CurrencyIso = currencyIso;
}

DailyGiftData::DailyGiftData(const DailyGiftDataModel& model)
    : type(model.Type),
      rewardAmount(model.RewardAmount),
      userLevel(model.UserLevel),
      iconUrl(Text(model.IconUrl)),
      isIconEmbedded(model.IsIconEmbedded) {
  // id belongs to the base Data, so it can't stand in the initializer list above.
  id = Text(model.Id);
  PreloadImage(iconUrl, isIconEmbedded);
}

// icon is written after the wait, so this record has to outlive the task. If the task throws, icon
// keeps its former value.
Task<> DailyGiftData::InitImage(Task<SpritePtr> task) { icon = co_await task; }

}  // namespace ludo
