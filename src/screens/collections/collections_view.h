#pragma once

#include "core/ui/view.h"
#include "platform/object/build.h"
#include "screens/collections/collection_item.h"
#include "screens/collections/collection_rarity_grid.h"
#include "screens/collections/collections_tab_item.h"

namespace ludo {

// The player's dice, tokens, keys and emojis: a tab for each kind, a grid for each rarity. Here the player claims items whose shards are
// complete, and equips dice and tokens through their previews. The tabs are rebuilt each time the view is shown, and the cards each time
// the tab changes. A card whose item changes keeps its place.
class CollectionsView : public AView {
 public:
  static CollectionsView& Build(SceneObject& parent);

  void Show(Callback<void()> onHideCallback) override;
  void Hide(bool showPreviuse) override;

  void TabChanged(CollectionsTabItem& newTab);
  // Shows the items in order. Also sorts the given list, so that the previews step through it in the same order.
  void ShowCollectionItems(DataList<UserCollectionItemData>& userCollectionItemDatas);
  static bool CheckFeatureUnlocked(const FeatureData& featureData);
  // Sorts by state, then by rarity, then by id.
  static std::strong_ordering UserCollectionItemComparer(const UserCollectionItemData& x, const UserCollectionItemData& y);

  void OnClaim(CollectionItem& collectionItem) { ClaimItem(collectionItem.Data()); }
  // Both do nothing if the item isn't shown, or can't be claimed or equipped.
  void ClaimItem(const collections::Entry& collectionItemData);
  void SetItemEquipped(const collections::Entry& collectionItemData);
  // Opens the item's preview; emojis have none.
  void CollectionItemClicked(CollectionItem& collectionItem);

 private:
  void BuildHeader(SceneObject& safe);
  void RebuildTabs();
  CollectionRarityGrid& GridOf(Rarity rarity);

  Ref<Label> title;
  Ref<Button> closeButton;
  Ref<SceneObject> tabsGrid, collectionItemsGrid;
  Ref<ToggleGroup> tabsToggleGroup;
  Ref<ScrollView> scroll;
  Template<CollectionsTabItem> tabTemplate{CollectionsTabItem::Build};
  Template<CollectionRarityGrid> collectionItemGridTemplate{CollectionRarityGrid::Build};
  Template<CollectionItem> collectionItemTemplate{CollectionItem::Build};
  std::shared_ptr<FeatureData> collectionsFeature;  // has only its id until the view is first shown

  std::vector<Ref<CollectionsTabItem>> collectionsTabItems;
  Ref<CollectionsTabItem> selectedTab;
  std::vector<Ref<CollectionItem>> collectionItems;
  std::vector<Ref<CollectionRarityGrid>> grids;
  OrderedMap<Rarity, Ref<CollectionRarityGrid>> collectionRarityGrids;
  Callback<void()> onHide;
};

}  // namespace ludo
