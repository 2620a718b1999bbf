#pragma once

#include "data/records/collection_items.h"

namespace ludo {

struct ChestDataModel;
struct ChestVideoRewardDataModel;
struct ChestVideoRewardSettingsDataModel;
struct CurrencyDataModel;
struct DailyGiftDataModel;
struct RewardDataModel;
enum class EObjectiveType;
enum class Rarity;
enum class RewardType;

// One reward: an amount of a currency, of experience or of a collectible. Its pictures may come later than the reward.
struct RewardData : Data {
  LUDO_RECORD(RewardData)
  RewardType rewardType{};
  std::shared_ptr<CollectionItemData> collectionItem;  // only for rewards of the type Collection
  std::string unknownItemId;                           // the id of a collectible that the configuration lacks
  SpritePtr icon;
  SpritePtr bagIcon;  // the picture in a bag of rewards; only rewards that were made from a RewardType have one
  int rewardValue = 0;

  void Init(RewardType type, int value);
  void Init(const std::shared_ptr<CollectionItemData>& item, int value);
  void Init(const RewardData& other);
  void Init(const RewardDataModel& model);
  std::shared_ptr<Data> Clone() const override;
  // The name by which `Amounts` count this reward: that of its type, or the id of its item. Empty for points of a race, which only the race
  // counts.
  std::string AmountName() const;
  static OrderedMap<std::string, int> AmountsOf(const DataList<RewardData>& rewards);
  static DataList<RewardData> OfAmounts(const OrderedMap<std::string, int>& amounts);
};

// The reward of a leaderboard objective.
struct LeaderboardRewardData : RewardData {
  LUDO_RECORD(LeaderboardRewardData)
  EObjectiveType objectiveType{};

  using RewardData::Init;
  void Init(RewardType type, int value, EObjectiveType objective);
};

// The reward of one objective item picked up on the board.
struct LeaderBoardGameBoardRewardData : RewardData {
  LUDO_RECORD(LeaderBoardGameBoardRewardData)
  EObjectiveType objectiveType{};

  using RewardData::Init;
  void Init(RewardType type, int value, EObjectiveType objective);
};

// A chest: rewards that it always gives, and collectibles of which it gives a few, drawn anew for each match.
struct ChestData : Data {
  LUDO_RECORD(ChestData)
  Rarity chestRarity{};
  int price = 0;  // in gems, in the shop
  std::string displayName, chestOpenImageUrl, chestClosedImageUrl;
  bool isChestOpenImageEmbedded = false, isChestClosedImageEmbedded = false;
  DataList<RewardData> fixedRewards;
  int possibleRewardsMinCount = 0, possibleRewardsMaxCount = 0;  // how many collectibles are drawn
  int possibleRewardsMinValue = 0, possibleRewardsMaxValue = 0;  // how many pieces there are of each drawn collectible
  DataList<CollectionItemData> possibleCollectionItems;          // null for an unknown id; a draw that meets it stops
  bool visibleInShop = false;
  DataList<RewardData> additionalRewards;  // the collectibles that were drawn

  void Init(const ChestDataModel& model);
  // Draws `additionalRewards` out of `items`.
  void InitCollectionItemsRewards(DataList<CollectionItemData> items);
  // A copy of this chest. The copy has lists of its own, but they hold the same reward objects.
  std::shared_ptr<ChestData> Duplicate() const;
  std::shared_ptr<Data> Clone() const override;
  // The fixed and then the drawn rewards of each chest.
  static DataList<RewardData> GetRewardsData(const DataList<ChestData>& chests);
};

// One possible bonus for watching a video when a chest opens after a match.
struct ChestVideoRewardData : Data {
  LUDO_RECORD(ChestVideoRewardData)
  RewardType rewardType{};
  int goldRewardPercentage = 0;  // the bonus in coins, in percent of the city's entry fee
  int gemRewardAmount = 0;
  int weight = 0;
  CollectionItemType collectionRewardType{};

  void Init(const ChestVideoRewardDataModel& model);
};

struct ChestVideoRewardSettingsData : Data {
  LUDO_RECORD(ChestVideoRewardSettingsData)
  int adRewardMatchesRequired = 0;  // how many matches the player must finish before the bonus is offered
  DataList<ChestVideoRewardData> chestVideoRewardsData;

  void Init(const ChestVideoRewardSettingsDataModel& model);
};

// A pack of the shop that is paid with money.
struct CurrencyData : Data {
  LUDO_RECORD(CurrencyData)
  RewardType type{};
  int value = 0;
  std::string iconUrl;
  SpritePtr icon;
  bool isRewardIconEmbedded = false;
  std::string discountType;
  int discountValue = 0;
  std::string productId;
  float Price = 0;
  float localizedPrice = 0;  // the price that the store asks, in the currency CurrencyIso
  std::string CurrencyIso;

  CurrencyData() = default;
  explicit CurrencyData(const CurrencyDataModel& model);
  void SetLocalizedPrice(float price, const std::string& currencyIso);
};

// The daily gift of a player level.
struct DailyGiftData : Data {
  LUDO_RECORD(DailyGiftData)
  RewardType type{};
  int rewardAmount = 0, userLevel = 0;
  std::string iconUrl;
  bool isIconEmbedded = false;
  SpritePtr icon;

  DailyGiftData() = default;
  explicit DailyGiftData(const DailyGiftDataModel& model);
  // Waits for `task` and keeps the picture that it returns. Throws when the task fails.
  Task<> InitImage(Task<SpritePtr> task);
};

// What a rank of a race gives.
struct ChestRewardByRankData {
  bool IsRank = false;  // true: `Rank` is one exact rank; false: it is a percentage, for the best players of the race
  int Rank = 0;
  std::string ImageChest;  // empty: the chest's animation is shown
  DataList<RewardData> Rewards;
};

}  // namespace ludo
