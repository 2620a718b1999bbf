/*
 * Shows a chest or a daily gift and takes the gems when a chest is bought. A tap on the chest's
 * button leads through OnChestClaim to BuyChest, which either pays and lets the claim go on, or
 * opens the offer of a gem pack. From there CurrencyItemClicked starts the purchase in the store,
 * and the store's answer goes back to the code that opened the dialog.
 */
#include "screens/shop/shop_item_preview.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/ui/no_internet.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "platform/base/errors.h"
#include "screens/shop/purchase_preview.h"
#include "screens/shop/shop_parts.h"
#include "screens/shop/shop_view.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

ShopItemPreview::ShopItemPreviewDialogParameters ShopItemPreview::ConstructParameters(std::shared_ptr<ChestData> chest,
                                                                                      ChestItemPreview::ClaimCallback onChestClaim,
                                                                                      BuyCallback onBuyProduct) {
  // DailyGiftData stays null here, and that is how SetParameters tells a chest from a gift.
  ShopItemPreviewDialogParameters parameters;
  parameters.ChestData = std::move(chest);
  parameters.OnChestClaim = std::move(onChestClaim);
  parameters.OnBuyProduct = std::move(onBuyProduct);
  return parameters;
}

ShopItemPreview::ShopItemPreviewDialogParameters ShopItemPreview::ConstructParameters(std::shared_ptr<DailyGiftData> gift,
                                                                                      GiftCallback onDailyGiftClaim,
                                                                                      BuyCallback onBuyProduct) {
  ShopItemPreviewDialogParameters parameters;
  parameters.DailyGiftData = std::move(gift);
  parameters.OnDailyGiftClaim = std::move(onDailyGiftClaim);
  parameters.OnBuyProduct = std::move(onBuyProduct);
  return parameters;
}

void ShopItemPreview::OnCreate() {
  ADialog::OnCreate();
  // Has to be read before SetParameters tints the background for a chest, because a gift gets this
  // colour back.
  backgroundDefaultColor = background->color;
  closeButton->onClick.Add({this, &ADialog::Hide});
}

void ShopItemPreview::Initialize() {
  ADialog::Initialize();
  hideOnOutsideTap = true;
}

void ShopItemPreview::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<ShopItemPreviewDialogParameters>();
  const bool isGift = given.DailyGiftData != nullptr;
  chestPreview->Object().SetActive(!isGift);
  rarityOutline->Object().SetActive(!isGift);
  title->SetText(std::string(isGift ? LocalizationService::DailyGift : LocalizationService::Purchase) + "!");
  // A gift must return before the lines below, since its ChestData is null and they read the
  // chest's rarity.
  if (isGift) {
    background->color = backgroundDefaultColor;
    onClaim = given.OnDailyGiftClaim;
    return;
  }
  chestData = given.ChestData;
  onBuyProduct = given.OnBuyProduct;
  onChestClaim = given.OnChestClaim;
  // Each picture keeps its own opacity, so the outline stays as faint as Build made it.
  for (const auto& image : {background, rarityOutline}) image->color = shop::RarityColor(chestData->chestRarity).WithAlpha(image->color.a);
  chestPreview->Init(chestData, {this, &ShopItemPreview::OnChestClaim});
}

// The gift is taken by value, so that it stays alive while the coroutine waits.
Task<> ShopItemPreview::OnClaimClicked(std::shared_ptr<DailyGiftData> gift) {
  if (onClaim) {
    Task<> claim = onClaim(gift);
    co_await claim;
  }
  // The dialog may have been destroyed during the wait, so this is checked before anything of it
  // is touched.
  if (!IsDestroyed()) Hide();
}

void ShopItemPreview::OnChestClaim(std::shared_ptr<ChestData> chest) {
  // With too few gems the dialog stays open and the claim handler isn't called.
  if (!BuyChest(*chest)) return;
  onChestClaim(chest);
  Hide();
}

bool ShopItemPreview::BuyChest(const ChestData& chest) {
  UserProfile& user = DataManager::Instance()->Profile();
  // Gems equal to the price are enough: 100 gems buy a chest for 100 and leave 0.
  if (user.gems < chest.price) {
    ShowPurchasePreview();
    return false;
  }
  user.gems -= chest.price;
  // Sent after the subtraction, because the event carries the gems that are left.
  AnalyticEvents::SendSpendEvent("Gem", "Gem", chest.price, user.gems, AnalyticEvents::ParametersValue::BuyChest, "", "");
  return true;
}

// Offers the cheapest pack that covers the missing gems. If none does, offers the most expensive one.
void ShopItemPreview::ShowPurchasePreview() {
  const DataManager& data = *DataManager::Instance();
  // Works on a copy, because the erasing and sorting below would otherwise change the list that
  // the shop builds its cells from.
  DataList<CurrencyData> packs = data.configData->currenciesData;
  std::erase_if(packs, [](const auto& pack) { return pack->type != RewardType::Gem; });
  // Without this stop, packs.back() below would be called on an empty list.
  if (packs.empty()) throw InvalidOperationError("The shop has no pack of gems");
  std::ranges::stable_sort(packs, {}, &CurrencyData::Price);
  // The packs are in order of price, so the first match is the cheapest. For a chest of 500 and a
  // player with 320 gems, 180 are missing: of packs with 100, 250 and 600 gems, the one with 250
  // is taken.
  const auto enough = std::ranges::find_if(packs, [&](const auto& pack) { return pack->value >= chestData->price - data.Profile().gems; });
  DialogManager::Instance()->Show<PurchasePreview>(
      PurchasePreview::ConstructParameters(enough != packs.end() ? *enough : packs.back(), {this, &ShopItemPreview::CurrencyItemClicked}));
}

void ShopItemPreview::CurrencyItemClicked(std::shared_ptr<CurrencyData> pack) {
  // Checked first, so that without a connection neither the shop's rewards nor the store are
  // touched.
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  const auto reward = std::make_shared<RewardData>();
  reward->Init(pack->type, pack->value);
  ViewManager::Instance()->Get<ShopView>()->UpdatePurchaseRewards({reward});
  InAppPurchaseService::Instance()->BuyProduct(pack->productId, {this, &ShopItemPreview::BuyProductCallback});
}

void ShopItemPreview::BuyProductCallback(const std::string& productId, EBuyProductResult result, const std::string& transactionId) {
  onBuyProduct(productId, result, transactionId);
}

}  // namespace ludo
