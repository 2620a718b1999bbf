#pragma once

#include "core/singletons/mono_singleton.h"
#include "services/purchases/in_app_purchase_runner.h"

namespace ludo {

// What the game sells.
struct InAppPurchaseSettingsAsset {
  // One consumable for each pack of the configuration.
  static std::vector<InAppProductMetadata> GetProducts();
};

// Connects the game to the store. The first use of the service starts the store, so it must come after the configuration has been loaded.
// Every purchase is answered once, with a result code; the shop decides what the player gets. The service outlives a restart of the game,
// and doesn't try again when the store has refused to start.
class InAppPurchaseService : public AService<InAppPurchaseService> {
 public:
  bool OutlivesRestart() const override { return true; }
  // Each is raised a frame after the store's answer. `onInitializeFailed` waits until it has a listener.
  Event<> onInitialized;
  Event<InitializationFailureReason, const std::string&> onInitializeFailed;

  void Initialize() override;
  bool IsPurchasingInitialized() const { return inAppPurchaseRunner && inAppPurchaseRunner->IsInitialized(); }

  // The callback runs inside this call when the store isn't ready or doesn't sell the product.
  void BuyProduct(const std::string& productId, BuyCallback callback);
  void RestorePurchases(RestoreCallback callback) { inAppPurchaseRunner->RestorePurchases(std::move(callback)); }
  // The handler is called for every paid purchase, after the callback of `BuyProduct`. It is also called for purchases from an earlier run,
  // whose callback is gone. Purchases wait until there is a handler.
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
