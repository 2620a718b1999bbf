/*
 * Plays a store without money: a purchase enters a queue, is asked about in a later engine call,
 * and is settled as paid or failed. Paid orders are written to a file before the game hears of
 * them and stay there until `Complete`, so that the next start can deliver them again. `Start`
 * must come first, since it sets the listener, fills the product list and empties the queue.
 */
#include "platform/outside/purchase_store.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>

#include "platform/base/guid.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/storage/files.h"

namespace ludo {

static std::filesystem::path OpenOrdersFile() { return std::filesystem::path(Device::DataFolder()) / "store_orders.txt"; }

// The receipt consists of three layers of JSON. Each one holds the next as a text.
static std::string ReceiptOf(const LocalPurchaseStore::Order& order) {
  using nlohmann::json;
  // For transaction 7 the innermost text holds the order id "ORDER-7". Each layer is dumped to a
  // string, so a reader has to parse three times.
  const json purchase = {{"orderId", "ORDER-" + order.transactionId}, {"productId", order.productId}};
  const json payload = {{"json", purchase.dump()}};
  return json{{"TransactionID", order.transactionId}, {"Payload", payload.dump()}}.dump();
}

std::shared_ptr<PurchaseStore> PurchaseStore::StandIn() { return std::make_shared<LocalPurchaseStore>(); }

void LocalPurchaseStore::Later(std::function<void()> action) { Engine::Get().CallAfter(0, Callback<void()>(this, std::move(action))); }

void LocalPurchaseStore::Start(const std::vector<InAppProductMetadata>& wanted, std::weak_ptr<Listener> newListener) {
  listener = std::move(newListener);
  asked.clear();
  products.clear();
  for (const InAppProductMetadata& definition : wanted) {
    const std::optional<Offer> offer = catalogue ? catalogue(definition.Id) : Offer{definition.Id, 0.99};
    if (offer) products.push_back({definition, true, offer->title, currency, offer->price, "", ""});
  }
  ReadOrders();
  Later([this] {
    const auto game = listener.lock();
    if (!game) return;
    if (refusal) return game->OnInitializeFailed(*refusal, "The store is closed");
    game->OnInitialized();
    // The loop runs over a copy, because the game may call `Complete` from `ProcessPurchase`,
    // which erases from `openOrders`.
    for (const Order& order : std::vector(openOrders)) Deliver(order);
  });
}

StoreProduct LocalPurchaseStore::Product(const std::string& id) const {
  for (const StoreProduct& product : products)
    if (product.definition.Id == id) return product;
  StoreProduct withdrawn;
  withdrawn.definition.Id = id;
  return withdrawn;
}

void LocalPurchaseStore::Purchase(const std::string& productId, const std::string& buyer) {
  asked.push_back({productId, NewGuid(), buyer});
  // Only a purchase that finds the queue empty starts the asking; later ones wait for `Settle`.
  if (asked.size() == 1) AskNext();
}

void LocalPurchaseStore::AskNext() {
  Later([this] {
    // A `Start` in the meantime may have emptied the queue.
    if (!asked.empty()) Ask(Product(asked.front().productId));
  });
}

void LocalPurchaseStore::Settle(Outcome end) {
  if (asked.empty()) return;
  const Order order = asked.front();
  asked.erase(asked.begin());
  // The next question is scheduled before the game hears of this order. If B waits behind A and
  // the game buys C while A is delivered, the queue then holds two, so `Purchase` doesn't ask
  // about B a second time.
  if (!asked.empty()) AskNext();
  if (end == Outcome::Paid || end == Outcome::PaidForNextStart) {
    openOrders.push_back(order);
    try {
      WriteOrders();
    } catch (const std::filesystem::filesystem_error&) {
      // The player must not pay for a purchase that can't be stored, because the next start would not know of it.
      openOrders.pop_back();
      end = Outcome::Declined;
    }
  }
  if (end == Outcome::Paid) return Deliver(order);
  // `PaidForNextStart` is reported as pending here, while its stored order waits for the next
  // `Start`.
  const auto reason = end == Outcome::Cancelled  ? PurchaseFailureReason::UserCancelled
                      : end == Outcome::Declined ? PurchaseFailureReason::PaymentDeclined
                                                 : PurchaseFailureReason::ExistingPurchasePending;
  if (const auto game = listener.lock()) game->OnPurchaseFailed(Product(order.productId), reason);
}

void LocalPurchaseStore::Deliver(const Order& order) {
  StoreProduct bought = Product(order.productId);
  bought.transactionId = order.transactionId;
  bought.buyer = order.buyer;
  bought.receipt = ReceiptOf(order);
  // A product that is no longer on offer isn't in the list, so nothing is replaced, but its order
  // is still delivered.
  std::ranges::replace_if(
      products, [&](const StoreProduct& product) { return product.definition.Id == order.productId; }, bought);
  if (const auto game = listener.lock()) game->ProcessPurchase(bought);
}

void LocalPurchaseStore::Complete(const std::string& transactionId) {
  std::erase_if(openOrders, [&](const Order& order) { return order.transactionId == transactionId; });
  WriteOrders();
}

void LocalPurchaseStore::Restore(Callback<void(std::optional<std::string>)> done) {
  Later([done] { done(std::nullopt); });
}

void LocalPurchaseStore::ReadOrders() {
  const auto text = Device::DataFolder().empty() ? std::nullopt : ReadFile(OpenOrdersFile());
  if (!text) return;
  openOrders.clear();
  std::istringstream lines(*text);
  const auto read = [&](std::string& word, char end) { return static_cast<bool>(std::getline(lines, word, end)); };
  // The product id comes last and runs to the end of the line, so it may hold spaces; the two
  // words before it may not. The line "t1 p7 coin pack" gives the product "coin pack".
  for (Order order; read(order.transactionId, ' ') && read(order.buyer, ' ') && read(order.productId, '\n');) openOrders.push_back(order);
}

void LocalPurchaseStore::WriteOrders() const {
  if (Device::DataFolder().empty()) return;
  std::string text;
  for (const Order& order : openOrders) text += order.transactionId + " " + order.buyer + " " + order.productId + "\n";
  ReplaceFile(OpenOrdersFile(), text);
}

}  // namespace ludo
