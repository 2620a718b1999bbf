#pragma once

#include "data/models/data_model.h"

namespace ludo {

struct SkinLayerModel;
struct ItemModel;
struct UnlockKeyModel;
struct GameBoardDataModel;
struct BoardPartModel;
struct ChestDataModel;
struct RewardDataModel;
enum class CollectionItemType;
enum class Rarity;
enum class RewardType;

// A collectible: a key, a dice, a token or an emoji.
struct CollectionItemModel : DataModel {
  LUDO_RECORD(CollectionItemModel)
  MaybeText ItemName, Description, ImageUrl;
  int Rarity = 0;
  int ItemType = 0;  // CollectionItemType number
  MaybeText UnlockesAtRoomId;
  bool UnlocksInSpecialEvent = false;
  int ShardsAmountToAcquire = 0;
  RecordList<SkinLayerModel> SkinLayers;
  bool IsEmbedded = false;
  int Order = 0;
};

// One picture of a dice or token skin.
struct SkinLayerModel : DataModel {
  LUDO_RECORD(SkinLayerModel)
  MaybeText ImageUrl;
  MaybeText GradientColor;  // hex digits without the "#"
  MaybeText ColorId;
};

// The collectible of one type that every player owns from the start. In JSON, "_id" is the id of the collectible.
struct DefaultCollectionItemsDataModel : DataModel {
  LUDO_RECORD(DefaultCollectionItemsDataModel)
  MaybeText CollectionItemId;
  int CollectionItemType = 0;
};

// The colour of one rarity.
struct RarityColorDataModel : DataModel {
  LUDO_RECORD(RarityColorDataModel)
  int Rarity = 0;
  MaybeText Color;  // hex digits without the "#"
};

// A city.
struct RoomDataModel : DataModel {
  LUDO_RECORD(RoomDataModel)
  MaybeText RoomName, RoomDisplayName, ImageUrl, IconSmallUrl, LockedImageUrl;
  RecordList<ItemModel> PossibleItems;
  int MinEntryFee = 0;
  RecordList<UnlockKeyModel> UnlockKeys;
  MaybeText ThemeColorPassiveHex;  // hex digits without the "#"
  MaybeText ThemeColorActiveHex;   // hex digits without the "#"
  MaybeText RoomGroupId;
  MaybeText UnlockRewardId;  // nothing reads it; `UnlockRewardChest` is the reward
  std::shared_ptr<ChestDataModel> UnlockRewardChest;
  MaybeList<std::string> PlayerModeGameModeIds;
  MaybeText PlayerModeGameModeIdsJson;
  bool IsImageEmbedded = false;
  std::shared_ptr<GameBoardDataModel> Board;
  int Order = 0;
};

// A group of cities.
struct RoomGroupDataModel : DataModel {
  LUDO_RECORD(RoomGroupDataModel)
  MaybeText RoomGroupName, RoomGroupDisplayName;
  int EstimatedStartTime = 0, BotCountdownTime = 0;
};

// A collectible that a city or a chest can give. The member Id is the id of the collectible. It hides DataModel::Id, by which parents and
// children are linked.
struct ItemModel : DataModel {
  LUDO_RECORD(ItemModel)
  MaybeText Id;
  int ItemType = 0;  // CollectionItemType number
};

// A key that a city costs, and how many of it.
struct UnlockKeyModel : DataModel {
  LUDO_RECORD(UnlockKeyModel)
  MaybeText KeyId;
  int Count = 0;
};

// The look of a city's board.
struct GameBoardDataModel : DataModel {
  LUDO_RECORD(GameBoardDataModel)
  MaybeText BoardName, BackgroundTexture;
  RecordList<BoardPartModel> BoardParts;
};

// The decoration of one quarter of a board.
struct BoardPartModel : DataModel {
  LUDO_RECORD(BoardPartModel)
  int BoardPartPositionType = 0;
  MaybeText DecorationImageUrl;
  bool IsEmbedded = false;
};

// A chest of the shop, of a city or of a level.
struct ChestDataModel : DataModel {
  LUDO_RECORD(ChestDataModel)
  MaybeText DisplayName, ChestOpenImageUrl, ChestClosedImageUrl;
  RecordList<RewardDataModel> FixedRewards;
  RecordList<ItemModel> PossibleItems;
  int PossibleRewardsMinCount = 0, PossibleRewardsMaxCount = 0, PossibleRewardsMinValue = 0, PossibleRewardsMaxValue = 0, Price = 0,
      Rarity = 0;
  bool VisibleInShop = false;
  RecordList<RewardDataModel> AdditionalRewards;
  bool IsChestOpenImageEmbedded = false, IsChestClosedImageEmbedded = false;
  bool IsMainChest = false;  // marks the rows of ConfigDataModel::Chests in the cache's table of chests
};

// One reward of a chest or of a race's rank.
struct RewardDataModel : DataModel {
  LUDO_RECORD(RewardDataModel)
  int ChestId = 0, RewardType = 0;
  MaybeText CollectionItemId, IconUrl;
  int RewardValue = 0;
  bool IsFixedReward = false;       // marks the rows of `FixedRewards` in the cache's table of rewards
  bool IsAdditionalReward = false;  // marks the rows of `AdditionalRewards` in the cache's table of rewards
};

// A reward of the social, referral and friend gift settings.
struct RewardModel : DataModel {
  LUDO_RECORD(RewardModel)
  RewardType Type{};
  int Amount = 0;
  MaybeText Icon;
};

// One player level: the experience that it takes, and the chests that it gives.
struct LevelUpDataModel : DataModel {
  LUDO_RECORD(LevelUpDataModel)
  int Level = 0, Exp = 0;
  RecordList<ChestDataModel> Chests;
};

// A currency pack of the shop.
struct CurrencyDataModel : DataModel {
  LUDO_RECORD(CurrencyDataModel)
  MaybeText ProductId;
  int Type = 0;  // RewardType number
  int Value = 0;
  MaybeText IconUrl;
  int DiscountValue = 0;
  MaybeText DiscountType;
  float Price = 0;
  bool IsRewardIconEmbedded = false;
};

// The daily gift of a player level.
struct DailyGiftDataModel : DataModel {
  LUDO_RECORD(DailyGiftDataModel)
  RewardType Type{};
  MaybeText IconUrl;
  int RewardAmount = 0, UserLevel = 0;
  bool IsIconEmbedded = false;
};

}  // namespace ludo
