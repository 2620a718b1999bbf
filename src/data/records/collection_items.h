#pragma once

#include "data/records/look_records.h"

namespace ludo {

struct CollectionItemModel;
struct RoomData;
enum class CollectionItemType;
enum class Rarity;

// A collectible. Keys are a KeyData, dice and tokens a SkinnedCollectionItemData, and emojis are of this class itself. How much the player
// has of a collectible is in UserCollectionItemData.
struct CollectionItemData : Data {
  LUDO_RECORD(CollectionItemData)
  std::string itemName, description;
  SpritePtr icon;  // only for dice and tokens, once it is loaded; screens load the pictures of keys and emojis by ImageUrl
  CollectionItemType type{};
  Rarity itemRarity{};
  std::weak_ptr<RoomData> unlockesAtRoom;
  bool unlocksInSpecialEvent = false;
  int shardsAmountToAcquire = 0;
  std::string ImageUrl;
  bool IsEmbedded = false;  // the picture comes with the app

  // The city that unlocks this item; none for an item that needs no city.
  std::shared_ptr<RoomData> UnlockesAtRoom() const { return unlockesAtRoom.lock(); }

  virtual void Init(const CollectionItemModel& model);
  // Links the city with this id, which must be configured by now.
  void InitUnlocksAtRoom(const std::string& roomId);
  void UpdateEmbeddedReferences() override;
};

// A key. The player opens cities with keys.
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
