/*
 * Lets a simulated player go through the game from a first launch, to see whether the cities can
 * be reached and in how many matches. Journey holds the game and the player, and repeats one
 * cycle: choose a match, play it to its result, go back to the set-up. One bench follows a single
 * seed to the last city and watches errors and memory. The other starts a new Journey for each
 * seed and stops at the second city.
 */
#include <algorithm>
#include <cstdio>

#include "bench.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "platform/base/random.h"
#include "platform/device/device.h"
#include "support/sensible_player.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Plays as a new player on a new device, at five frames a second, without drawing them. Prints a line for each match to the error stream.
class Journey {
 public:
  explicit Journey(int seed) {
    game.clock->SetFrameMicros(200'000);
    // Each life gets the next seed: journey 3 uses 3000, 3001 and so on, and meets the seeds of
    // journey 4 only after a thousand lives. The lambda is mutable because it keeps that counter.
    game.onEveryLife = [life = static_cast<uint64_t>(seed) * 1000]() mutable { Random::Seed(life++); };
    game.Backend().remembersRequests = false;
    game.Start();
  }

  // Plays until so many cities are open; false when the player gets stuck, or gives up.
  bool PlayToCity(int cities) {
    // Progress carries over between calls, so a later call with more cities continues the same
    // journey. The limit of matches counts from its beginning, too.
    while (SensiblePlayer::Cities() < cities)
      if (player.matches == MatchesOfPatience || !PlayMatch()) return false;
    return true;
  }
  double MemoryGrowthMb() const { return static_cast<double>(memoryKb - settledMemoryKb) / 1024; }

  GameStage game;
  SensiblePlayer player{game};

 private:
  static constexpr int MatchesOfPatience = 1000, MatchesToSettle = 10;

  bool PlayMatch() {
    if (!player.ChooseMatch() || !player.PlayToResult()) return false;
    const std::string city = GameData::CurrentRoom()->roomName;
    const bool hasWon = !GameData::RewardData()->chests.empty();
    if (!player.GoToSetUp()) return false;
    memoryKb = Device::ProcessMemoryKb();
    // The baseline follows the memory through match 10 and then stays, so a shorter journey
    // reports a growth of 0.
    if (player.matches <= MatchesToSettle) settledMemoryKb = memoryKb;
    const UserProfile& user = GameStage::User();
    std::fprintf(stderr, "match %d in %s, %s: level %d, %d exp, %d coins, %d cities, %.1f MB\n", player.matches, city.c_str(),
                 hasWon ? "won" : "lost", user.level, user.exp, user.coins, SensiblePlayer::Cities(), static_cast<double>(memoryKb) / 1024);
    return true;
  }

  int64_t memoryKb = 0, settledMemoryKb = 0;
};

const Bench journey("journey", "a sensible player, of this seed, from the first launch to the last city", [](int seed) {
  Journey one(seed);
  bool hasArrived = one.PlayToCity(2);
  const int matchesToSecondCity = one.player.matches;
  // A player who has not reached the second city is not sent any further.
  hasArrived = hasArrived && one.PlayToCity(static_cast<int>(GameStage::Config().roomsData.size()));
  Bench::Print("journey_failed", !hasArrived || !one.game.errors.empty() || !one.player.problems.empty() || GameStage::HasFailure());
  Bench::Print("journey_matches", one.player.matches);
  Bench::Print("journey_matches_to_second_city", matchesToSecondCity);
  Bench::Print("journey_days_without_coins", one.player.daysWithoutCoins);
  Bench::Print("journey_memory_growth_mb", one.MemoryGrowthMb());
});

const Bench secondCity("second-city", "so many journeys, as far as the second city", [](int count) {
  std::vector<double> matches;
  int late = 0;
  for (int seed = 1; seed <= (count > 0 ? count : 40); seed++) {
    Journey one(seed);
    // A journey that gets stuck counts as late, however few matches it had. With 3 late ones of
    // 40, the bench prints 7.5 percent.
    late += !one.PlayToCity(2) || one.player.matches > 5;
    matches.push_back(one.player.matches);
  }
  Bench::Print("second_city_matches", Bench::Median(matches));
  Bench::Print("second_city_matches_worst", std::ranges::max(matches));
  Bench::Print("second_city_late_percent", 100.0 * late / static_cast<double>(matches.size()));
});

}  // namespace
}  // namespace ludo
