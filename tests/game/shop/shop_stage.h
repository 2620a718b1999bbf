#pragma once

#include <algorithm>

#include "platform/outside/analytics.h"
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
  void TapAndWait(const std::string& widget, double seconds = 0.4) {
    Tap(widget);
    Wait(seconds);
  }
  // The analytics events of this name in this life.
  static std::vector<LocalAnalytics::Event> Sent(std::string_view name) {
    auto events = dynamic_cast<LocalAnalytics&>(Outside<Analytics>::Get()).events;
    std::erase_if(events, [&](const auto& event) { return event.name != name; });
    return events;
  }
};

}  // namespace ludo
