#pragma once

#include "core/ui/dialog.h"
#include "data/records/rewards.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// Offers one pack to a player who has too few gems. The code that opens the dialog runs the purchase.
class PurchasePreview : public ADialog {
 public:
  using BuyHandler = Callback<void(std::shared_ptr<CurrencyData>)>;
  struct PurchasePreviewParameters : ADialogParameters {
    std::shared_ptr<ludo::CurrencyData> CurrencyData;
    BuyHandler OnBuy;
  };
  static PurchasePreviewParameters ConstructParameters(std::shared_ptr<CurrencyData> pack, BuyHandler onBuy);
  static PurchasePreview& Build(SceneObject& parent);

  void OnCreate() override;
  void Initialize() override;
  void SetParameters(const ADialogParameters& parameters) override;

 private:
  void OnBuy();

  Ref<Image> icon, descriptionIcon;
  Ref<Label> info, rewardAmount, rewardDesription, price;
  Ref<Button> close, buy;

  BuyHandler onBuy;
  std::shared_ptr<CurrencyData> data;
};

}  // namespace ludo
