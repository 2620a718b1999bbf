/*
 * Gives a previewed key one of two looks: each state other than `Locked` is shown in the same way
 * as an acquired key.
 */
#include "screens/collections/collection_item_key_preview_dialog.h"

#include "data/enums/items.h"

namespace ludo {

void CollectionItemKeyPreviewDialog::InitItemState() {
  if (currentCollectionItem->state == CollectionItemState::Locked)
    InitLockedState(true);
  else
    SetUnlockedState();
}

void CollectionItemKeyPreviewDialog::InitLockedState(bool locked) {
  infoContainer->SetActive(false);
  lockedContainer->SetActive(!locked || currentCollectionItem->Count() <= 0);
  if (locked) DimItem();
}

}  // namespace ludo
