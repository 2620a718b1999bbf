#pragma once

#include "data/records/player_data.h"

namespace ludo {

// Gives the bots of a match their names and faces.
class AIPlayersUtils {
 public:
  // Takes one of the profiles that are still free, at random and out of the list. When there is none left, makes a numbered one and
  // returns false.
  bool SelectAiPlayerProfile(int index, DataList<PlayerData>& availableAIPlayerProfiles, const std::vector<std::string>& avatarUrls,
                             std::shared_ptr<PlayerData>& selectedAiPlayer) const;
  // "AI Player 1" for index 0.
  std::shared_ptr<PlayerData> GetDefaultAiPlayerProfile(int index, const std::vector<std::string>& avatarUrls) const;
};

}  // namespace ludo
