/*
 * Declares the card that `CollectionsView` makes for an entry of the selected tab. `Build` creates
 * the objects and stores references to them, and `Init` then binds the card to one entry and two
 * handlers. The entry is shared with the view and the preview dialogs, so a claim or an equip
 * changes the data behind the card without repainting it; whoever makes the change calls
 * `UpdateItemView` afterwards.
 */
#pragma once

#include "screens/collections/collection_parts.h"

namespace ludo {

// The card of one collectible in the collections: locked, gathering shards, ready to claim, acquired or equipped. It only shows its item;
// what a tap does is up to `CollectionsView`.
class CollectionItem : public Component {
 public:
  // Also the cell size in `CollectionRarityGrid`: three cards and two gaps of 24 take 3 * 316 + 2
  // * 24 = 996 of its width of 1000.
  static constexpr Vec2 Size{316, 424};
  static constexpr const char *UnlocksInText = "Unlocks In", *UnlocksAtText = "Unlocks At", *SpecialEventsText = "Special Events",
                              *ClaimText = "Claim", *AcquiredText = "Acquired", *EquippedText = "Equipped";
  static constexpr const char *IconAnimatorBool = "IsReadyToClaim", *CollectionItemBigBounceName = "SimpleTapBig",
                              *CollectionItemSmallBounceName = "SimpleTapSmall";
  using Handler = Callback<void(CollectionItem&)>;

  static CollectionItem& Build(SceneObject& parent);

  // The view finds the card of an entry by comparing this pointer, so it has to be the entry given
  // to `Init` and not a copy.
  const collections::Entry& Data() const { return data; }

  void OnCreate() override;
  void Init(collections::Entry entry, Handler onClickHandler, Handler onClaimHandler);
  void UpdateNewItemNotification();
  // Paints the item's present state.
  void UpdateItemView();
  void ItemClick();
  void Claim();

 private:
  void BuildPicture(SceneObject& face);
  void BuildFoot(SceneObject& face);
  void BuildMarks(SceneObject& face);

  void InitAdditionalShardsContainer();
  void InitItemState();
  void InitLockedState(bool locked);
  void SetEquippedState();
  void SetAcquiredState();
  void SetReadyToClaimState();
  void SetUnlockedState();
  void InitProgressBar();
  void ShowDescription(std::string_view text, Color color);

  Ref<Animator> collectionItemAnimator, iconAnimator;
  Ref<Button> button, claim;
  Ref<Image> background, icon, additionalShardsIcon, progressBarFillImage, progressBarShardImage;
  Ref<Label> title, additionalShardsCountText, description, unlockText, progressBarText;
  Ref<Slider> progressBar;
  Ref<SceneObject> notificationIcon, additionalShardsContainer, descriptionContainer, checkmarkContainer, lockedContainer;
  Ref<SceneObject> fXBorderHighlight, fXClaim;
  CollectionRarityDictionary backgrounds, progressBarImages, shardImages;

  collections::Entry data;
  std::shared_ptr<CollectionItemData> collectionItemData;
  Handler onClick, onClaim;
};

}  // namespace ludo
