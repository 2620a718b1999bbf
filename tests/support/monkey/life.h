#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "support/monkey/troop.h"

namespace ludo {

class LongtimePlayer;

// A household and a friend through the days of a calendar. Anna plays some minutes on most days, with the new phone from spring on, now and
// then with the family's tablet, and once more with the old phone. She meets Ben for a match each week. There are a holiday without a
// network, a server that restarts every night and comes back once from last week's backup, new content every other week and a new app every
// month. Sensible players play, monkeys roam for some minutes, and the auditors look over their shoulders all the time.
// A shorter life has the same events, closer together. One seed gives one life. A player who meets a fault goes on with what they have.
class Life : public Troop {
 public:
  struct Plan {
    uint64_t seed = 0;
    int days = 365;
    std::FILE* trace = nullptr;
    std::filesystem::path pictures;  // of screens on which the players didn't know how to go on
  };
  explicit Life(const Plan& plan);
  ~Life() override;

  void Live();

  struct Fault {
    std::string what;
    int firstDay, lastDay, days = 1;
  };
  std::map<std::string, Fault> faults;  // by what those of a kind have in common
  // What the game has told the players of, in its words, and how often.
  std::map<std::string, int> Problems() const;

 private:
  enum Seat : size_t { OldPhone, Tablet, FriendsPhone, NewPhone };

  void Fail(const std::string& player, const std::string& what) override;
  void LookBesides() override;

  // --- the calendar ---
  void LiveOneDay();
  int DayOf(int dayOfYear) const { return dayOfYear * plan.days / 365; }
  bool IsBetween(int dayOfYear, int next) const { return day >= DayOf(dayOfYear) && day < DayOf(next); }
  void WaitFor(double hour);
  void RenewServer();
  std::shared_ptr<const BackendContent> ContentOfToday();
  void Report();

  // --- a sitting ---
  // Lets a player play on a device, from the launch to the end of the app.
  void Sit(Seat at, int matches, double roaming, double secondsWithoutNetwork);
  void PlayTogether(Seat annas);
  // Starts the game and comes to the lobby, through the match that was left.
  bool Open(Seat at, GameStage& device);
  bool FinishOldMatch(Seat at);
  void PlayMatches(LongtimePlayer& player, int count);
  void SeeToAccount(Seat at);
  void Roam(Monkey& monkey, double seconds);
  // What the player can't do is a fault.
  void Try(Seat at, GameStage& device, const std::function<void()>& action);
  // Who has the frame that is running.
  Seat Sitting() const;

  const Plan plan;
  std::filesystem::path server, backup;
  std::vector<std::unique_ptr<LongtimePlayer>> players;
  int day = 0, lowestFee = 0;
  std::map<Seat, int> versions;         // of the app, by month
  std::map<Seat, bool> isSettled;       // the game has started there, and has no reason to do so again
  std::optional<Seat> home;             // of Anna's account, once she has one
  std::shared_ptr<UserDataModel> anna;  // at the end of her last sitting
  struct Race {
    std::string name;
    int points = 0;
    int64_t end = 0;
  };
  std::map<bool, Race> races;  // that are joined: Anna's, and the friend's
  struct Totals {
    int starts = 0, matches = 0;
    double startSeconds = 0;
  } totals;  // since the last report
};

}  // namespace ludo
