#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "support/monkey/troop.h"

namespace ludo {

class LongtimePlayer;

// Simulates a household and a friend over a year. Anna plays some minutes on most days, with the new phone from spring on, now and then
// with the family's tablet, and once more with the old phone. She meets Ben for a match each week. There are a holiday without a network, a
// server that restarts every night and once goes back to last week's backup, new content every other week and a new app every month.
// Sensible players play, monkeys tap at random for some minutes, and the auditors check everything all the time.
// A shorter life has the same events, closer together. The same seed gives the same life. After a fault, the player goes on with what they
// have.
class Life : public Troop {
 public:
  struct Plan {
    uint64_t seed = 0;
    int days = 365;
    std::FILE* trace = nullptr;
    std::filesystem::path pictures;  // for pictures of the screens on which a player couldn't go on
  };
  explicit Life(const Plan& plan);
  ~Life() override;

  void Live();

  struct Fault {
    std::string what;
    int firstDay, lastDay, days = 1;
  };
  std::map<std::string, Fault> faults;  // by the words that faults of the same kind share
  // The messages about problems that the game has shown to the players, and how often.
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
  // Starts the game and plays any unfinished match, until the lobby is reached.
  bool Open(Seat at, GameStage& device);
  bool FinishOldMatch(Seat at);
  void PlayMatches(LongtimePlayer& player, int count);
  void SeeToAccount(Seat at);
  // Whether the device on which Anna or Ben plays has this player now, and not a guest or an old copy.
  bool HasItsPlayer(Seat at) const;
  void Roam(Monkey& monkey, double seconds);
  // Runs `action`, and records a fault if the player can't carry it out.
  void Try(Seat at, GameStage& device, const std::function<void()>& action);
  // The player whose device is running its frame.
  Seat Sitting() const;

  const Plan plan;
  std::filesystem::path server, backup;
  std::vector<std::unique_ptr<LongtimePlayer>> players;
  int day = 0, lowestFee = 0;
  std::map<Seat, int> versions;  // the app's version, by month
  struct Run {
    bool isSettled = false;     // true once the right player has been loaded in this life
    bool beganOffline = false;  // then the game may restart to get what it has missed
    bool isLoading = false;
  };
  std::map<Seat, Run> runs;
  std::optional<Seat> home;             // the device that has Anna's account, once she has one
  std::shared_ptr<UserDataModel> anna;  // Anna's record at the end of her last session
  struct Race {
    std::string name;
    int points = 0;
    int64_t end = 0;
    bool isOnServer = true;  // false after the server was set back, until one of the player's devices has shown the race again
  };
  std::map<bool, Race> races;  // the joined races of Anna (false) and of the friend (true)
  struct Totals {
    int starts = 0, matches = 0;
    double startSeconds = 0;
  } totals;  // since the last report
};

}  // namespace ludo
