/*
 * Ties the members of the content records to their JSON keys, with one table for each class. The
 * tables build on that of DataModel, which has the ids that link parents and children. Remarks on
 * a row steer other code: a picture is looked up when content is checked, and a marker names the
 * flag that tells apart rows of one class in the cache.
 */
#include "data/models/content_models.h"

#include "data/enums/rewards.h"
#include "platform/record/describe.h"

namespace ludo {

// The key "unlocksAtRoom" and its member UnlockesAtRoomId are spelt differently. The member is a
// column of the cache and the key is what JSON holds, so neither may be adapted to the other.
LUDO_FIELDS(CollectionItemModel, DataModel) {
  return {
      FIELD(ItemName, "name"),
      FIELD(Description, "description"),
      FIELD(ImageUrl, "imageUrl").Picture(),
      FIELD(Rarity, "rarity"),
      FIELD(ItemType, "itemType"),
      FIELD(UnlockesAtRoomId, "unlocksAtRoom"),
      FIELD(UnlocksInSpecialEvent, "unlocksInSpecialEvent"),
      FIELD(ShardsAmountToAcquire, "shardsAmountToAcquire"),
      FIELD(SkinLayers, "skinLayers"),
      FIELD(IsEmbedded, "isEmbedded"),
      FIELD(Order, "order"),
  };
}

LUDO_FIELDS(SkinLayerModel, DataModel) {
  return {
      FIELD(ImageUrl, "imageUrl").Picture(),
      FIELD(GradientColor, "gradientColor"),
      FIELD(ColorId, "colorId"),
  };
}

// The table of DataModel has the key "_id" too, for the record's own Id. Here it stands for the
// collectible.
LUDO_FIELDS(DefaultCollectionItemsDataModel, DataModel) {
  return {
      FIELD(CollectionItemId, "_id"),
      FIELD(CollectionItemType, "itemType"),
  };
}

LUDO_FIELDS(RarityColorDataModel, DataModel) {
  return {
      FIELD(Rarity, "rarity"),
      FIELD(Color, "color"),
  };
}

// "playerModeGameModeRewards" holds only ids here, as text; the records themselves are in the
// configuration's list of the same name. "unlockReward" is likewise an id, while
// "unlockRewardChest" holds a whole chest.
LUDO_FIELDS(RoomDataModel, DataModel) {
  return {
      FIELD(RoomName, "roomName"),
      FIELD(RoomDisplayName, "roomDisplayName"),
      FIELD(ImageUrl, "imageUrl").Picture(),
      FIELD(IconSmallUrl, "iconSmallUrl").Picture(),
      FIELD(LockedImageUrl, "lockedImageUrl").Picture(),
      FIELD(PossibleItems, "possibleItems"),
      FIELD(MinEntryFee, "minEntryFee"),
      FIELD(UnlockKeys, "unlockKeys"),
      FIELD(ThemeColorPassiveHex, "themeColorPassiveHex"),
      FIELD(ThemeColorActiveHex, "themeColorActiveHex"),
      FIELD(RoomGroupId, "roomGroupId"),
      FIELD(UnlockRewardId, "unlockReward"),
      FIELD(UnlockRewardChest, "unlockRewardChest"),
      FIELD(PlayerModeGameModeIds, "playerModeGameModeRewards"),
      FIELD(PlayerModeGameModeIdsJson),
      FIELD(IsImageEmbedded, "isImageEmbedded"),
      FIELD(Board, "board"),
      FIELD(Order, "order").NotStored(),
  };
}

LUDO_FIELDS(RoomGroupDataModel, DataModel) {
  return {
      FIELD(RoomGroupName, "name"),
      FIELD(RoomGroupDisplayName, "displayName"),
      FIELD(EstimatedStartTime, "estimatedStartTime"),
      FIELD(BotCountdownTime, "botCountdownTime"),
  };
}

// "id" goes to the Id declared in ItemModel, and "_id" to the one of DataModel, so one object can
// hold both.
LUDO_FIELDS(ItemModel, DataModel) {
  return {
      FIELD(Id, "id"),
      FIELD(ItemType, "itemType"),
  };
}

LUDO_FIELDS(UnlockKeyModel, DataModel) {
  return {
      FIELD(KeyId, "keyId"),
      FIELD(Count, "count"),
  };
}

LUDO_FIELDS(GameBoardDataModel, DataModel) {
  return {
      FIELD(BoardName, "boardName"),
      FIELD(BackgroundTexture, "backgroundTexture").Picture(),
      FIELD(BoardParts, "boardParts"),
  };
}

LUDO_FIELDS(BoardPartModel, DataModel) {
  return {
      FIELD(BoardPartPositionType, "boardPartPositionType"),
      FIELD(DecorationImageUrl, "decorationImageUrl").Picture(),
      FIELD(IsEmbedded, "isEmbedded"),
  };
}

// Both reward lists share one cache table, and each marker must be the exact name of a flag in
// RewardDataModel. A chest with two fixed rewards and one additional one gives three rows with the
// same ReferenceId: two with IsFixedReward, one with IsAdditionalReward.
LUDO_FIELDS(ChestDataModel, DataModel) {
  return {
      FIELD(DisplayName, "displayName"),
      FIELD(ChestOpenImageUrl, "chestOpenImage").Picture(),
      FIELD(ChestClosedImageUrl, "chestClosedImage").Picture(),
      FIELD(FixedRewards, "fixedRewards").Marker("IsFixedReward"),
      FIELD(PossibleItems, "possibleItems"),
      FIELD(PossibleRewardsMinCount, "possibleRewardsMinCount"),
      FIELD(PossibleRewardsMaxCount, "possibleRewardsMaxCount"),
      FIELD(PossibleRewardsMinValue, "possibleRewardsMinValue"),
      FIELD(PossibleRewardsMaxValue, "possibleRewardsMaxValue"),
      FIELD(Price, "price"),
      FIELD(Rarity, "rarity"),
      FIELD(VisibleInShop, "visibleInShop"),
      FIELD(AdditionalRewards, "additionalRewards").Marker("IsAdditionalReward"),
      FIELD(IsChestOpenImageEmbedded, "isChestOpenImageEmbedded"),
      FIELD(IsChestClosedImageEmbedded, "isChestClosedImageEmbedded"),
      FIELD(IsMainChest),
  };
}

// The two flags without keys are those that the markers of ChestDataModel name, so renaming one
// means changing its marker as well.
LUDO_FIELDS(RewardDataModel, DataModel) {
  return {
      FIELD(ChestId).NotInJson(),          FIELD(RewardType, "rewardType"),   FIELD(CollectionItemId, "collectionItemId"),
      FIELD(IconUrl, "iconUrl").Picture(), FIELD(RewardValue, "rewardValue"), FIELD(IsFixedReward),
      FIELD(IsAdditionalReward),
  };
}

// Amount and picture have other keys than in RewardDataModel, which uses "rewardValue" and
// "iconUrl". JSON written for one doesn't fit the other.
LUDO_FIELDS(RewardModel, DataModel) {
  return {
      FIELD(Type, "rewardType"),
      FIELD(Amount, "rewardAmount"),
      FIELD(Icon, "rewardIcon").Picture(),
  };
}

// These chests are of the same class as those of the configuration itself and share their cache
// table, where IsMainChest keeps them apart.
LUDO_FIELDS(LevelUpDataModel, DataModel) {
  return {
      FIELD(Level, "level"),
      FIELD(Exp, "exp"),
      FIELD(Chests, "chests"),
  };
}

// Type is a plain int here, while RewardModel and DailyGiftDataModel hold the enum under the same
// key. Price is a float, unlike that of a chest, so 4.99 keeps its fraction.
LUDO_FIELDS(CurrencyDataModel, DataModel) {
  return {
      FIELD(ProductId, "productId"),
      FIELD(Type, "rewardType"),
      FIELD(Value, "rewardValue"),
      FIELD(IconUrl, "rewardIcon").Picture(),
      FIELD(DiscountValue, "discountValue"),
      FIELD(DiscountType, "discountType"),
      FIELD(Price, "price"),
      FIELD(IsRewardIconEmbedded, "isRewardIconEmbedded"),
  };
}

LUDO_FIELDS(DailyGiftDataModel, DataModel) {
  return {
      FIELD(Type, "rewardType"),     FIELD(IconUrl, "rewardIcon").Picture(),  FIELD(RewardAmount, "rewardAmount"),
      FIELD(UserLevel, "userLevel"), FIELD(IsIconEmbedded, "isIconEmbedded"),
  };
}

}  // namespace ludo
