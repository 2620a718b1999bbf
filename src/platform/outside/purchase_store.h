#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/base/enum_names.h"
#include "platform/outside/outside.h"

namespace ludo {

enum class ProductType { Consumable, NonConsumable, Subscription };
enum class InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
LUDO_ENUM_NAMES(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
enum class PurchaseFailureReason {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown
};

// A product that the game wants to sell.
struct InAppProductMetadata {
  std::string Id;
  ProductType Type = ProductType::Consumable;
};

// A product as the store knows it.
struct StoreProduct {
  InAppProductMetadata definition;
  bool availableToPurchase = false;
  std::string title, isoCurrencyCode;
  double localizedPrice = 0;
  // These three belong to the latest purchase of the product; empty before the first.
  std::string transactionId, receipt, buyer;
};

// The outside service that takes the player's money. It delivers a paid purchase again at every start, until the game calls `Complete`.
class PurchaseStore {
 public:
  class Listener {
   public:
    virtual ~Listener() = default;
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(InitializationFailureReason error, const std::string& message) = 0;
    virtual void ProcessPurchase(const StoreProduct& product) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) = 0;
  };

  virtual ~PurchaseStore() = default;
  virtual void Start(const std::vector<InAppProductMetadata>& products, std::weak_ptr<Listener> listener) = 0;
  virtual const std::vector<StoreProduct>& Products() const = 0;
  // When the payment goes through, another player may be using this device. So the store delivers the purchase together with `buyer`.
  virtual void Purchase(const std::string& productId, const std::string& buyer) = 0;
  // Tells the store that the player has received the purchase.
  virtual void Complete(const std::string& transactionId) = 0;
  // Whether this system can bring earlier purchases back. `Restore` answers with the text of an error, or with none for success.
  virtual bool CanRestore() const = 0;
  virtual void Restore(Callback<void(std::optional<std::string>)> done) = 0;

  static std::shared_ptr<PurchaseStore> StandIn();
};

// The stand-in for the store, which takes no money. Purchases end one after the other, each with `outcome`; a derived class can ask the
// player instead. Paid purchases are kept in the data folder until they are complete.
class LocalPurchaseStore : public PurchaseStore, public std::enable_shared_from_this<LocalPurchaseStore> {
 public:
  enum class Outcome { Paid, Cancelled, Declined, PaidForNextStart };
  struct Offer {
    std::string title;
    double price = 0;
  };
  struct Order {
    std::string productId, transactionId, buyer;
  };

  // Gives the title and price of a product by its id; none when the store doesn't sell it. Without a catalogue, everything costs 0.99.
  Callback<std::optional<Offer>(const std::string&)> catalogue;
  std::string currency = "USD";
  Outcome outcome = Outcome::Paid;
  std::optional<InitializationFailureReason> refusal;
  bool canRestore = false;
  // Purchases that are paid but not complete.
  std::vector<Order> openOrders;

  void Start(const std::vector<InAppProductMetadata>& wanted, std::weak_ptr<Listener> newListener) override;
  const std::vector<StoreProduct>& Products() const override { return products; }
  void Purchase(const std::string& productId, const std::string& buyer) override;
  void Complete(const std::string& transactionId) override;
  bool CanRestore() const override { return canRestore; }
  void Restore(Callback<void(std::optional<std::string>)> done) override;

 protected:
  // Finds out how the purchase ends, and calls `Settle`.
  virtual void Ask(const StoreProduct&) { Settle(outcome); }
  void Settle(Outcome end);

 private:
  StoreProduct Product(const std::string& id) const;
  void Later(std::function<void()> action);
  void AskNext();
  void Deliver(const Order& order);
  void ReadOrders();
  void WriteOrders() const;

  std::weak_ptr<Listener> listener;
  std::vector<StoreProduct> products;
  std::vector<Order> asked;  // purchases that have begun; the first one is being settled
};

}  // namespace ludo
