/*
 * Runs the collections screen. `Show` fetches the configured feature and builds the tabs;
 * selecting a tab sorts its list and fills one grid for each rarity that occurs. A tapped card
 * opens the preview for its kind of item, and the dialog comes back through `ClaimItem` and
 * `SetItemEquipped`, which change the entry and repaint the cards concerned. Cards, dialogs and
 * the list share the same entries, and an entry is recognised by its pointer.
 */
#include "screens/collections/collections_view.h"

#include <algorithm>

#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "platform/base/errors.h"
#include "screens/collections/collection_item_key_preview_dialog.h"
#include "screens/collections/collection_item_preview_dialog.h"
#include "services/util/util.h"

namespace ludo {

void CollectionsView::Show(Callback<void()> onHideCallback) {
  // The base class gets a copy, so the original can still be moved into the member below.
  AView::Show(onHideCallback);
  onHide = std::move(onHideCallback);
  const auto& features = DataManager::Instance()->configData->navigationBarFeatures;
  // The feature held so far serves only for its id; the one from the configuration takes its
  // place. If the navigation bar has none with that id, the screen cannot be shown and an error is
  // thrown.
  const auto configured = std::ranges::find(features, collectionsFeature->id, [](const auto& feature) { return feature->id; });
  if (configured == features.end()) throw MissingKeyError("The navigation bar has no feature " + collectionsFeature->id);
  collectionsFeature = *configured;
  title->SetText(collectionsFeature->displayName);
  RebuildTabs();
  NavigationBar::Instance()->Show(*this);
}

void CollectionsView::Hide(bool showPreviuse) {
  AView::Hide(showPreviuse);
  // The handler is cleared before it is called. If it shows this view again, the new handler set
  // by `Show` is kept.
  std::exchange(onHide, nullptr)();
}

bool CollectionsView::CheckFeatureUnlocked(const FeatureData& featureData) {
  return DataManager::Instance()->userData->level >= featureData.unlockLevel;
}

void CollectionsView::RebuildTabs() {
  Util::RemoveObjectsAndClearList(collectionsTabItems, Util::Removal::Immediate);
  for (const auto& feature : collectionsFeature->subFeatures) {
    // Comes before the check of the collection, so a feature above the player's level may lack one
    // without raising an error.
    if (!CheckFeatureUnlocked(*feature)) continue;
    auto collection = std::dynamic_pointer_cast<CollectionFeatureData>(feature);
    if (!collection || !collection->userCollectionItemDatas) throw MissingKeyError("The player has no collection for " + feature->id);
    collectionsTabItems.emplace_back(tabTemplate.Instantiate(*tabsGrid))
        ->Init(std::move(collection), *tabsToggleGroup, {this, &CollectionsView::TabChanged});
  }
  // Selecting the first tab also shows its items, because the tab's toggle calls `TabChanged`.
  if (!collectionsTabItems.empty()) collectionsTabItems.front()->InitDefault(true);
}

void CollectionsView::TabChanged(CollectionsTabItem& newTab) {
  // Choosing the open tab again would rebuild the cards for nothing and lose the scroll position.
  if (selectedTab.Get() == &newTab) return;
  // Set before the cards exist, because their handlers look up the list through `selectedTab`.
  selectedTab = newTab;
  ShowCollectionItems(*newTab.Data()->userCollectionItemDatas);
}

std::strong_ordering CollectionsView::UserCollectionItemComparer(const UserCollectionItemData& x, const UserCollectionItemData& y) {
  const auto keys = [](const UserCollectionItemData& entry) {
    // Compares the state first, then the rarity, and the id last, which gives entries equal in
    // both a fixed order.
    return std::tie(entry.state, entry.collectionItemData->itemRarity, entry.collectionItemData->id);
  };
  return keys(x) <=> keys(y);
}

void CollectionsView::ShowCollectionItems(DataList<UserCollectionItemData>& userCollectionItemDatas) {
  // The cards go first, since they are children of the grids.
  Util::RemoveObjectsAndClearList(collectionItems, Util::Removal::Immediate);
  Util::RemoveObjectsAndClearList(grids, Util::Removal::Immediate);
  collectionRarityGrids.clear();
  // Sorts the player's own list, not a copy, so the previews get the entries in this order too.
  // `ClaimItem` does not sort again, so a claimed card keeps its place until the tab is rebuilt.
  std::ranges::sort(userCollectionItemDatas, [](const auto& x, const auto& y) { return UserCollectionItemComparer(*x, *y) < 0; });
  for (const auto& entry : userCollectionItemDatas) {
    // A grid is made when its rarity first turns up. As the state is sorted before the rarity, a
    // rare entry with an earlier state puts the rare grid above the common one.
    CollectionItem& cell = collectionItemTemplate.Instantiate(GridOf(entry->collectionItemData->itemRarity).Grid());
    cell.Object().SetName(entry->collectionItemData->itemName);
    cell.Init(entry, {this, &CollectionsView::CollectionItemClicked}, {this, &CollectionsView::OnClaim});
    collectionItems.emplace_back(cell);
  }
  // The inner grids come first, because the height of the whole list depends on theirs. The scroll
  // position is set last, when that height is known.
  for (const auto& grid : grids) Layout::RebuildNow(grid->Object());
  Layout::RebuildNow(*collectionItemsGrid);
  scroll->SetVerticalPosition(1);
}

CollectionRarityGrid& CollectionsView::GridOf(Rarity rarity) {
  // The index adds an empty reference for a rarity not met before, and the assignment below fills
  // it in the map itself. `grids` lists the same sections for removal, so both have to be cleared
  // together.
  Ref<CollectionRarityGrid>& grid = collectionRarityGrids[rarity];
  if (!grid) {
    grid = collectionItemGridTemplate.Instantiate(*collectionItemsGrid);
    grid->Init(rarity);
    grids.push_back(grid);
  }
  return *grid;
}

void CollectionsView::ClaimItem(const collections::Entry& collectionItemData) {
  const auto cell = std::ranges::find(collectionItems, collectionItemData, [](const auto& item) { return item->Data(); });
  // If the entry has no card on the open tab, nothing is claimed at all.
  if (cell == collectionItems.end()) return;
  collectionItemData->Claim();
  (*cell)->UpdateNewItemNotification();
  (*cell)->UpdateItemView();
  // The marks of the tab and the navigation bar come after the claim, so that they reflect the new
  // state.
  selectedTab->UpdateNewItemNotification();
  NavigationBar::Instance()->UpdateNewItemNotification();
}

void CollectionsView::SetItemEquipped(const collections::Entry& collectionItemData) {
  const auto skinned = std::dynamic_pointer_cast<SkinnedCollectionItemData>(collectionItemData->collectionItemData);
  // Items without a skin, items not yet acquired and the one already equipped are left alone, so a
  // repeated request does nothing.
  if (!skinned || collectionItemData->state != CollectionItemState::Acquired || collectionItemData->equipped) return;
  // The loop below takes the mark only from items that have a card here. Equipping an entry from
  // another list would leave that list's old choice marked as well.
  if (std::ranges::none_of(collectionItems, [&](const auto& cell) { return cell->Data() == collectionItemData; })) return;
  skinned->InitSkinId(skinned->id);
  DataManager::Instance()->userData->EquippedSkins[skinned->type] = skinned->skin;
  for (const auto& cell : collectionItems) {
    const bool isChosen = cell->Data() == collectionItemData;
    // With A equipped and B chosen, A is switched off and B on, and both are repainted. Any other
    // card already has the right value and is skipped.
    if (cell->Data()->equipped == isChosen) continue;
    cell->Data()->SetEquippedState(isChosen);
    cell->UpdateItemView();
  }
}

void CollectionsView::CollectionItemClicked(CollectionItem& collectionItem) {
  const auto& list = *selectedTab->Data()->userCollectionItemDatas;
  const ACollectionPreviewDialog::Handler equip{this, &CollectionsView::SetItemEquipped}, claim{this, &CollectionsView::ClaimItem};
  // The whole list goes along with the tapped entry, so the dialog can turn to its neighbours.
  const auto parameters = ACollectionPreviewDialog::ConstructParameters(list, collectionItem.Data(), equip, claim);
  DialogManager& dialogs = *DialogManager::Instance();
  // The first entry speaks for the whole list, which therefore has to hold a single type. It
  // exists, as a card of this list was tapped.
  switch (list.front()->collectionItemData->type) {
    case CollectionItemType::Key:
      return dialogs.Show<CollectionItemKeyPreviewDialog>(parameters);
    case CollectionItemType::Dice:
      return dialogs.Show<CollectionDiceItemPreviewDialog>(parameters);
    case CollectionItemType::Token:
      return dialogs.Show<CollectionTokenItemPreviewDialog>(parameters);
    // Emojis have no preview, so a tap on one does nothing.
    case CollectionItemType::Emoji:
      return;
  }
}

}  // namespace ludo
