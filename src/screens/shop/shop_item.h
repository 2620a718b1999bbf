#pragma once

#include "data/records/rewards.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class RewardType;

// One cell of the shop: a pack with its amount, discount and the store's price, or a chest with its price in gems. The whole cell is a
// button.
class ShopItem : public Component {
 public:
  static constexpr Vec2 Size{316, 484};
  static ShopItem& Build(SceneObject& parent);

  const DataList<RewardData>& Rewards() const { return rewards; }
  const std::shared_ptr<CurrencyData>& CurrCurrencyData() const { return currCureencyData; }
  const std::shared_ptr<ChestData>& CurrChestData() const { return currChestData; }

  void InitCurrencyItem(std::shared_ptr<CurrencyData> pack, Callback<void(ShopItem&)> onClickHandler);
  void InitChestItem(std::shared_ptr<ChestData> chest, Callback<void(ShopItem&)> onClickHandler);
  void SetTextColors(Color textColor, Color outlineColor);

  void OnCreate() override { button->onClick.Add({this, &ShopItem::ItemClick}); }

 private:
  void ItemClick() { onClick(*this); }

  Ref<Button> button;
  Ref<Image> card, icon, smallIcon, priceIcon;
  Ref<Label> title, discountText, description, currency, priceText;
  Ref<SceneObject> discountContainer;
  // For each kind of pack: the colour of the amount, the colour of its outline, and the card.
  OrderedMap<RewardType, Color> priceTextColorDict, outilePriceTextColorDict;
  OrderedMap<RewardType, std::string> cardPictures;

  DataList<RewardData> rewards;
  std::shared_ptr<CurrencyData> currCureencyData;
  std::shared_ptr<ChestData> currChestData;
  Callback<void(ShopItem&)> onClick;
};

}  // namespace ludo
