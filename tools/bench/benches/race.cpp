/*
 * Estimates how a race ends for players of different diligence and stakes. A few duels are really
 * played to collect samples of points, freed of their stake. Race then draws from these samples
 * again and again and ranks each sum against newly created opponents. This separates the slow
 * part, playing, from the thousand quick races behind each figure.
 */
#include <algorithm>
#include <cstdio>
#include <numeric>

#include "bench.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/features.h"
#include "data/records/leaderboard.h"
#include "data/records/match_start.h"
#include "platform/base/random.h"
#include "race/leader_board_manager.h"
#include "race/race_opponents.h"
#include "support/sensible_player.h"

namespace ludo {
namespace {

// Plays so many duels, and returns the race points that the player has picked up in each, divided by the stake's multiplier.
std::vector<int> PlayForPoints(int matches) {
  GameStage game;
  game.clock->SetFrameMicros(200'000);
  game.clock->SetUtc(1'767'574'800'000'000);  // an hour after the beginning of a race
  game.StartInLobby({.level = 20, .coins = 100'000'000, .cities = 5, .finishedMatches = 100});
  game.WaitFor("JoinRace");
  game.Wait(0.5);
  game.Tap("JoinRace");
  LeaderBoardManager& races = *LeaderBoardManager::Instance();
  SensiblePlayer player(game);
  std::vector<int> points;
  // Ends early if the player can't go on, so there may be fewer samples than asked for, or none.
  while (std::ssize(points) < matches && player.GoToSetUp() && player.ChooseMatch()) {
    const int before = races.GetUserScore();
    if (!player.PlayToResult()) break;
    // Dividing by the multiplier makes the samples comparable: 60 points at a stake of x3 are kept
    // as 20, which Race can multiply by any other stake.
    points.push_back((races.GetUserScore() - before) / GameData::Match().feeMultiplier->multiplierCoef);
  }
  return points;
}

// Simulates how races end for a player who plays so many matches a week, always with the same stake.
void Race(const LeaderBoardConfig& definition, const std::vector<int>& points, int stake, int matchesAWeek) {
  constexpr int races = 1000, secondsOfWeek = 7 * 24 * 3600;
  // Scales the weekly number to the length of the race and rounds down: 20 a week in a race of
  // three days are 20 * 3 / 7, so 8 matches.
  const int matches = static_cast<int>(matchesAWeek * definition.schedule->Duration() / secondsOfWeek);
  std::vector<double> ranks;
  for (int race = 0; race < races; race++) {
    int own = 0;
    for (int match = 0; match < matches; match++) own += stake * Random::Pick(points);
    const auto opponents = race_opponents::Create(definition);
    // Only opponents with more points are ahead, so a tie favours the player: 50 points against
    // 60, 50 and 40 make rank 2.
    ranks.push_back(1 + static_cast<double>(std::ranges::count_if(opponents, [&](const auto& one) {
                      return race_opponents::PointsOnSchedule(definition, one->MaxPoint, 1, 1) > own;
                    })));
  }
  std::printf("  %2d a week: rank %2.0f, first in %3d %%", matchesAWeek, Bench::Median(ranks),
              static_cast<int>(std::ranges::count(ranks, 1) * 100 / races));
}

const Bench race("race", "points of so many duels, and how races end with them", [](int count) {
  const std::vector<int> points = PlayForPoints(count > 0 ? count : 40);
  // Without samples there would be nothing to draw from, and the average would divide by zero.
  if (points.empty()) return;
  Bench::Print("race_points_a_match",
               static_cast<double>(std::accumulate(points.begin(), points.end(), 0)) / static_cast<double>(points.size()));
  GameStage game;
  game.StartInLobby({.level = 20});
  for (const auto& definition : GameStage::Config().leaderBoardConfigs) {
    std::printf("%s\n", definition->displayName.c_str());
    for (const auto& stake : GameStage::Config().feeMultipliersData) {
      std::printf("stake x%-2d", stake->multiplierCoef);
      // Race prints no line break, so the four numbers of matches share the line of their stake.
      for (const int matches : {10, 20, 35, 60}) Race(*definition, points, stake->multiplierCoef, matches);
      std::printf("\n");
    }
  }
});

}  // namespace
}  // namespace ludo
