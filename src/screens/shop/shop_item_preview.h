#pragma once

#include "core/ui/dialog.h"
#include "screens/shop/chest_item_preview.h"
#include "services/purchases/in_app_purchase_runner.h"

namespace ludo {

// Previews a chest and sells it for gems, or shows the daily gift. If the player has too few gems, it offers a pack. It only takes the
// gems: the code that opens the dialog must save the player, open the chest and answer the store.
class ShopItemPreview : public ADialog {
 public:
  using GiftCallback = Callback<Task<>(std::shared_ptr<DailyGiftData>)>;
  struct ShopItemPreviewDialogParameters : ADialogParameters {
    std::shared_ptr<ludo::ChestData> ChestData;
    std::shared_ptr<ludo::DailyGiftData> DailyGiftData;
    ChestItemPreview::ClaimCallback OnChestClaim;
    GiftCallback OnDailyGiftClaim;
    BuyCallback OnBuyProduct;
  };
  static ShopItemPreviewDialogParameters ConstructParameters(std::shared_ptr<ChestData> chest, ChestItemPreview::ClaimCallback onChestClaim,
                                                             BuyCallback onBuyProduct);
  static ShopItemPreviewDialogParameters ConstructParameters(std::shared_ptr<DailyGiftData> gift, GiftCallback onDailyGiftClaim,
                                                             BuyCallback onBuyProduct);
  static ShopItemPreview& Build(SceneObject& parent);

  void OnCreate() override;
  void Initialize() override;
  void SetParameters(const ADialogParameters& parameters) override;
  // Claims the gift, and closes when that is done.
  Task<> OnClaimClicked(std::shared_ptr<DailyGiftData> gift);

 private:
  void OnChestClaim(std::shared_ptr<ChestData> chest);
  bool BuyChest(const ChestData& chest);
  void ShowPurchasePreview();
  void CurrencyItemClicked(std::shared_ptr<CurrencyData> pack);
  void BuyProductCallback(const std::string& productId, EBuyProductResult result, const std::string& transactionId);

  Ref<Label> title;
  Ref<Image> background, rarityOutline;
  Ref<ChestItemPreview> chestPreview;
  Ref<Button> closeButton;

  Color backgroundDefaultColor;
  std::shared_ptr<ChestData> chestData;
  GiftCallback onClaim;
  BuyCallback onBuyProduct;
  ChestItemPreview::ClaimCallback onChestClaim;
};

}  // namespace ludo
