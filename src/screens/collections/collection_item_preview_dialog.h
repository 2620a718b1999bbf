#pragma once

#include "screens/collections/a_collection_preview_dialog.h"

namespace ludo {

// The preview of an item that is made of shards and can be equipped. Its only button first claims the item, which leaves the dialog open,
// and then equips it, which closes the dialog.
class CollectionItemPreviewDialog : public ACollectionPreviewDialog {
 public:
  void Initialize() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void InitItemView(collections::Entry item) override;
  void OnConfirmButton();

 protected:
  void BuildSkinPreview(SceneObject& object);

 private:
  void InitItemState() override;
  void InitLockedState(bool locked);
  void SetUnlockedState();
  void SetReadyToClaimState();
  void SetEquippedState();
  void SetReadyToEquipState();
  void InitProgressBar();
  void SetAcquiredStuff() override;

  Ref<Button> confirmButton;
  Ref<SceneObject> progressContainer, shardsIcon, fXClaim;
  Ref<SceneObject> givenPlate;  // covers the count of an item that was never made of shards
  Ref<Label> progressContainerText, progressText;
  Ref<Slider> progressBar;
  Ref<Image> shardIcon, progressBarFillImage, progressBarShardImage;
  CollectionRarityDictionary progressBarImages, shardImages;

  Handler onEquipped, onClaim;
};

// The preview of a die. It adds nothing to its base class, but dialogs are shown by their class, so dice need one of their own.
class CollectionDiceItemPreviewDialog : public CollectionItemPreviewDialog {
 public:
  static CollectionDiceItemPreviewDialog& Build(SceneObject& parent);
};

// The preview of a token. It also shows the token in the colour of each seat.
class CollectionTokenItemPreviewDialog : public CollectionItemPreviewDialog {
 public:
  static CollectionTokenItemPreviewDialog& Build(SceneObject& parent);

  void InitItemView(collections::Entry item) override;

 private:
  std::vector<Ref<Image>> tokenSkinLayers;
};

}  // namespace ludo
