#include "race/race_opponents.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/player_data.h"
#include "data/records/user_profile.h"
#include "platform/base/random.h"

namespace ludo::race_opponents {

namespace {

// The lowest target of points that an opponent can have, as a share of the highest.
constexpr float PercentMaxPointOfBot = 0.5F;

// Picks an opponent and takes them out of the pool. Two opponents with the same picture would look like one person. So a picture comes
// again only when all others have been used, and the user's own picture comes last.
std::shared_ptr<PlayerData> Draw(DataList<PlayerData>& pool, std::set<std::string>& seen, const std::string& ownFace) {
  const auto isSeen = [&](const auto& player) { return seen.contains(player->avatarUrl); };
  if (std::ranges::all_of(pool, isSeen)) seen = {ownFace};
  if (std::ranges::all_of(pool, isSeen)) seen.clear();
  DataList<PlayerData> choices = pool;
  std::erase_if(choices, isSeen);
  std::shared_ptr<PlayerData> drawn = Random::Pick(choices);
  seen.insert(drawn->avatarUrl);
  std::erase(pool, drawn);
  return drawn;
}

// Rounds to the nearest whole number. Halves go to the even one.
int RoundToEven(float value) { return static_cast<int>(std::nearbyint(value)); }

}  // namespace

DataList<LeaderBoardPlayerData> Create(const LeaderBoardConfig& definition) {
  const ConfigData& config = *DataManager::Instance()->configData;
  DataList<PlayerData> pool = config.aiPlayersData;
  const std::string& ownFace = DataManager::Instance()->Profile().userAvatarUrl;
  std::set<std::string> seen = {ownFace};
  DataList<LeaderBoardPlayerData> opponents;
  for (int i = 0; i < definition.maximumOfBot; i++) {
    auto opponent = std::make_shared<LeaderBoardPlayerData>();
    opponent->MaxPoint =
        Random::Int(static_cast<int>(PercentMaxPointOfBot * static_cast<float>(definition.maxBotPoint)), definition.maxBotPoint);
    opponent->IsChasingBot = i < definition.totalChasingBots;
    if (pool.empty()) {
      if (!config.avatarUrls.empty()) opponent->AvatarUrl = Random::Pick(config.avatarUrls);
      opponent->PlayerName = DataManager::GeneratePlayerRandomName();
    } else {
      const auto drawn = Draw(pool, seen, ownFace);
      opponent->PlayerName = drawn->playerName;
      opponent->AvatarUrl = drawn->avatarUrl;
    }
    opponents.push_back(opponent);
  }
  return opponents;
}

int PointsOnSchedule(const LeaderBoardConfig& definition, int maxPoint, float elapsed, float duration) {
  if (elapsed <= 0 || maxPoint <= 0) return 0;
  const float fasterShare = definition.fasterProgressRequirementShare, fasterTime = definition.fasterProgressTime * duration;
  const auto target = static_cast<float>(maxPoint);
  if (elapsed <= fasterTime) return std::max(0, RoundToEven(fasterShare / fasterTime * target * elapsed));
  // An opponent with a high target goes on gaining points until the end. One with the lowest target gains none from here on, so that a weak
  // player can also beat an opponent.
  const auto highest = static_cast<float>(definition.maxBotPoint), lowest = PercentMaxPointOfBot * highest;
  const float endurance = std::clamp((target - lowest) / (highest - lowest), 0.0F, 1.0F);
  const float finalShare = std::pow(fasterShare, 1 - endurance);
  const float rest = std::min(1.0F, (elapsed - fasterTime) / (duration - fasterTime));
  return std::max(0, RoundToEven((fasterShare + (finalShare - fasterShare) * rest) * target));
}

void Advance(LeaderBoardData& race, int64_t now) {
  const Schedule::Window window = race.schedule->Occurs(now);
  const bool isOver = window.end > 0 && now >= window.end;
  if (!window.isOpen && !isOver) return;
  const auto elapsed = static_cast<float>(now - window.start), duration = static_cast<float>(window.end - window.start);
  const int userPoints = race.GetUserPointsInLeaderBoard();
  for (const auto& opponent : race.listPlayers) {
    if (opponent->IsUser) continue;
    int points = PointsOnSchedule(*race.LeaderBoardConfig, opponent->MaxPoint, elapsed, duration);
    if (opponent->IsChasingBot) {
      if (!isOver) points = userPoints >= points ? Random::Int(points, userPoints) : Random::Int(userPoints + 1, points + 1);
      points = std::max(points, opponent->Point);
    }
    opponent->Point = std::min(points, opponent->MaxPoint);
  }
}

}  // namespace ludo::race_opponents
