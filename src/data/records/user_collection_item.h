#pragma once

#include "data/records/collection_items.h"

namespace ludo {

struct UserCollectionItemModel;
enum class CollectionItemState;

// What the player has of one collectible. Changes are written to the cache at once, except where a method says otherwise.
struct UserCollectionItemData : Data {
  LUDO_RECORD(UserCollectionItemData)
  std::shared_ptr<CollectionItemData> collectionItemData;
  CollectionItemState state{};
  bool equipped = false;
  bool isSeen = false;  // since it last changed

  UserCollectionItemData() = default;
  // Takes over the values of the model, without computing the state or writing anything. For the built-in player.
  UserCollectionItemData(std::shared_ptr<CollectionItemData> item, const UserCollectionItemModel& model);
  void Init(std::shared_ptr<CollectionItemData> item, CollectionItemState newState, bool isEquipped, int newCount, bool seen);
  void Init(const UserCollectionItemModel& model);
  void Init(std::shared_ptr<CollectionItemData> item, int newCount);

  // How many shards or keys there are.
  int Count() const { return count; }
  // Changes the count and what follows from it. Only the state is written; the caller writes the count.
  void SetCount(int newCount);
  // Works out the state anew and writes it when it changed, or when `saveState` says so.
  void UpdateState(bool saveState);
  // Turns enough shards into the item itself.
  void Claim();
  // Begins or ends the use of an acquired item. The caller has to end the use of the former one.
  void SetEquippedState(bool isEquipped);
  void SetState(CollectionItemState newState, bool isEquipped, int newCount, bool seen);
  // Not written.
  void SetItemSeen() { isSeen = true; }

 private:
  CollectionItemState StateByRules() const;

  int count = 0;
};

}  // namespace ludo
