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

// A few monkeys with a device each, on one clock, and what befalls them all. It collects what they find. The same seed gives the same run,
// to the frame.
struct Troop : Lots {
  static constexpr uint64_t Size = 4;        // the seeds 4n to 4n+3 play together
  static constexpr double LongestWait = 65;  // for an answer of the backend, with all attempts

  struct Options {
    uint64_t seed = 0;  // of any of its players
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
  std::map<std::string, int> tally;  // how often claims of each kind were booked, and results seen

  // --- the circumstances ---
  bool Has(std::string_view circumstance) const;
  // They were named, and are to come often.
  bool IsTrial() const { return !options.only.empty(); }
  std::vector<const Circumstance*> Present(Circumstance::Kind kind) const;
  // Its players have come to play with each other.
  bool IsTeam() const { return Has("club") || Has("crowd") || Has("friends") || Has("custom"); }
  // They do so by searching with the same choices.
  bool Seeks() const { return Has("club") || Has("crowd") || Has("custom"); }
  void SetLatency(double seconds);
  // What the configuration lacks for players who start from now on; 0: nothing.
  void ChangeConfiguration(int variant);
  // The clock is everybody's, so all put their phones away together.
  void PassNight(double seconds = 0);  // 0: a length by chance
  void Sleep(double seconds);
  void SkipTime(int64_t seconds);
  // Lets all requests fail for so many seconds: in this way, or in a random one.
  void SpoilBackend(double seconds, std::string_view way);
  void SpoilOneRequest();
  // The server is gone for some seconds, as at an update or after a crash.
  void RestartServer(LocalRooms::Ending ending) { RestartServer(ending, 0.2 + 15 * Share() * Share()); }
  // For so long that the players in a match have to find back to it, which they do without a tap.
  void LoseServer(double seconds);
  bool IsServerAway() const { return serverBackAt > 0; }

  // --- for the monkeys ---
  // At the end of each of its frames.
  virtual void LookBesides() {}
  Words shunned = {"Cheat"};  // what none of them touches
  // Seconds that have been played; nights don't count.
  double Now() const;
  // By the backend's clock, in seconds of UTC.
  double Utc() const;
  // Of the last one that has begun, in seconds of UTC.
  int64_t StartOfRace() const;
  void Trace(const std::string& player, const std::string& line) const;
  virtual void Fail(const std::string& player, const std::string& what);
  bool IsSilent() const { return Now() < silentUntil; }
  // What error lines say of the faults that the backend has had since the longest wait before that time.
  Words RecentSymptoms(double time) const;
  // Fails when another device was shown other places in the result of this match.
  void CompareResult(const std::string& player, const std::string& match, const std::vector<LudoPlayer*>& seats);
  // The same for the rules that a match is played by.
  void CompareRules(const std::string& player, const std::string& match, const std::string& rules);
  // People who have no device here send the player gifts and follow their invitation, as far as the backend lets them.
  void DoFavours(const std::string& userId);
  void SomebodyEnters(const Monkey& newcomer);
  // How the books name the match in this room, once it begins.
  std::string MatchIn(const std::string& room) const;
  // Whether the room whose code is known still waits for guests.
  bool IsRoomOpen() const;
  TestBackend& Backend() { return stage->Backend(); }

  Monkey* running = nullptr;  // whose device has its turn
  // What they tell each other: the code of a room for friends and the link of an invitation.
  std::string roomCode, invitation;
  std::map<std::string, int> timesMade;  // by the codes of rooms for friends, of which there are only thousands
  std::set<std::string> sharedAccounts;  // by name and by id
  std::vector<Monkey*> waiting;          // at the Start button, for others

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
  std::map<std::string, std::pair<std::string, std::string>> rules;  // by match: who has told them, and what they are
  std::vector<account_steps::Somebody> pals;                         // one at each provider
  std::map<std::string_view, double> symptoms;                       // and until when they were brought about
  int64_t nightMicros = 0;
  double nextFate = 0, fateAt = 0, silentUntil = -1e9, serverBackAt = 0;
  const Circumstance* fate = nullptr;  // the last one
  int invitedCount = 0, logListener;
};

}  // namespace ludo
