/*
 * Gives a bot a random profile from the caller's list and removes it there, so that one entry
 * isn't handed out twice.
 */
#include "engine/generator/ai_players_utils.h"

#include "data/enums/match.h"
#include "platform/base/random.h"

namespace ludo {

bool AIPlayersUtils::SelectAiPlayerProfile(int index, DataList<PlayerData>& availableAIPlayerProfiles,
                                           const std::vector<std::string>& avatarUrls,
                                           std::shared_ptr<PlayerData>& selectedAiPlayer) const {
  if (availableAIPlayerProfiles.empty()) {
    selectedAiPlayer = GetDefaultAiPlayerProfile(index, avatarUrls);
    return false;
  }
  // `chosen` is used as an index, so it has to stay below the size: 0, 1 or 2 for three profiles.
  const int chosen = Random::Int(0, static_cast<int>(availableAIPlayerProfiles.size()));
  selectedAiPlayer = availableAIPlayerProfiles[static_cast<size_t>(chosen)];
  availableAIPlayerProfiles.erase(availableAIPlayerProfiles.begin() + chosen);
  return true;
}

// With three pictures, index 4 gives "AI Player 5" and the picture at 4 % 3 = 1. A negative index
// or an empty list of pictures gives an empty URL.
std::shared_ptr<PlayerData> AIPlayersUtils::GetDefaultAiPlayerProfile(int index, const std::vector<std::string>& avatarUrls) const {
  auto profile = std::make_shared<PlayerData>();
  // With more bots than pictures, the pictures are used again.
  const std::string url = avatarUrls.empty() || index < 0 ? "" : avatarUrls[static_cast<size_t>(index) % avatarUrls.size()];
  profile->Init(EPlayerType::AI, "AI Player " + std::to_string(index + 1), url, false);
  return profile;
}

}  // namespace ludo
