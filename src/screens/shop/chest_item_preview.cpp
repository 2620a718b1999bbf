/*
 * Fills the preview of a chest for sale and wraps its content cells into rows. Init removes the
 * old cells, sets the texts and pictures, and adds new cells from the fixed rewards and from what
 * Count finds out about the collectibles. Wrapping needs the real widths of the cells, which exist
 * only after a layout pass, so it is left to OnEnable. The flag isReadyToShow links the two and
 * lets the wrapping run once per Init.
 */
#include "screens/shop/chest_item_preview.h"

#include <algorithm>

#include "data/asset_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "screens/shop/shop_parts.h"
#include "services/util/util.h"

namespace ludo {

// With 2 and 6 the text is "2-6". With 6 and 6 it is just "6".
void ChestRewardItem::SetUp(SpritePtr icon, int min, int max) {
  image->SetSprite(std::move(icon));
  title->SetText((min != max ? Util::NumberToFormattedTextWithSpace(min) + "-" : "") + Util::NumberToFormattedTextWithSpace(max));
}

void ChestRarityItem::SetUp(Rarity rarity, int count) {
  title->SetText("<color=#" + shop::HexText(shop::RarityColor(rarity).WithAlpha(1)) + ">" + EnumName(rarity) + "</color> x" +
                 std::to_string(count));
}

void ChestItemPreview::Init(std::shared_ptr<ChestData> chest, ClaimCallback onClaimHandler) {
  // The cells go before the extra rows, since WrapIntoRows may have made them children of those
  // rows.
  Util::RemoveObjectsAndClearList(chestRewardItems);
  Util::RemoveObjectsAndClearList(chestRarityItems);
  Util::RemoveObjectsAndClearList(chestRewardRows);
  chestRewardVertical->SetActive(false);
  onClaim = std::move(onClaimHandler);
  // Must be set before AddKinds, which reads the amounts from this field.
  chestData = chest;
  isReadyToShow = true;

  title->SetText(EnumName(chest->chestRarity));
  title->color = shop::RarityColor(chest->chestRarity).WithAlpha(title->color.a);
  description->SetText(shop::OriginOfChests());
  Util::ShowPicture(*image, chest->chestClosedImageUrl, chest->isChestClosedImageEmbedded);
  buyCurrencyImage->Object().SetActive(chest->price > 0);
  buyPriceText->SetText(shop::PriceOf(*chest));

  // Collectibles are left out here, because AddKinds sums them up in cells of their own.
  for (const auto& reward : chest->fixedRewards)
    if (reward->rewardType != RewardType::Collection) AddRewardItem().SetUp(reward->icon, reward->rewardValue);
  const Contents contents = Count(*chest);
  AddKinds(contents);
  chestRarityContainer->SetActive(!contents.rarities.empty());
  for (const auto& [rarity, count] : contents.rarities)
    chestRarityItems.emplace_back(chestRarityTemplate.Instantiate(*chestRarityGrid))->SetUp(rarity, count);
  // An object that is already active gets no new OnEnable, so the layout is done by hand.
  // Otherwise it waits until the object is switched on.
  if (IsActive()) OnEnable();
}

// Gathers the kinds, the rarities and the number of keys, first from the fixed rewards and then
// from the possible ones. Empty items are skipped in both lists.
ChestItemPreview::Contents ChestItemPreview::Count(const ChestData& chest) {
  Contents contents;
  const auto meet = [&](CollectionItemType type) {
    if (std::ranges::count(contents.types, type) == 0) contents.types.push_back(type);
  };
  for (const auto& reward : chest.fixedRewards) {
    const auto& item = reward->collectionItem;
    if (reward->rewardType != RewardType::Collection || !item) continue;
    meet(item->type);
    contents.rarities[item->itemRarity]++;
    if (item->type == CollectionItemType::Key) contents.keys += reward->rewardValue;
  }
  std::vector<Rarity> possible;
  for (const auto& item : chest.possibleCollectionItems) {
    if (!item) continue;
    meet(item->type);
    possible.push_back(item->itemRarity);
  }
  // The chest can only promise the amount that even the unluckiest draw brings.
  std::ranges::sort(possible);
  // Keeps the lowest rarities, as many as are surely drawn. If the sorted values are 0, 1 and 2
  // and the minimum count is 2, then 0 and 1 stay, and with a minimum value of 5 each adds 5 to
  // its rarity. The limits turn a negative count into 0 and keep resize from lengthening the list.
  possible.resize(std::min(possible.size(), static_cast<size_t>(std::max(0, chest.possibleRewardsMinCount))));
  if (chest.possibleRewardsMinValue > 0)
    for (Rarity rarity : possible) contents.rarities[rarity] += chest.possibleRewardsMinValue;
  // If nothing else was counted the map is now empty, and Init hides the rarity box.
  contents.rarities.erase(Rarity::Common);
  return contents;
}

ChestRewardItem& ChestItemPreview::AddRewardItem() {
  return *chestRewardItems.emplace_back(chestRewardTemplate.Instantiate(*chestRewardHorizontal));
}

// One cell for the keys and one for all other collectibles.
void ChestItemPreview::AddKinds(const Contents& contents) {
  const auto& icons = AssetManager::Instance()->CollectionItemIcons();
  const auto others = static_cast<int>(std::ranges::count_if(contents.types, [](auto type) { return type != CollectionItemType::Key; }));
  bool hasOthersCell = false;
  for (CollectionItemType type : contents.types) {
    if (type == CollectionItemType::Key)
      AddRewardItem().SetUp(icons.Get(type), contents.keys);
    else if (!std::exchange(hasOthersCell, true))
      AddRewardItem().SetUp(icons.Get(type), chestData->possibleRewardsMinValue, others * chestData->possibleRewardsMaxValue);
  }
}

void ChestItemPreview::OnEnable() {
  // Clears the flag while testing it, so that switching the object off and on again doesn't wrap
  // the cells twice.
  if (!std::exchange(isReadyToShow, false)) return;
  chestRewardVertical->SetActive(true);
  // This pass gives the cells the widths that WrapIntoRows reads. The second one places them in
  // their new rows.
  Layout::RebuildNow(*chestRewardVertical);
  WrapIntoRows();
  Layout::RebuildNow(*chestRewardVertical);
}

void ChestItemPreview::WrapIntoRows() {
  const float limit = chestRewardContainer->Rect().Size().x;
  float width = 0;
  for (const auto& cell : chestRewardItems) {
    // At a limit of 760, cells of 300 and 250 share a row, and one of 240 would make 790, so it
    // starts the next row at width 240. The test for a width above 0 keeps a cell that is too wide
    // by itself from leaving an empty row before it.
    if (width > 0 && width + cell->Width() >= limit) {
      chestRewardRows.emplace_back(chestRewardHorizontalTemplate.Instantiate(*chestRewardVertical));
      width = 0;
    }
    width += cell->Width();
    // Until a second row exists, the cells stay in the first one, where AddRewardItem put them.
    if (!chestRewardRows.empty()) cell->Object().SetParent(*chestRewardRows.back());
  }
}

}  // namespace ludo
