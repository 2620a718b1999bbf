/*
 * Keeps the player's progress with one collectible, and works out its state from the count and the
 * unlocked cities. Changes of state or count pass through UpdateState, which asks StateByRules and
 * saves the result. Claim and SetEquippedState go past the rules and save for themselves. The
 * configured item must be linked first, because the rules read its type and price.
 */
#include "data/records/user_collection_item.h"

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/to_models.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(UserCollectionItemData, Data) {
  return {FIELD(collectionItemData), FIELD(state), FIELD(equipped), FIELD(count), FIELD(isSeen)};
}

UserCollectionItemData::UserCollectionItemData(std::shared_ptr<CollectionItemData> item, const UserCollectionItemModel& model)
    : collectionItemData(std::move(item)),
      state(static_cast<CollectionItemState>(model.State)),
      equipped(model.Equipped),
      isSeen(model.IsSeen),
      count(model.Count) {}

void UserCollectionItemData::Init(std::shared_ptr<CollectionItemData> item, CollectionItemState newState, bool isEquipped, int newCount,
                                  bool seen) {
  // Must come before SetState, which ends in UpdateState, and that does nothing without an item.
  collectionItemData = std::move(item);
  SetState(newState, isEquipped, newCount, seen);
}

void UserCollectionItemData::Init(const UserCollectionItemModel& model) {
  Init(FindConfiguredItem(Text(model.CollectionItemDataId)), static_cast<CollectionItemState>(model.State), model.Equipped, model.Count,
       model.IsSeen);
}

void UserCollectionItemData::Init(std::shared_ptr<CollectionItemData> item, int newCount) {
  // Locked is just a start: the rules replace it at once, for example with Unlocked for an emoji
  // that no city or special event holds back.
  Init(std::move(item), CollectionItemState::Locked, false, newCount, false);
}

void UserCollectionItemData::SetState(CollectionItemState newState, bool isEquipped, int newCount, bool seen) {
  state = newState;
  equipped = isEquipped;
  count = newCount;
  isSeen = seen;
  // The given state survives here if it is Acquired on a die or token; otherwise the rules decide.
  UpdateState(true);
}

void UserCollectionItemData::SetCount(int newCount) {
  count = newCount;
  UpdateState(true);
}

CollectionItemState UserCollectionItemData::StateByRules() const {
  const CollectionItemData& item = *collectionItemData;
  const bool isSkin = item.type == CollectionItemType::Dice || item.type == CollectionItemType::Token;
  if (isSkin && state == CollectionItemState::Acquired) return state;  // the player keeps a skin that they own
  DataManager* manager = DataManager::Instance();
  auto room = item.UnlockesAtRoom();
  // Without a manager or user data, an item that belongs to a city counts as locked.
  bool isCityLocked = room && !(manager && manager->userData && manager->userData->IsRoomUlocked(*room));
  if (isCityLocked || item.unlocksInSpecialEvent) return CollectionItemState::Locked;
  if (dynamic_cast<const KeyData*>(&item)) return CollectionItemState::Acquired;
  if (item.type == CollectionItemType::Emoji) return CollectionItemState::Unlocked;
  // With a price of 10 shards, 9 give Unlocked and 10 give ReadyToClaim.
  return count < item.shardsAmountToAcquire ? CollectionItemState::Unlocked : CollectionItemState::ReadyToClaim;
}

void UserCollectionItemData::UpdateState(bool saveState) {
  if (!collectionItemData) return;
  // StateByRules runs before the exchange, so it still sees the old state and can keep an acquired
  // skin.
  CollectionItemState before = std::exchange(state, StateByRules());
  if (saveState || state != before) CacheService::SaveUserCollectionItemState(collectionItemData->id, static_cast<int>(state));
}

void UserCollectionItemData::Claim() {
  if (state != CollectionItemState::ReadyToClaim) return;
  state = CollectionItemState::Acquired;
  // Shards beyond the price stay: 12 with a price of 10 leave 2.
  count = std::max(0, count - collectionItemData->shardsAmountToAcquire);
  CacheService::SaveUserCollectionItem(*ToModel(*this));
}

void UserCollectionItemData::SetEquippedState(bool isEquipped) {
  if (state != CollectionItemState::Acquired) return;
  equipped = isEquipped;
  CacheService::SaveUserCollectionItemEquipped(collectionItemData->id, equipped);
}

}  // namespace ludo
