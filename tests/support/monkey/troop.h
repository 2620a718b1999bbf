#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>

#include "platform/realtime/local_rooms.h"
#include "support/game_stage.h"
#include "support/monkey/books.h"
#include "support/monkey/circumstance.h"
#include "support/monkey/lots.h"
#include "support/monkey/sight.h"

namespace ludo {

class BackendContent;
class LudoPlayer;
namespace account_steps {
struct Somebody;
}

// A few monkeys with one device each, on a common clock, and the circumstances that happen to all of them. It collects the faults that they
// find. The same seed gives the same run, down to the frame.
struct Troop : Lots {
  static constexpr uint64_t Size = 4;        // the seeds 4n to 4n+3 play together
  static constexpr double LongestWait = 65;  // seconds until the backend's answer, with all attempts

  struct Options {
    uint64_t seed = 0;  // the seed of any player of the troop
    double minutes = 30;
    std::string only;                // the names of the circumstances; empty: drawn
    std::FILE* trace = nullptr;      // gets a line for everything that is done and booked
    std::filesystem::path pictures;  // where the screen of a player who fails is saved; empty: nowhere
  };
  struct Failure {
    uint64_t seed;
    std::string what;  // begins with the circumstances
  };

  explicit Troop(Options options);
  virtual ~Troop();
  // Plays until the time is up or a player fails.
  void Run();

  std::optional<Failure> failure;
  ScreenCensus screens;
  std::map<std::string, int> tally;  // how often entries of each kind were booked, and results seen

  // --- the circumstances ---
  bool Has(std::string_view circumstance) const;
  // Whether the caller has named the circumstances. They then happen often.
  bool IsTrial() const { return !options.only.empty(); }
  std::vector<const Circumstance*> Present(Circumstance::Kind kind) const;
  // Whether the players play with each other.
  bool IsTeam() const { return Has("club") || Has("crowd") || Has("friends") || Has("custom"); }
  // Whether they meet by searching for a match with the same choices.
  bool Seeks() const { return Has("club") || Has("crowd") || Has("custom"); }
  void SetLatency(double seconds);
  // Chooses what the configuration lacks for players who start the game from now on; 0: nothing.
  void ChangeConfiguration(int variant);
  // Lets hours or days pass. All devices share one clock, so all players put their phones away together.
  void PassNight(double seconds = 0);  // 0: a length by chance
  void Sleep(double seconds);
  void SkipTime(int64_t seconds);
  // Lets all requests fail for so many seconds: in this way, or in a random one.
  void SpoilBackend(double seconds, std::string_view way);
  void SpoilOneRequest();
  // The server is gone for some seconds, as at an update or after a crash.
  void RestartServer(LocalRooms::Ending ending) { RestartServer(ending, 0.2 + 15 * Share() * Share()); }
  // Stops the server for so long that the players lose their match. The game must take them back to it without a tap.
  void LoseServer(double seconds);
  bool IsServerAway() const { return serverBackAt > 0; }

  // --- for the monkeys ---
  // Called at the end of each frame of a monkey.
  virtual void LookBesides() {}
  Words shunned = {"Cheat"};  // targets that no monkey touches
  // Seconds that have been played; nights don't count.
  double Now() const;
  // By the backend's clock, in seconds of UTC.
  double Utc() const;
  // The start of the latest race, in seconds of UTC.
  int64_t StartOfRace() const;
  void Trace(const std::string& player, const std::string& line) const;
  virtual void Fail(const std::string& player, const std::string& what);
  bool IsSilent() const { return Now() < silentUntil; }
  // The words by which error lines refer to the backend's recent faults: all since `LongestWait` before `time`.
  Words RecentSymptoms(double time) const;
  // Fails when another device was shown other places in the result of this match.
  void CompareResult(const std::string& player, const std::string& match, const std::vector<LudoPlayer*>& seats);
  // Fails if another device plays this match by other rules.
  void CompareRules(const std::string& player, const std::string& match, const std::string& rules);
  // Lets other people, who have no device here, send the player gifts and follow the player's invitation, as far as the backend allows
  // that.
  void DoFavours(const std::string& userId);
  void SomebodyEnters(const Monkey& newcomer);
  // How the books name the match in this room, once it begins.
  std::string MatchIn(const std::string& room) const;
  // Whether the friends' room whose code was passed on still waits for guests.
  bool IsRoomOpen() const;
  TestBackend& Backend() { return stage->Backend(); }

  Monkey* running = nullptr;  // the player whose device is running its frame
  // What the players tell each other: the code of a room for friends and the link of an invitation.
  std::string roomCode, invitation;
  std::map<std::string, int> timesMade;  // by code: how many rooms for friends have had it; codes come again, as there are only thousands
  std::set<std::string> sharedAccounts;  // by name and by id
  std::vector<Monkey*> waiting;          // players at the Start button who wait for others

 protected:
  class SeededSecrets;

  void RestartServer(LocalRooms::Ending ending, double secondsAway);
  void On(size_t index, const std::function<void(GameStage&)>& action);
  void PlayFate();
  int64_t SecondsToEndOfRace() const;
  void OnError(const std::string& line);
  std::string Circumstances() const;

  Options options;
  std::unique_ptr<SeededSecrets> secrets;
  std::vector<const Circumstance*> present;
  std::vector<std::shared_ptr<const BackendContent>> poorerConfigurations;
  std::vector<std::unique_ptr<Monkey>> monkeys;
  std::unique_ptr<GameStage> stage;
  std::vector<std::unique_ptr<OtherDevice>> others;
  struct Result {
    std::map<int, int> places;  // by slot
    std::set<std::string> witnesses;
  };
  std::map<std::string, Result> results;                             // by match
  std::map<std::string, std::pair<std::string, std::string>> rules;  // by match: the player who has reported them first, and the rules
  std::vector<account_steps::Somebody> pals;                         // one at each provider
  std::map<std::string_view, double> symptoms;                       // words in error lines, and until when the fault behind them lasted
  int64_t nightMicros = 0;
  double nextFate = 0, fateAt = 0, silentUntil = -1e9, serverBackAt = 0;
  const Circumstance* fate = nullptr;  // the last one that happened to all players
  int invitedCount = 0, logListener;
};

}  // namespace ludo
