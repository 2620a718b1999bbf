/*
 * Links the player's stored collectibles with the configuration's, and answers what the player
 * owns and has equipped. Stored models become entries in one list per type, and
 * `InitUserCollectionData` then builds `userCollectionItems` from these lists plus a new entry for
 * each configured collectible that they lack. Both share the same entry objects, so a changed
 * state shows in either. The equipped skins are chosen last, because they are looked up in the
 * combined lists. What the player wins of an unconfigured collectible goes into `unknown` instead.
 */
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/user_data.h"

namespace ludo {

// Returns a pointer to the record's own list, so callers change the record itself. A value outside
// the four types gives null, which `InitUserCollectionItem` checks for.
UserData::CollectionList* UserData::ListOf(CollectionItemType type) {
  switch (type) {
    case CollectionItemType::Key:
      return &userKeyDatas;
    case CollectionItemType::Dice:
      return &userDiceDatas;
    case CollectionItemType::Token:
      return &userTokenDatas;
    case CollectionItemType::Emoji:
      return &userEmojiDatas;
  }
  return nullptr;
}

void UserData::InitUserCollectionItems(const RecordList<UserCollectionItemModel>& models) {
  std::vector<std::pair<std::shared_ptr<CollectionItemData>, ItemState>> items;
  for (const auto& model : models)
    if (model)
      items.emplace_back(FindConfiguredItem(Text(model->CollectionItemDataId)),
                         ItemState{static_cast<CollectionItemState>(model->State), model->Equipped, model->Count, model->IsSeen});
  InitUserCollectionItems(items);
}

void UserData::InitUserCollectionItems(const std::vector<std::pair<std::shared_ptr<CollectionItemData>, ItemState>>& items) {
  for (const auto& [item, own] : items) InitUserCollectionItem(item, own.state, own.equipped, own.count, own.isSeen);
}

// Collectibles are matched by id, so a second call for the same one overwrites its entry instead
// of adding another. A null item or one of an unlisted type is ignored. A new entry joins only the
// list of its type; `userCollectionItems` gets it when `InitUserCollectionData` runs.
void UserData::InitUserCollectionItem(const std::shared_ptr<CollectionItemData>& item, CollectionItemState state, bool equipped, int count,
                                      bool isSeen) {
  CollectionList* list = item ? ListOf(item->type) : nullptr;
  if (!list) return;
  auto entry = GetUserCollectionItemFromList(*item, *list);
  if (entry) return entry->SetState(state, equipped, count, isSeen);
  entry = std::make_shared<UserCollectionItemData>();
  entry->Init(item, state, equipped, count, isSeen);
  list->push_back(entry);
}

// Without a configuration this returns before the clearing, so the earlier lists stay in place.
void UserData::InitUserCollectionData() {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (!config) return;
  userCollectionItems.clear();
  InitUserCollectionDataByType(CollectionItemType::Dice, config->diceCollectionFeature.get());
  InitUserCollectionDataByType(CollectionItemType::Token, config->tokenCollectionFeature.get());
  InitUserCollectionDataByType(CollectionItemType::Key, config->keyCollectionFeature.get());
  InitUserCollectionDataByType(CollectionItemType::Emoji, config->emojiCollectionFeature.get());
  InitEquippedSkin(CollectionItemType::Dice);
  InitEquippedSkin(CollectionItemType::Token);
}

void UserData::InitUserCollectionDataByType(CollectionItemType type, CollectionFeatureData* feature) {
  CollectionList& owned = *ListOf(type);
  std::erase(owned, nullptr);
  // The copy keeps the new entries out of the player's own list. With A and B owned and A, B and C
  // configured, `all` gets A, B and a new C, while `owned` still has two entries.
  auto all = std::make_shared<CollectionList>(owned);
  for (const auto& item : CurrentConfig()->collectionItemsData.Get(type)) {
    if (GetUserCollectionItemFromList(*item, owned)) continue;
    all->push_back(std::make_shared<UserCollectionItemData>());
    all->back()->Init(item, 0);
  }
  userCollectionItems[type] = all;
  // The feature and the record hold the same list object, so each rebuild must hand the new one
  // over.
  if (feature) feature->userCollectionItemDatas = all;
}

void UserData::InitEquippedSkin(CollectionItemType type) {
  auto item = GetEquippedSkinCollectionItemDataInType(type);
  // If the player has equipped nothing, the default item is used, so that they can still play.
  if (!item || !item->skin) item = CurrentConfig()->defaultCollectionItemSkins.Get(type);
  if (!item || !item->skin) {
    // Erasing keeps a skin from an earlier call from staying equipped.
    EquippedSkins.Erase(type);
    return;
  }
  item->InitSkinId(item->id);
  EquippedSkins[type] = item->skin;
}

void UserData::UpdateCollectionItemsUnlockState() {
  for (const auto& [type, entries] : userCollectionItems)
    for (const auto& entry : *entries) entry->UpdateState(false);
}

// Compares ids, not pointers, and passes over entries that have no collectible.
std::shared_ptr<UserCollectionItemData> UserData::GetUserCollectionItemFromList(const CollectionItemData& item,
                                                                                const CollectionList& list) {
  return FindFirst(
      list, [&](const UserCollectionItemData& entry) { return entry.collectionItemData && entry.collectionItemData->id == item.id; });
}

std::shared_ptr<UserCollectionItemData> UserData::GetUserCollectionItem(const CollectionItemData& item, CollectionItemType type) const {
  auto entries = userCollectionItems.Get(type);
  return entries ? GetUserCollectionItemFromList(item, *entries) : nullptr;
}

std::shared_ptr<UserCollectionItemData> UserData::GetUserCollectionItem(const CollectionItemData& item) const {
  for (const auto& [type, entries] : userCollectionItems)
    if (auto entry = GetUserCollectionItemFromList(item, *entries)) return entry;
  return nullptr;
}

// Adds to the first entry with this id in any of the lists: a stored count of 2 and a win of 3
// give 5. `unknown` must be set before the call.
void UserData::KeepUnknownItem(const std::string& id, int count) {
  for (const auto items : UserDataModel::ItemLists)
    for (auto& item : ((*unknown).*items).Edit()) {
      if (item->CollectionItemDataId != id) continue;
      item = ludo::Clone(*item);  // a copy, because a save that is under way uses the old one
      item->Count += count;
      return;
    }
  const auto item = std::make_shared<UserCollectionItemModel>();
  item->CollectionItemDataId = id;
  item->State = static_cast<int>(CollectionItemState::Locked);  // when the configuration has the item again, its rules unlock it
  item->Count = count;
  unknown->UserKeyDataModels.push_back(item);  // any list will do, because the item is found by its id
}

int UserData::GetUserCollectionKeyItemsCount(const CollectionItemData& key) const {
  auto entry = GetUserCollectionItem(key, CollectionItemType::Key);
  return entry ? entry->Count() : 0;
}

std::shared_ptr<SkinnedCollectionItemData> UserData::GetEquippedSkinCollectionItemDataInType(CollectionItemType type) const {
  auto entries = userCollectionItems.Get(type);
  auto entry = entries ? FindFirst(*entries, [](const UserCollectionItemData& one) { return one.equipped; }) : nullptr;
  // The cast gives null if the equipped collectible isn't a skinned one; `InitEquippedSkin` then
  // takes the default.
  return entry ? std::dynamic_pointer_cast<SkinnedCollectionItemData>(entry->collectionItemData) : nullptr;
}

}  // namespace ludo
