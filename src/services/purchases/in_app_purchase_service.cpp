/*
 * Connects the game to the purchase runner and announces the outcome of its start as events. The
 * runner's callbacks don't raise the events directly but start routines that wait at least a
 * frame, which gives listeners time to register. Purchases go straight through to the runner, with
 * the user's id added.
 */
#include "services/purchases/in_app_purchase_service.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

std::vector<InAppProductMetadata> InAppPurchaseSettingsAsset::GetProducts() {
  std::vector<InAppProductMetadata> products;
  for (const auto& pack : DataManager::Instance()->configData->currenciesData)
    products.push_back({pack->productId, ProductType::Consumable});
  return products;
}

void InAppPurchaseService::Initialize() {
  AService::Initialize();
  const Callback<void()> ready{this, [this] { StartRoutine(AnnounceReady()); }};
  const InAppPurchaseRunner::FailureHandler refused{
      this, [this](InitializationFailureReason reason, const std::string& message) { StartRoutine(AnnounceFailure(reason, message)); }};
  // Stored in the shared pointer before it starts, because InitializePurchasing hands the store a
  // weak pointer to the runner.
  inAppPurchaseRunner = std::make_shared<InAppPurchaseRunner>(InAppPurchaseSettingsAsset::GetProducts(), ready, refused);
  inAppPurchaseRunner->InitializePurchasing();
}

void InAppPurchaseService::BuyProduct(const std::string& productId, BuyCallback callback) {
  inAppPurchaseRunner->BuyProduct(productId, PreferenceManager::GetUserId(), std::move(callback));
}

Routine InAppPurchaseService::AnnounceReady() {
  co_yield NextFrame();
  onInitialized.Raise();
}

// `message` is taken by value, because the routine goes on after the caller's string may be gone.
Routine InAppPurchaseService::AnnounceFailure(InitializationFailureReason reason, std::string message) {
  do co_yield NextFrame();
  while (onInitializeFailed.IsEmpty());  // the shop reports the failure, so this waits until the shop exists
  onInitializeFailed.Raise(reason, message);
}

std::vector<InAppProduct> InAppPurchaseService::GetProducts() const {
  std::vector<InAppProduct> products;
  // Before the store is ready the list is empty, which callers can't tell from a store without
  // products.
  if (!IsPurchasingInitialized()) return products;
  for (const StoreProduct& product : Outside<PurchaseStore>::Get().Products()) products.push_back({product});
  return products;
}

}  // namespace ludo
