#pragma once

#include "data/records/player_data.h"

namespace ludo {

// Gives the bots of a match their names and faces.
class AIPlayersUtils {
 public:
  // Takes a random profile out of the list of free ones. If the list is empty, makes a numbered profile and returns false.
  bool SelectAiPlayerProfile(int index, DataList<PlayerData>& availableAIPlayerProfiles, const std::vector<std::string>& avatarUrls,
                             std::shared_ptr<PlayerData>& selectedAiPlayer) const;
  // "AI Player 1" for index 0.
  std::shared_ptr<PlayerData> GetDefaultAiPlayerProfile(int index, const std::vector<std::string>& avatarUrls) const;
};

}  // namespace ludo
