#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/outside/purchase_store.h"

namespace ludo {

// The first eight are the store's reasons of failure.
enum class EBuyProductResult {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown,
  UnrecognizedProduct,
  Succeeded
};
enum class ERestorePurchaseResult { Succeeded, PurchasingUnavailable, RestoreUnavailable, PlatformNotSupported };

using BuyCallback = Callback<void(const std::string& productId, EBuyProductResult result, const std::string& transactionId)>;
using RestoreCallback = Callback<void(ERestorePurchaseResult result, const std::string& message)>;
// Gives the player what a purchase paid for, unless the player has it already, and returns whether the player has it now. It may be called
// more than once for the same purchase.
using CreditHandler = Callback<bool(const StoreProduct& product)>;

struct InAppProduct {
  StoreProduct ProductFromAppStore;
};

// Listens to the store for InAppPurchaseService, and finds the purchase to which each of the store's answers belongs. It tells the store
// that a purchase is complete only after the player has got the goods. Until then the store delivers the purchase again at every start.
class InAppPurchaseRunner : public PurchaseStore::Listener, public std::enable_shared_from_this<InAppPurchaseRunner> {
 public:
  using FailureHandler = Callback<void(InitializationFailureReason, const std::string& message)>;

  InAppPurchaseRunner(std::vector<InAppProductMetadata> products, Callback<void()> onInitialized, FailureHandler onInitializeFailed)
      : products(std::move(products)), onInitialized(std::move(onInitialized)), onInitializeFailed(std::move(onInitializeFailed)) {}

  void InitializePurchasing();
  bool IsInitialized() const { return isInitialized; }
  const StoreProduct* GetProduct(const std::string& id) const;
  void BuyProduct(const std::string& productId, const std::string& buyer, BuyCallback callback);
  void RestorePurchases(RestoreCallback callback) const;
  void SetCreditHandler(CreditHandler handler);

  void OnInitialized() override;
  void OnInitializeFailed(InitializationFailureReason error, const std::string& message) override { onInitializeFailed(error, message); }
  void ProcessPurchase(const StoreProduct& product) override;
  void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override;

 private:
  struct PendingPurchase {
    std::string ProductId;
    BuyCallback Callback;
  };
  // Takes the callback of the oldest pending purchase of this product; none without one.
  BuyCallback TakePending(const std::string& productId);
  void CreditDelivered();

  std::vector<InAppProductMetadata> products;
  Callback<void()> onInitialized;
  FailureHandler onInitializeFailed;
  CreditHandler credit;
  bool isInitialized = false;
  std::vector<PendingPurchase> pendingPurchases;
  std::vector<StoreProduct> delivered;  // paid, but the player hasn't got the goods yet
};

}  // namespace ludo
