/*
 * Matches the store's answers to the purchases waiting for them and credits what was paid for.
 * BuyProduct queues a callback, and the store's answer takes it out again, either through
 * ProcessPurchase or through OnPurchaseFailed. A paid product then stays in `delivered` until the
 * credit handler accepts it, and only then is the store told that it is complete.
 */
#include "services/purchases/in_app_purchase_runner.h"

#include <algorithm>

namespace ludo {

void InAppPurchaseRunner::InitializePurchasing() {
  // The store gets a weak pointer, so the runner must already be owned by a shared_ptr when this
  // is called.
  if (!isInitialized) Outside<PurchaseStore>::Get().Start(products, weak_from_this());
}

void InAppPurchaseRunner::OnInitialized() {
  isInitialized = true;
  onInitialized();
}

const StoreProduct* InAppPurchaseRunner::GetProduct(const std::string& id) const {
  if (!isInitialized) return nullptr;
  for (const StoreProduct& product : Outside<PurchaseStore>::Get().Products())
    if (product.definition.Id == id) return &product;
  return nullptr;
}

void InAppPurchaseRunner::BuyProduct(const std::string& productId, const std::string& buyer, BuyCallback callback) {
  if (!isInitialized) return callback(productId, EBuyProductResult::PurchasingUnavailable, "");
  const StoreProduct* product = GetProduct(productId);
  if (!product || !product->availableToPurchase) return callback(productId, EBuyProductResult::ProductUnavailable, "");
  // Queued before the store is asked, so that an answer during the call already finds its
  // callback.
  pendingPurchases.push_back({productId, std::move(callback)});
  Outside<PurchaseStore>::Get().Purchase(productId, buyer);
}

BuyCallback InAppPurchaseRunner::TakePending(const std::string& productId) {
  // New purchases go to the back, so the search from the front finds the oldest. Two purchases of
  // one product are answered in the order they were made.
  const auto pending = std::ranges::find(pendingPurchases, productId, &PendingPurchase::ProductId);
  if (pending == pendingPurchases.end()) return nullptr;
  // Taken out before it is called, so the callback can start another purchase without disturbing
  // the list.
  BuyCallback callback = std::move(pending->Callback);
  pendingPurchases.erase(pending);
  return callback;
}

void InAppPurchaseRunner::ProcessPurchase(const StoreProduct& product) {
  const BuyCallback buyer = TakePending(product.definition.Id);
  Guarded("The answer to a purchase", [&] { buyer(product.definition.Id, EBuyProductResult::Succeeded, product.transactionId); });
  delivered.push_back(product);
  CreditDelivered();
}

void InAppPurchaseRunner::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
  // The cast below needs both enums to number the reasons alike, so that reason 4 becomes
  // UserCancelled. The check compares the last shared value, 7.
  static_assert(static_cast<int>(PurchaseFailureReason::Unknown) == static_cast<int>(EBuyProductResult::Unknown));
  TakePending(product.definition.Id)(product.definition.Id, static_cast<EBuyProductResult>(reason), "");
}

void InAppPurchaseRunner::SetCreditHandler(CreditHandler handler) {
  credit = std::move(handler);
  // Credits what the store delivered before there was a handler.
  CreditDelivered();
}

void InAppPurchaseRunner::CreditDelivered() {
  // Works on a list taken out of the member, so that refused products can be put back during the
  // loop. If A is accepted and B refused, A is completed and B waits for the next delivery or a
  // new handler.
  for (const StoreProduct& product : std::exchange(delivered, {})) {
    if (credit(product))
      Outside<PurchaseStore>::Get().Complete(product.transactionId);
    else
      delivered.push_back(product);
  }
}

void InAppPurchaseRunner::RestorePurchases(RestoreCallback callback) const {
  PurchaseStore& store = Outside<PurchaseStore>::Get();
  if (!isInitialized) return callback(ERestorePurchaseResult::PurchasingUnavailable, "");
  if (!store.CanRestore()) return callback(ERestorePurchaseResult::PlatformNotSupported, "");
  store.Restore([callback](const std::optional<std::string>& error) {
    callback(error ? ERestorePurchaseResult::RestoreUnavailable : ERestorePurchaseResult::Succeeded, error.value_or(""));
  });
}

}  // namespace ludo
