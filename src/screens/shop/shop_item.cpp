/*
 * Fills a shop cell with either a pack or a chest. Both ways use the same labels and pictures, so
 * each switches on what it needs and switches off what belongs to the other. The cell keeps its
 * record and the click handler, which receives the cell itself and can read the record from it.
 */
#include "screens/shop/shop_item.h"

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "data/enums/items.h"
#include "platform/draw/sprite_library.h"
#include "screens/shop/shop_parts.h"
#include "services/util/util.h"

namespace ludo {

void ShopItem::InitCurrencyItem(std::shared_ptr<CurrencyData> pack, Callback<void(ShopItem&)> onClickHandler) {
  onClick = std::move(onClickHandler);
  currCureencyData = pack;
  // The reward is appended to the list, so this is meant for a fresh cell. ShopView makes a new
  // one for each pack.
  RewardData& reward = *rewards.emplace_back(std::make_shared<RewardData>());
  reward.Init(pack->type, pack->value);

  // A type without an entry keeps the neutral card that Build has put in.
  if (cardPictures.Contains(pack->type)) card->SetSprite(PackagedSprite(cardPictures.Get(pack->type)));
  title->SetText(Util::NumberToFormattedTextWithSpace(pack->value));
  // Only the first map is checked, so both maps need the same keys.
  if (priceTextColorDict.Contains(pack->type)) SetTextColors(priceTextColorDict.Get(pack->type), outilePriceTextColorDict.Get(pack->type));
  smallIcon->SetSprite(reward.icon);
  smallIcon->Object().SetActive(true);
  if (pack->icon) icon->SetSprite(pack->icon);
  Util::ShowPicture(*icon, pack->iconUrl, pack->isRewardIconEmbedded);

  discountText->SetText(pack->discountType);
  discountContainer->SetActive(!pack->discountType.empty());
  description->SetText(FormatText(LocalizationService::MorePercentage, {std::to_string(pack->discountValue)}));
  description->Object().SetActive(pack->discountValue != 0);

  priceText->SetText(Util::PriceText(pack->localizedPrice));
  currency->SetText(pack->CurrencyIso);
  currency->Object().SetActive(true);
  priceIcon->Object().SetActive(false);
}

void ShopItem::InitChestItem(std::shared_ptr<ChestData> chest, Callback<void(ShopItem&)> onClickHandler) {
  onClick = std::move(onClickHandler);
  currChestData = chest;
  rewards = chest->fixedRewards;
  title->SetText(EnumName(chest->chestRarity));
  // Takes over the colour of the rarity but keeps the label's own opacity.
  title->color = shop::RarityColor(chest->chestRarity).WithAlpha(title->color.a);
  Util::ShowPicture(*icon, chest->chestClosedImageUrl, chest->isChestClosedImageEmbedded);
  description->SetText(shop::OriginOfChests());
  discountContainer->SetActive(false);
  priceText->SetText(shop::PriceOf(*chest));
  currency->Object().SetActive(false);
  priceIcon->Object().SetActive(true);
}

void ShopItem::SetTextColors(Color textColor, Color outlineColor) {
  title->color = textColor;
  title->SetOutlineColor(outlineColor);
  title->SetShadowColor(outlineColor);
}

}  // namespace ludo
