#pragma once

#include "screens/collections/a_collection_preview_dialog.h"

namespace ludo {

// Shows a key and how many of it the player has. There is nothing to claim or equip, so the dialog ignores the callbacks for that.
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
