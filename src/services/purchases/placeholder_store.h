#pragma once

#include "platform/outside/purchase_store.h"

namespace ludo {

// The stand-in store as a player sees it: it sells the configuration's packs at their prices, and its sheet lets the player choose how the
// purchase ends.
class PlaceholderStore : public LocalPurchaseStore {
 public:
  PlaceholderStore();

 protected:
  void Ask(const StoreProduct& product) override;
};

}  // namespace ludo
