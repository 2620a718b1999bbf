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
  bool isSeen = false;  // whether the player has seen the item since it last changed

  UserCollectionItemData() = default;
  // Copies the values of the model. Doesn't work out the state, and stores nothing. Used for the built-in player.
  UserCollectionItemData(std::shared_ptr<CollectionItemData> item, const UserCollectionItemModel& model);
  void Init(std::shared_ptr<CollectionItemData> item, CollectionItemState newState, bool isEquipped, int newCount, bool seen);
  void Init(const UserCollectionItemModel& model);
  void Init(std::shared_ptr<CollectionItemData> item, int newCount);

  // How many shards or keys there are.
  int Count() const { return count; }
  // Changes the count, and the state that follows from it. Only the state is written to the cache; the caller writes the count.
  void SetCount(int newCount);
  // Works out the item's state anew. Writes it to the cache when it has changed, or when `saveState` is true.
  void UpdateState(bool saveState);
  // Turns enough shards into the item itself.
  void Claim();
  // Begins or ends the use of an acquired item. The caller must end the use of the item that was equipped before.
  void SetEquippedState(bool isEquipped);
  void SetState(CollectionItemState newState, bool isEquipped, int newCount, bool seen);
  // This change isn't written to the cache at once.
  void SetItemSeen() { isSeen = true; }

 private:
  CollectionItemState StateByRules() const;

  int count = 0;
};

}  // namespace ludo
