/*
 * Fills the dialog that offers a single pack and passes the player's decision on. SetParameters
 * keeps the pack and the handler and writes the pack's picture, amount, discount and price into
 * the labels; a tap on the buy button then gives that same pack to the handler.
 */
#include "screens/shop/purchase_preview.h"

#include "core/localisation/localization_service.h"
#include "data/enums/rewards.h"
#include "services/util/util.h"

namespace ludo {

PurchasePreview::PurchasePreviewParameters PurchasePreview::ConstructParameters(std::shared_ptr<CurrencyData> pack, BuyHandler onBuy) {
  PurchasePreviewParameters parameters;
  parameters.CurrencyData = std::move(pack);
  parameters.OnBuy = std::move(onBuy);
  return parameters;
}

void PurchasePreview::OnCreate() {
  ADialog::OnCreate();
  close->onClick.Add({this, &ADialog::Hide});
  buy->onClick.Add({this, &PurchasePreview::OnBuy});
}

void PurchasePreview::Initialize() {
  ADialog::Initialize();
  hideOnOutsideTap = true;
}

void PurchasePreview::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<PurchasePreviewParameters>();
  data = given.CurrencyData;
  onBuy = given.OnBuy;
  for (const auto& image : {icon, descriptionIcon}) Util::ShowPicture(*image, data->iconUrl, data->isRewardIconEmbedded);
  const std::string getMore = std::string(LocalizationService::GetMore) + " ";
  if (data->type == RewardType::Gem) info->SetText(getMore + std::string(LocalizationService::Gem) + "!");
  if (data->type == RewardType::Coin) info->SetText(getMore + std::string(LocalizationService::Gold));
  rewardAmount->SetText(Util::NumberToFormattedTextWithSpace(data->value));
  // A discount of 20 gives "20% " and the word for more. Without a discount the text is emptied,
  // so none can stay from a pack shown earlier.
  rewardDesription->SetText(data->discountValue > 0 ? std::to_string(data->discountValue) + "% " + std::string(LocalizationService::More)
                                                    : "");
  price->SetText(Util::PriceText(data->localizedPrice) + " " + data->CurrencyIso);
}

// The handler runs while the dialog is still open. It returns nothing, so the dialog closes
// whatever becomes of the purchase.
void PurchasePreview::OnBuy() {
  onBuy(data);
  Hide();
}

}  // namespace ludo
