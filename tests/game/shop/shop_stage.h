#pragma once

#include "screens/shop/shop_view.h"
#include "support/game_stage.h"

namespace ludo {

// The game with a player of level 5 in the lobby, and the way into the shop.
class ShopStage : public GameStage {
 protected:
  static constexpr int Coins = 1000, Gems = 30;

  void StartPlayer() { StartInLobby({.level = 5, .coins = Coins, .gems = Gems}); }
  static ShopView& Shop() { return *ViewManager::Instance()->Get<ShopView>(); }
  void OpenShop(ShopCategory category = ShopCategory::Default) {
    Frames(3);
    Shop().SetOpenCategory(category);
    ViewManager::Instance()->Change<ShopView>();
    Wait(0.3);
  }
};

}  // namespace ludo
