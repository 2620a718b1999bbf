/*
 * Paints one collectible at a time and lets the arrows replace it with its neighbour in the given
 * list. `SetParameters` must run before `Show`, because `Show` paints the item stored there. The
 * arrows go through the same `InitItemView`, which first restores the common look and then lets
 * the derived preview add what depends on the state of the item.
 */
#include "screens/collections/a_collection_preview_dialog.h"

#include "data/enums/items.h"

#include <algorithm>

namespace ludo {

ACollectionPreviewDialog::ItemPreviewDialogParameters ACollectionPreviewDialog::ConstructParameters(
    DataList<UserCollectionItemData> collectionItemDatas, collections::Entry currentItem, Handler onEquipped, Handler onClaim) {
  ItemPreviewDialogParameters parameters;
  parameters.CollectionItemDatas = std::move(collectionItemDatas);
  parameters.CurrentItem = std::move(currentItem);
  parameters.OnEquipped = std::move(onEquipped);
  parameters.OnClaim = std::move(onClaim);
  return parameters;
}

void ACollectionPreviewDialog::Initialize() {
  ADialog::Initialize();
  hideOnOutsideTap = true;
  leftScrollButton->onClick.Add({this, &ACollectionPreviewDialog::ScrollLeft});
  rightScrollButton->onClick.Add({this, &ACollectionPreviewDialog::ScrollRight});
  closeButton->onClick.Add({this, &ADialog::Hide});
}

void ACollectionPreviewDialog::SetParameters(const ADialogParameters& parameters) {
  // Only the list and the item are kept here. A derived preview that calls the two handlers has to
  // take them from the parameters itself.
  const auto& given = parameters.As<ItemPreviewDialogParameters>();
  collectionItemDatas = given.CollectionItemDatas;
  currentCollectionItem = given.CurrentItem;
  currentCollectionItemData = currentCollectionItem->collectionItemData;
}

void ACollectionPreviewDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  InitItemView(currentCollectionItem);
}

void ACollectionPreviewDialog::InitItemView(collections::Entry item) {
  // The item comes by value, since `Show` passes `currentCollectionItem` itself.
  currentCollectionItem = std::move(item);
  currentCollectionItemData = currentCollectionItem->collectionItemData;
  const int index = CurrentIndex();
  rightScrollButton->Object().SetActive(index != std::ssize(collectionItemDatas) - 1);
  leftScrollButton->Object().SetActive(index != 0);
  itemTitle->SetText(currentCollectionItemData->itemName);
  // The previous item may have left the picture faded and the lights out through `DimItem`, so
  // both are restored before the new state is shown.
  itemImage->color.a = 1;
  fXRays->SetActive(true);
  fXFrontContainer->SetActive(true);
  collections::ShowIcon(*itemImage, *currentCollectionItemData);
  InitRarityLook(currentCollectionItemData->itemRarity);
  InitItemType();
  // Comes last, so that the derived preview can override what was set above, for example by
  // dimming the item.
  InitItemState();
}

void ACollectionPreviewDialog::InitRarityLook(Rarity rarity) {
  backgroundFrame->SetSprite(backgrounds.Get(rarity));
  ribbon->SetSprite(ribbons.Get(rarity));
  itemTitle->color = titleTextColoredGraphic.Get(rarity);
  itemType->color = rarityTextColoredGraphic.Get(rarity);
  itemType->SetOutlineColor(rarityTextOutlineColoredGraphic.Get(rarity));
  itemType->SetShadowColor(rarityTextOutlineColoredGraphic.Get(rarity));
  fXFrontRare->SetActive(rarity == Rarity::Rare);
  fXFrontEpic->SetActive(rarity == Rarity::Epic);
  // The common effect also serves any rarity other than rare and epic, so exactly one of the three
  // is on.
  fXFrontCommon->SetActive(rarity != Rarity::Rare && rarity != Rarity::Epic);
}

void ACollectionPreviewDialog::InitItemType() { itemType->SetText(EnumName(currentCollectionItemData->itemRarity)); }

void ACollectionPreviewDialog::SetAcquiredStuff() {
  lockedContainer->SetActive(false);
  infoContainer->SetActive(true);
  shardsAmount->SetText(collections::CountText(*currentCollectionItem));
}

void ACollectionPreviewDialog::DimItem() {
  itemImage->color.a = 0.5F;
  fXRays->SetActive(false);
  fXFrontContainer->SetActive(false);
}

int ACollectionPreviewDialog::CurrentIndex() const {
  // Compares pointers, not contents: a copy of an entry with the same values isn't found.
  const auto found = std::ranges::find(collectionItemDatas, currentCollectionItem);
  return found == collectionItemDatas.end() ? -1 : static_cast<int>(found - collectionItemDatas.begin());
}

void ACollectionPreviewDialog::Step(int by) {
  const int index = CurrentIndex() + by;
  // With three items, a step right from index 2 gives 3, which is out of range, so the view stays.
  if (index >= 0 && index < std::ssize(collectionItemDatas)) InitItemView(collectionItemDatas[static_cast<size_t>(index)]);
}

}  // namespace ludo
