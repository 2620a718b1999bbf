#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <random>
#include <set>

#include "support/game_stage.h"
#include "support/monkey/sight.h"

namespace ludo {

class LudoPlayer;
class Monkey;
namespace account_steps {
struct Somebody;
}

// A few monkeys with a device each, on one clock and one backend, and the mishaps that befall them all: nights, and a backend that fails.
// It collects what they find. The same seed gives the same run, to the frame.
struct Troop {
  static constexpr uint64_t Size = 4;        // the seeds 4n to 4n+3 play together
  static constexpr double LongestWait = 65;  // for an answer of the backend, with all attempts

  struct Options {
    uint64_t seed = 0;  // of any of its players
    double minutes = 30;
    std::FILE* trace = nullptr;      // gets a line for everything that is done and booked
    std::filesystem::path pictures;  // where the screen of a player who fails is saved; empty: nowhere
  };
  struct Failure {
    uint64_t seed;
    std::string what;
  };

  explicit Troop(Options options);
  ~Troop();
  // Plays until the time is up or somebody fails.
  void Run();

  std::optional<Failure> failure;
  ScreenCensus screens;
  std::map<std::string, int> tally;  // how often claims of each kind were booked, and results seen

  // --- for the monkeys ---
  // Seconds that have been played; nights don't count.
  double Now() const;
  int64_t Day() const;
  // Of the last one that has begun, in seconds of UTC.
  int64_t StartOfRace() const;
  void Trace(const std::string& player, const std::string& line) const;
  void Fail(const std::string& player, const std::string& what);
  // Whether the backend has worked for so many seconds.
  bool IsCalmFor(double seconds) const { return Now() - seconds >= backendFailsUntil; }
  // What error lines say of the faults that the backend has had since the longest wait before that time.
  Words RecentSymptoms(double time) const;
  // Fails when another device was shown other places in the result of this room.
  void CompareResult(const std::string& player, const std::string& room, const std::vector<LudoPlayer*>& seats);
  // People who have no device here send the player gifts and follow their invitation, as far as the backend lets them.
  void DoFavours(const std::string& userId);
  TestBackend& Backend() { return stage->Backend(); }

  // Its monkeys sign in to accounts of one city, and mostly play against each other.
  bool IsClub() const { return options.seed / Size % 3 == 0; }

  Monkey* running = nullptr;  // whose device has its turn
  // What they tell each other: the code of a room for friends, the link of an invitation, and when to press Start so as to meet.
  std::string roomCode, invitation;
  double meetingTime = 0;
  Monkey* waiting = nullptr;  // for somebody to meet

 private:
  class SeededSecrets;

  void On(size_t index, const std::function<void(GameStage&)>& action);
  void PlayFate();
  void PassNight();
  int64_t SecondsToEndOfRace() const;
  void OnError(const std::string& line);

  Options options;
  std::unique_ptr<SeededSecrets> secrets;
  std::mt19937_64 chance;
  std::vector<std::unique_ptr<Monkey>> monkeys;
  std::unique_ptr<GameStage> stage;
  std::vector<std::unique_ptr<OtherDevice>> others;
  struct Result {
    std::map<int, int> places;  // by slot
    std::set<std::string> witnesses;
  };
  std::map<std::string, Result> results;        // by room
  std::vector<account_steps::Somebody> pals;    // one at each provider
  std::map<std::string_view, double> symptoms;  // and until when they were brought about
  int64_t nightMicros = 0;
  double nextFate = 0, backendFailsUntil = -1e9;
  int invitedCount = 0, logListener;
};

}  // namespace ludo
