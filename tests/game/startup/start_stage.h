#pragma once

#include <sstream>

#include "platform/outside/analytics.h"
#include "support/game_stage.h"
#include "support/test_backend.h"

namespace ludo {

// The game with an ear on its analytics, and a way to compare a player with themselves.
class StartStage : public GameStage {
 public:
  StartStage() {
    onEveryLife = [this] { Outside<Analytics>::Use(analytics = std::make_shared<LocalAnalytics>()); };
  }

  // Of this app life.
  std::vector<LocalAnalytics::Event> Sent(std::string_view name) const {
    std::vector<LocalAnalytics::Event> events = analytics->events;
    std::erase_if(events, [&](const auto& event) { return event.name != name; });
    return events;
  }
  // Everything that the player would miss.
  static std::string Belongings() {
    const UserData& user = User();
    std::ostringstream text;
    text << user.UserPublicId() << " " << user.playerName << ": " << user.coins << " coins, " << user.gems << " gems, level " << user.level
         << " with " << user.exp << ", up to " << user.lastUnlockedRoom->id;
    for (const auto& [type, items] : Config().collectionItemsData)
      for (const auto& item : items)
        if (const int count = CountOf(item->id)) text << ", " << count << " " << item->id;
    return text.str();
  }

  std::shared_ptr<LocalAnalytics> analytics;
};

}  // namespace ludo
