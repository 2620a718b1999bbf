#pragma once

#include <sstream>

#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "support/game_stage.h"
#include "support/test_backend.h"

namespace ludo {

// The game, with a function that describes everything a player owns, for comparisons.
class StartStage : public GameStage {
 public:
  // Everything that the player would miss.
  static std::string Belongings() {
    const UserProfile& user = User();
    std::ostringstream text;
    text << user.UserPublicId() << " " << user.playerName << ": " << user.coins << " coins, " << user.gems << " gems, level " << user.level
         << " with " << user.exp << ", up to " << user.lastUnlockedRoom->id;
    for (const auto& [type, items] : Config().collectionItemsData)
      for (const auto& item : items)
        if (const int count = CountOf(item->id)) text << ", " << count << " " << item->id;
    return text.str();
  }
};

}  // namespace ludo
