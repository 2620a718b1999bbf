/*
 * Builds the collectibles from their models and links them to rooms and skins. Init copies the
 * plain values; the room and the skin's id come through separate calls, because they are looked up
 * or given by id. Pictures arrive later through callbacks, so an icon or a layer's image can still
 * be empty after Init.
 */
#include "data/records/collection_items.h"

#include "data/enums/items.h"
#include "data/models/content_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(CollectionItemData, Data) {
  return {FIELD(itemName),
          FIELD(description),
          FIELD(icon),
          FIELD(type),
          FIELD(itemRarity),
          FIELD(unlockesAtRoom),
          FIELD(ImageUrl),
          FIELD(IsEmbedded),
          FIELD(unlocksInSpecialEvent),
          FIELD(shardsAmountToAcquire)};
}

LUDO_FIELDS(KeyData, CollectionItemData) { return {}; }

LUDO_FIELDS(SkinnedCollectionItemData, CollectionItemData) { return {FIELD(skin)}; }

void CollectionItemData::Init(const CollectionItemModel& model) {
  id = Text(model.Id);
  itemName = Text(model.ItemName);
  description = Text(model.Description);
  type = static_cast<CollectionItemType>(model.ItemType);
  itemRarity = static_cast<Rarity>(model.Rarity);
  unlocksInSpecialEvent = model.UnlocksInSpecialEvent;
  shardsAmountToAcquire = model.ShardsAmountToAcquire;
  ImageUrl = Text(model.ImageUrl);
  IsEmbedded = model.IsEmbedded;
}

void CollectionItemData::InitUnlocksAtRoom(const std::string& roomId) { unlockesAtRoom = FindConfigured(&ConfigData::roomsData, roomId); }

// Replaces the room by the one with the same id in the current configuration. If that has no such
// room, the old reference stays.
void CollectionItemData::UpdateEmbeddedReferences() {
  std::shared_ptr<RoomData> room = UnlockesAtRoom();
  if (auto copy = room ? FindConfigured(&ConfigData::roomsData, room->id) : nullptr) unlockesAtRoom = copy;
}

void SkinnedCollectionItemData::Init(const CollectionItemModel& model) {
  // Must come first, because it sets the ImageUrl that the next line loads.
  CollectionItemData::Init(model);
  LoadImage(*this, &CollectionItemData::icon, ImageUrl);
  skin = std::make_shared<SkinData>();
  for (const auto& layerModel : model.SkinLayers) {
    if (!layerModel) continue;
    auto layer = std::make_shared<SkinLayerData>();
    layer->ColorId = Text(layerModel->ColorId);
    layer->GradientColor.color = ReadColor(layerModel->GradientColor);
    // The callback holds the layer itself, so it works even if it runs before the layer is in the
    // list. It is tied to the skin: once the skin is gone, it isn't called.
    LoadImage(*skin, Text(layerModel->ImageUrl), [layer](SpritePtr sprite) { layer->Image = std::move(sprite); });
    skin->layers.push_back(layer);
  }
}

// Needs the skin that Init makes; before Init it does nothing.
void SkinnedCollectionItemData::InitSkinId(const std::string& skinId) {
  if (skin) skin->id = skinId;
}

std::shared_ptr<Data> SkinnedCollectionItemData::Clone() const {
  auto copy = std::static_pointer_cast<SkinnedCollectionItemData>(Data::Clone());
  // The copy shares the configured skin, found by the id from InitSkinId. It has no skin if none
  // is configured under that id.
  copy->skin = skin ? FindConfigured(&ConfigData::collectionItemSkins, skin->id) : nullptr;
  return copy;
}

}  // namespace ludo
