/*
 * Builds the chest preview and the two kinds of cells that it repeats. The parts of the preview
 * hang one below the other at fixed distances, while the cells take their width from their
 * content. That width matters beyond the looks, because the preview's code breaks the rows by it.
 */
#include "screens/shop/chest_item_preview.h"

#include "screens/shop/shop_parts.h"

namespace ludo {

// Used both for the first row and as the template for further ones, so all rows look the same. Two
// rows take 208 of the 250 that the rewards box is high.
static SceneObject& BuildChestRewardRow(SceneObject& parent) { return theme::Row(parent, "Row", {740, 104}, 0).Object(); }

ChestRewardItem& ChestRewardItem::Build(SceneObject& parent) {
  // The width of 0 is only a start, as FitWidth below sets it from the content. A text 100 wide
  // gives 24 + 84 + 12 + 100 + 24 = 244.
  HorizontalLayoutGroup& row = theme::Row(parent, "ChestReward", {0, 104}, 12);
  row.SetPadding({24, 24, 0, 0});
  SceneObject& cell = row.Object();
  theme::FitWidth(cell);
  return cell.Add<ChestRewardItem>([&](ChestRewardItem& item) {
    item.image = theme::Icon(cell, "Image", "icons/coin", 84);
    item.title = theme::Text(cell, "Title", "", 50);
    theme::FitWidth(item.title->Object());
  });
}

ChestRarityItem& ChestRarityItem::Build(SceneObject& parent) {
  // Markup has to be on, because SetUp colours the rarity's name with a tag.
  Label& label = theme::WithMarkup(theme::Heading(parent, "ChestRarity", "", 32));
  theme::FitWidth(label.Object());
  return label.Object().Add<ChestRarityItem>([&](ChestRarityItem& item) { item.title = label; });
}

ChestItemPreview& ChestItemPreview::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "ChestPreview");
  return object.Add<ChestItemPreview>([&](ChestItemPreview& preview) {
    shop::Halo(object, 520, colors::White.WithAlpha(0.6F), {0, 320});
    preview.image = Hang(Icon(object, "Image", "chests/wooden_closed"), {400, 356}, {0, 120});
    Hang(Picture(object, "Plate", "ui/toast"), {480, 96}, {0, 470});
    preview.title = Hang(Shrinking(Heading(object, "Title", "", 54)), {420, 84}, {0, 472});
    preview.description = Hang(Shrinking(Heading(object, "Description", "", 36)), {700, 56}, {0, 570});

    // The rewards end at 684 + 250 = 934, just above the rarities at 950, which end at 1046 above
    // the button at 1072. A change in one height moves the parts below it.
    preview.chestRewardContainer = Hang(Box(object, "Rewards"), {760, 250}, {0, 684});
    Backing(*preview.chestRewardContainer, "ui/panel_inset");
    preview.chestRewardVertical = Column(*preview.chestRewardContainer, "Rows", {760, 250}, 0).Object();
    // The first row is always there, and Init never removes it. Only rows made from the template
    // are cleared.
    preview.chestRewardHorizontal = BuildChestRewardRow(*preview.chestRewardVertical);
    preview.chestRewardHorizontalTemplate = {BuildChestRewardRow};

    preview.chestRarityContainer = Hang(Box(object, "Rarities"), {760, 96}, {0, 950});
    Backing(*preview.chestRarityContainer, "ui/toast");
    preview.chestRarityGrid = Row(*preview.chestRarityContainer, "Grid", {740, 80}, 28).Object();

    preview.buyButton = Hang(TextButton(object, "BuyChest", Tone::Green), {480, 140}, {0, 1072});
    preview.buyPriceText = Caption(*preview.buyButton);
    // A separate object on the button, so that Init can hide the gem when the chest has no price
    // above 0.
    preview.buyCurrencyImage = Icon(preview.buyButton->Object(), "Gem", "icons/gem");
    preview.buyCurrencyImage->Object().Rect().Place({0, 0.5F}, {80, 80}, {48, 4});
  });
}

}  // namespace ludo
