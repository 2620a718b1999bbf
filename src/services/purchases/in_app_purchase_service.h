#pragma once

#include "core/singletons/mono_singleton.h"
#include "services/purchases/in_app_purchase_runner.h"

namespace ludo {

// What the game sells.
struct InAppPurchaseSettingsAsset {
  // One consumable for each pack of the configuration.
  static std::vector<InAppProductMetadata> GetProducts();
};

// Connects the game to the store, which it starts when it is first used: by the start, once the configuration has been loaded. Every
// purchase is answered once, with a result code; what it gives is up to the shop. It outlives a restart, and a refused start is not tried
// again.
class InAppPurchaseService : public AService<InAppPurchaseService> {
 public:
  bool OutlivesRestart() const override { return true; }
  // Each is raised a frame after the store's answer; the second waits until it has a listener.
  Event<> onInitialized;
  Event<InitializationFailureReason, const std::string&> onInitializeFailed;

  void Initialize() override;
  bool IsPurchasingInitialized() const { return inAppPurchaseRunner && inAppPurchaseRunner->IsInitialized(); }

  // Answers inside the call when the store isn't ready or doesn't sell the product.
  void BuyProduct(const std::string& productId, BuyCallback callback);
  void RestorePurchases(RestoreCallback callback) { inAppPurchaseRunner->RestorePurchases(std::move(callback)); }
  // Hears of every paid purchase after its buyer, and of those whose buyer is gone, as from an earlier run. These wait for a handler.
  void SetCreditHandler(CreditHandler handler) { inAppPurchaseRunner->SetCreditHandler(std::move(handler)); }

  std::vector<InAppProduct> GetProducts() const;
  // None when the store isn't ready or doesn't know the id.
  const StoreProduct* GetProduct(const std::string& id) const {
    return inAppPurchaseRunner ? inAppPurchaseRunner->GetProduct(id) : nullptr;
  }

 private:
  Routine AnnounceReady();
  Routine AnnounceFailure(InitializationFailureReason reason, std::string message);

  std::shared_ptr<InAppPurchaseRunner> inAppPurchaseRunner;
};

}  // namespace ludo
