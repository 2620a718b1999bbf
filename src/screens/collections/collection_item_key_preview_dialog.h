#pragma once

#include "screens/collections/a_collection_preview_dialog.h"

namespace ludo {

// Shows a key and how many of it the player has. There is nothing to claim or equip, so it drops those callbacks.
class CollectionItemKeyPreviewDialog : public ACollectionPreviewDialog {
 public:
  using KeyItemPreviewDialogParameters = ItemPreviewDialogParameters;

  static CollectionItemKeyPreviewDialog& Build(SceneObject& parent);

 private:
  void InitItemState() override;
  void InitLockedState(bool locked);
  void SetUnlockedState() { SetAcquiredStuff(); }
};

}  // namespace ludo
