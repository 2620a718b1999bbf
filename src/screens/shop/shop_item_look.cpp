/*
 * Builds the shop's cell with neutral pictures and empty texts, and gives it the colours and cards
 * that depend on the kind of pack. ShopItem's Init methods later choose from these and decide
 * which optional parts are visible.
 */
#include "screens/shop/shop_item.h"

#include "data/enums/rewards.h"
#include "screens/shop/shop_parts.h"

namespace ludo {

// A row whose texts are only as wide as their letters, so that texts and pictures are centred together.
static SceneObject& ShopItemRow(SceneObject& parent, std::string name, float spacing) {
  return theme::Row(parent, std::move(name), {}, spacing).Object();
}

// The label shrinks or grows with its text, which keeps a row centred for short and long amounts
// alike.
static Label& ShopItemWord(SceneObject& row, std::string name, float size) {
  Label& label = theme::Heading(row, std::move(name), "", size);
  theme::FitWidth(label.Object());
  return label;
}

ShopItem& ShopItem::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& cell = Box(parent, "ShopItem", Size);
  return cell.Add<ShopItem>([&](ShopItem& item) {
    item.priceTextColorDict = {{RewardType::Coin, Color::Hex(0xFFE66B)}, {RewardType::Gem, colors::White}};
    // Must have the same keys as the map above, because InitCurrencyItem looks up both after
    // checking only the first.
    item.outilePriceTextColorDict = {{RewardType::Coin, Color::Hex(0x10246E)}, {RewardType::Gem, Color::Hex(0x3A1275)}};
    item.cardPictures = {{RewardType::Coin, "shop/card_coins"}, {RewardType::Gem, "shop/card_gems"}};
    item.card = Backing(cell, "shop/card_other");
    shop::Halo(cell, 300, colors::White.WithAlpha(0.42F), {0, 206});
    item.icon = Hang(Icon(cell, "Icon", "ui/shop"), {228, 208}, {0, 100});

    SceneObject& amount = Hang(ShopItemRow(cell, "Amount", 8), {290, 76}, {0, 24});
    item.smallIcon = Icon(amount, "SmallIcon", "icons/coin", 52);
    // Hidden until InitCurrencyItem gives it a picture. A chest never switches it on, so its title
    // stands alone in the row.
    item.smallIcon->Object().SetActive(false);
    item.title = ShopItemWord(amount, "Title", 46);
    item.description = Hang(Shrinking(Heading(cell, "Description", "", 32)), {284, 48}, {0, 316});

    SceneObject& price = Hang(Box(cell, "Price"), {276, 92}, {0, 372});
    Backing(price, "ui/button_green");
    SceneObject& words = ShopItemRow(price, "Words", 10);
    words.Rect().Stretch({0, 0, 0, 10});
    item.priceIcon = Icon(words, "PriceIcon", "icons/gem", 52);
    item.priceText = ShopItemWord(words, "PriceText", 40);
    item.currency = ShopItemWord(words, "Currency", 28);

    // The negative offset lifts the badge over the cell's upper edge: of its height of 52, 24
    // stick out and 28 lie inside.
    item.discountContainer = Hang(Box(cell, "Discount"), {236, 52}, {0, -24});
    Backing(*item.discountContainer, "ui/badge_wide");
    item.discountText = Shrinking(Heading(*item.discountContainer, "Text", "", 30));
    item.discountText->Object().Rect().Stretch({14, 14, 0, 4});

    // OnCreate adds the click handler to this button, so it has to be set here.
    item.button = cell.Add<Button>();
  });
}

}  // namespace ludo
