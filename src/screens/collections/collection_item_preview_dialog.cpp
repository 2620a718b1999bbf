/*
 * Drives the preview of an item that is gathered, claimed and equipped. `SetParameters` keeps the
 * two handlers, `InitItemView` sets the pictures of the rarity, and `InitItemState` switches the
 * plates and the button to suit the state of the entry. The dialog changes no entry itself: a tap
 * on the button goes to a handler, and after a claim the dialog only moves on to its next look.
 */
#include "screens/collections/collection_item_preview_dialog.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/theme/theme.h"
#include "data/enums/items.h"

namespace ludo {

void CollectionItemPreviewDialog::Initialize() {
  ACollectionPreviewDialog::Initialize();
  confirmButton->onClick.Add({this, &CollectionItemPreviewDialog::OnConfirmButton});
}

void CollectionItemPreviewDialog::SetParameters(const ADialogParameters& parameters) {
  ACollectionPreviewDialog::SetParameters(parameters);
  const auto& given = parameters.As<ItemPreviewDialogParameters>();
  // The handlers are kept as members because they are called on later taps, long after this call
  // has returned.
  onEquipped = given.OnEquipped;
  onClaim = given.OnClaim;
}

void CollectionItemPreviewDialog::InitItemView(collections::Entry item) {
  const Rarity rarity = item->collectionItemData->itemRarity;
  // Otherwise the effect of an earlier claim would still be on when the dialog turns to another
  // item.
  fXClaim->SetActive(false);
  shardIcon->SetSprite(shardImages.Get(rarity));
  progressBarFillImage->SetSprite(progressBarImages.Get(rarity));
  // Takes the sprite that was set two lines above, so the order matters.
  progressBarShardImage->SetSprite(shardIcon->Sprite());
  // The entry is moved away here, so the rarity has to be read before.
  ACollectionPreviewDialog::InitItemView(std::move(item));
}

void CollectionItemPreviewDialog::OnConfirmButton() {
  if (currentCollectionItem->state == CollectionItemState::ReadyToClaim) {
    // The handler has to take the entry out of `ReadyToClaim`, as the next tap checks the state
    // again and reaches the equip branch only then.
    onClaim(currentCollectionItem);
    fXClaim->SetActive(true);
    return SetReadyToEquipState();
  }
  onEquipped(currentCollectionItem);
  Hide();
}

void CollectionItemPreviewDialog::InitItemState() {
  using enum CollectionItemState;
  // Runs for every state, since it also clears what the previous item left behind. It leaves the
  // locked plate on, and the setters below replace it.
  InitLockedState(currentCollectionItem->state == Locked);
  switch (currentCollectionItem->state) {
    case Acquired:
      return currentCollectionItem->equipped ? SetEquippedState() : SetReadyToEquipState();
    case ReadyToClaim:
      return SetReadyToClaimState();
    case Unlocked:
      return SetUnlockedState();
    case Locked:
      return;
  }
}

void CollectionItemPreviewDialog::InitLockedState(bool locked) {
  progressContainer->SetActive(false);
  infoContainer->SetActive(false);
  lockedContainer->SetActive(true);
  if (!locked) return;
  confirmButton->Object().SetActive(false);
  DimItem();
  // A locked item that already has shards shows its bar in place of the locked plate. With a count
  // of 0 the plate stays.
  if (currentCollectionItem->Count() <= 0) return;
  InitProgressBar();
  progressContainerText->SetText(std::string(LocalizationService::UnlocksInText) + " " +
                                 std::string(LocalizationService::SpecialEventsText));
}

void CollectionItemPreviewDialog::SetUnlockedState() {
  InitProgressBar();
  progressContainerText->SetText(LocalizationService::ProgressText);
  confirmButton->Object().SetActive(false);
}

void CollectionItemPreviewDialog::SetReadyToClaimState() {
  InitProgressBar();
  progressContainerText->SetText(LocalizationService::ReadyText);
  theme::Caption(*confirmButton).SetText(Localize::GetText("!!CLAIM"));
  confirmButton->Object().SetActive(true);
}

void CollectionItemPreviewDialog::SetEquippedState() {
  SetAcquiredStuff();
  confirmButton->Object().SetActive(false);
}

void CollectionItemPreviewDialog::SetReadyToEquipState() {
  SetAcquiredStuff();
  theme::Caption(*confirmButton).SetText(Localize::GetText("!!EQUIP"));
  // Only an item with a skin can be equipped. For other data the cast gives null and the button
  // stays hidden.
  confirmButton->Object().SetActive(std::dynamic_pointer_cast<SkinnedCollectionItemData>(currentCollectionItemData) != nullptr);
}

void CollectionItemPreviewDialog::InitProgressBar() {
  lockedContainer->SetActive(false);
  progressContainer->SetActive(true);
  collections::ShowShards(*progressBar, *progressText, *currentCollectionItem);
}

void CollectionItemPreviewDialog::SetAcquiredStuff() {
  ACollectionPreviewDialog::SetAcquiredStuff();
  progressContainer->SetActive(false);
  // An item that needs 10 shards shows the shard and the count. One that needs 0 has nothing to
  // count, so the plate covers both.
  const bool needsShards = currentCollectionItemData->shardsAmountToAcquire > 0;
  shardsIcon->SetActive(needsShards);
  givenPlate->SetActive(!needsShards);
}

void CollectionTokenItemPreviewDialog::InitItemView(collections::Entry item) {
  CollectionItemPreviewDialog::InitItemView(std::move(item));
  // Read after the base call, so that it is the skin of the item now shown. The cast throws if the
  // item has no skin data.
  const auto& skin = dynamic_cast<const SkinnedCollectionItemData&>(*currentCollectionItemData).skin;
  // A skin of three layers fills the first three images and clears the fourth. Without a skin all
  // are cleared, so nothing of the previous token remains.
  for (size_t i = 0; i < tokenSkinLayers.size(); i++)
    tokenSkinLayers[i]->SetSprite(skin && i < skin->layers.size() ? skin->layers[i]->Image : nullptr);
}

}  // namespace ludo
