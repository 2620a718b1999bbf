#pragma once

#include "data/records/look_records.h"

namespace ludo {

struct CollectionItemModel;
struct RoomData;
enum class CollectionItemType;
enum class Rarity;

// A collectible: plain for emojis, a KeyData for keys, a SkinnedCollectionItemData for dice and tokens. What the player has of it is in
// UserCollectionItemData.
struct CollectionItemData : Data {
  LUDO_RECORD(CollectionItemData)
  std::string itemName, description;
  SpritePtr icon;  // of dice and tokens, once it is loaded; screens load those of keys and emojis by ImageUrl
  CollectionItemType type{};
  Rarity itemRarity{};
  std::weak_ptr<RoomData> unlockesAtRoom;
  bool unlocksInSpecialEvent = false;
  int shardsAmountToAcquire = 0;
  std::string ImageUrl;
  bool IsEmbedded = false;  // the picture comes with the app

  // The city that unlocks it; none for an item that needs none.
  std::shared_ptr<RoomData> UnlockesAtRoom() const { return unlockesAtRoom.lock(); }

  virtual void Init(const CollectionItemModel& model);
  // Links the city with this id, which must be configured by now.
  void InitUnlocksAtRoom(const std::string& roomId);
  void UpdateEmbeddedReferences() override;
};

// A key: cities cost them.
struct KeyData : CollectionItemData {
  LUDO_RECORD(KeyData)
};

// A die or a token.
struct SkinnedCollectionItemData : CollectionItemData {
  LUDO_RECORD(SkinnedCollectionItemData)
  std::shared_ptr<SkinData> skin;

  void Init(const CollectionItemModel& model) override;
  void InitSkinId(const std::string& skinId);
  std::shared_ptr<Data> Clone() const override;
};

}  // namespace ludo
