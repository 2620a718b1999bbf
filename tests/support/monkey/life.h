#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"

namespace ludo {

// A household and a friend through the days of a calendar: some minutes on most days, a holiday without a network, another phone now and
// then, a server that restarts every night, and new content every other week. A sensible player plays the matches, a monkey roams for some
// minutes, and the auditor looks over their shoulders all the time. Whoever fails goes on with what they have. One seed gives one life.
class Life : public Troop {
 public:
  struct Plan {
    uint64_t seed = 0;
    int days = 365;
    std::string without;  // events that are left out, with commas between them
    std::FILE* trace = nullptr;
    std::filesystem::path pictures;  // of screens on which the player didn't know how to go on; empty: nowhere
    double underground = 0.1;        // the share of days that begin without a network
    double wholeMatches = 0.3;       // the share that is played to its end; the rest is decided by lot after half a minute
  };
  explicit Life(const Plan& plan);
  ~Life() override;

  void Live();
  // Of the game's content, by the last sitting.
  std::string LeftToDo() const;

  struct Fault {
    std::string what;
    int day, times = 1, lastDay = 0;
  };
  std::map<std::string, Fault> faults;  // by what they have in common
  std::map<std::string, int> problems;  // that the screen has told of

  void LookBesides() override;

 protected:
  void NoteFailure(const std::string& player, const std::string& what) override;

 private:
  struct Hands;
  enum Seat : size_t { Phone, Tablet, FriendsPhone, NewPhone };
  struct Totals {
    int sessions = 0, matches = 0, won = 0, gifts = 0, together = 0, offline = 0, daysWithoutCoins = 0;
    int64_t stakesLost = 0;
    double matchSeconds = 0, startSeconds = 0, seconds = 0;
  };

  double Share() { return static_cast<double>(lots() >> 11) / (1ULL << 53); }
  bool Happens(double probability) { return Share() < probability; }
  int Between(int least, int most) { return least + static_cast<int>(lots() % static_cast<uint64_t>(most - least + 1)); }
  bool Meets(std::string_view event) const { return plan.without.find(event) == std::string::npos; }

  void LiveOneDay();
  std::string AccountOf(Seat at) const { return (at == FriendsPhone ? "Ben" : "Anna") + std::to_string(plan.seed); }
  // A shorter life has the same events, closer together.
  int DayOf(int dayOfYear) const { return dayOfYear * plan.days / 365; }
  void PassTime(double seconds);
  void RestartServer(bool isSetBack);
  std::shared_ptr<const BackendContent> ContentOf(int fortnight);

  // One sitting of somebody on a device, from the launch to the end of the app.
  void Sit(Seat device, int matches, double roaming);
  bool Arrive(GameStage& device, Monkey& monkey);
  bool PlayMatch(GameStage& device, Hands& hands);
  // Against a bot on this device.
  void StartFreeMatch(GameStage& device);
  // Out of the match that was left at the last sitting.
  bool FinishOldMatch(GameStage& device, Hands& hands);
  bool TakeGift(GameStage& device, Hands& hands);
  // Closes what tells of a problem, and remembers its words.
  bool ReadProblem(GameStage& device);
  bool GoToSetUp(GameStage& device, Hands& hands);
  // From the set-up to a lobby that waits for a tap.
  void GoToLobby(GameStage& device);
  void Roam(Monkey& monkey, double seconds);
  // Binds the account, or fetches it to this device.
  void SeeToAccount(Seat at, GameStage& device);
  // One more match against each other, in a room of friends.
  void PlayTogether();
  void Report(GameStage& device);
  void Try(GameStage& device, const std::string& what, const std::function<void()>& action);

  const Plan plan;
  std::mt19937_64 lots;
  std::filesystem::path server, backup;
  std::vector<std::unique_ptr<Hands>> hands;
  Seat annas = Phone;                 // where she plays
  std::map<std::string, Seat> homes;  // of the accounts, by name
  int day = 0, lowestFee = 0, feeSeen = 0;
  bool isOnline = true;
  bool isSettled = false;  // the game has started, and has no reason to do so again
  double networkBackAt = 1e18;
  std::shared_ptr<UserDataModel> kept;  // of her last sitting
  Totals month;
  struct Race {
    std::string name;
    int points = 0;
    int64_t end = 0;
  };
  std::map<Seat, Race> races;  // that is joined, when the lobby was seen last
  Seat sitting = Phone;
  std::map<Seat, int> versions;  // of the app, by month
};

}  // namespace ludo
