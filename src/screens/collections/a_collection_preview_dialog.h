#pragma once

#include "core/ui/dialog.h"
#include "screens/collections/collection_parts.h"

namespace ludo {

// What the previews of dice, tokens and keys have in common: one collectible, large and in the colours of its rarity, and arrows to its
// neighbours. A preview changes nothing itself; it calls the code that opened it.
class ACollectionPreviewDialog : public ADialog {
 public:
  using Handler = Callback<void(const collections::Entry&)>;
  struct ItemPreviewDialogParameters : ADialogParameters {
    DataList<UserCollectionItemData> CollectionItemDatas;  // the items through which the arrows step
    collections::Entry CurrentItem;
    Handler OnEquipped, OnClaim;
  };
  static ItemPreviewDialogParameters ConstructParameters(DataList<UserCollectionItemData> collectionItemDatas,
                                                         collections::Entry currentItem, Handler onEquipped, Handler onClaim);

  void Initialize() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHideCallback) override;

  // Makes the item the current one and paints it.
  virtual void InitItemView(collections::Entry item);
  // Show the neighbour in the list. At the ends of the list, nothing happens.
  void ScrollLeft() { Step(-1); }
  void ScrollRight() { Step(1); }

 protected:
  // Builds the frame with everything in it that all previews have.
  void BuildPreview(SceneObject& object, std::string_view amountKey);

  virtual void InitItemState() = 0;
  // Shows how many shards or keys the player has.
  virtual void SetAcquiredStuff();
  // Fades the picture and puts its lights out.
  void DimItem();

  Ref<SceneObject> itemPreviewPanel, stage, infoContainer, lockedContainer;
  Ref<Label> infoText, shardsAmount;
  collections::Entry currentCollectionItem;
  std::shared_ptr<CollectionItemData> currentCollectionItemData;

 private:
  void BuildStage();
  void InitRarityLook(Rarity rarity);
  void InitItemType();
  // The index of the current item; -1 when the list doesn't contain it.
  int CurrentIndex() const;
  void Step(int by);

  Ref<Image> backgroundFrame, ribbon, itemImage;
  Ref<Label> itemTitle, itemType;
  Ref<Button> closeButton, leftScrollButton, rightScrollButton;
  Ref<SceneObject> fXRays, fXFrontContainer, fXFrontCommon, fXFrontRare, fXFrontEpic;
  CollectionRarityDictionary backgrounds, ribbons;
  CollectionRarityColorDictionary rarityTextColoredGraphic, rarityTextOutlineColoredGraphic, titleTextColoredGraphic;

  DataList<UserCollectionItemData> collectionItemDatas;
};

}  // namespace ludo
