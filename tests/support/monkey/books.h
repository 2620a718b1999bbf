#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "support/monkey/holdings.h"

namespace ludo {

struct LeaderBoardData;

// What a player had at one moment, by one copy of their record, and the entries of that record: all that its journal names, the levels and
// cities that have been paid, and the prizes that come only once.
struct PlayerCopy {
  PlayerCopy() = default;
  explicit PlayerCopy(const UserDataModel& record);

  static constexpr const char *TutorialPrize = "prize of tutorial", *FirstCityGift = "gift of first city";

  // A name that begins so.
  bool ListsAny(const std::string& kind) const {
    const auto next = lists.lower_bound(kind);
    return next != lists.end() && next->first.starts_with(kind);
  }

  // Keeps what the record no longer tells.
  void GoOnFrom(const PlayerCopy& before);

  Holdings has;
  std::map<std::string, Holdings> lists;                          // with the amounts where the journal still tells them
  std::map<std::string, std::shared_ptr<LeaderBoardData>> races;  // that are to be paid, by the names of their points
  std::string face;                                               // and name
  std::string match;                                              // that is not over
  int64_t saveNumber = 0;
  bool isForgetful = false;  // the journal no longer names the oldest gains

  // What the auditor knew besides.
  std::set<std::string> owed;
  int pointsToCome = 0;                 // which were picked up in matches
  std::map<std::string, int> pickedUp;  // such points, by match
  std::map<std::string, int> unpaid;    // gems by which a match's price of a reroll was ahead when this copy came to the table
};

// The books of one device. They promise its players:
// - What you have changes only by what your record lists, and by each thing once.
// - You get what the screen, the store or the rules have promised for it.
// - What the disk has kept is there at the next start, or what the account knows better.
// - What another copy of you has won comes to you. What it has paid counts only against that.
class Books {
 public:
  struct Entry {
    std::string name;
    std::vector<Holdings> amounts;  // one of them
  };

  // The player's record that the device has before its first launch.
  void Open(const UserDataModel& record);
  // The account tells the device this.
  void Hear(const UserDataModel& record);
  void BeginLife();
  bool IsBeginning() const { return isBeginning; }

  // What will come, or be paid, under a name of the player's journal or one that begins so. The latest word counts.
  void Promise(const std::string& name, std::vector<Holdings> amounts) { promised[name] = std::move(amounts); }
  // It must have come by the time at which the lobby is at rest.
  void Owe(const std::string& name, const Holdings& amount);
  // Those that have not.
  const std::set<std::string>& Owed() const { return owed; }

  bool IsPromised(const std::string& name) const { return promised.contains(name); }

  // Books what has changed, and says how; none when nothing explains it.
  std::optional<std::vector<Entry>> Book(const UserDataModel& record);
  // From now on, the end of a match can be that its server has lost it.
  void NoteLostRooms() { areRoomsLost = true; }
  // What the last `Book` couldn't explain is how it is from now on.
  void Accept(const UserDataModel& record);
  // No older copy can come back.
  void NoteOnDisk();
  // Of the last `Book` that failed.
  const std::string& Riddle() const { return riddle; }
  // The player as last booked.
  PlayerCopy& Now() { return *now; }
  // Whether it has ever come to anybody here.
  bool HasKnown(const std::string& name) const {
    return std::ranges::any_of(known, [&](const auto& one) { return one.first.second == name; });
  }
  // Whether the account has ever told it.
  bool WasTold(const std::string& publicId, const std::string& name) const {
    const auto account = told.find(publicId);
    return account != told.end() && account->second.lists.contains(name);
  }
  // The copy of a player that the disk surely has; null for a player who has never played here.
  const PlayerCopy* Find(const std::string& publicId) const;
  // What a match has cost this copy so far.
  Holdings PaidFor(const PlayerCopy& copy, const std::string& prize) const;

 private:
  std::vector<PlayerCopy> StartsOf(const PlayerCopy& after) const;
  std::optional<std::vector<Entry>> Explain(const PlayerCopy& before, const PlayerCopy& after);
  std::vector<Holdings> PromisedFor(const std::string& name, const PlayerCopy& before, const PlayerCopy& after) const;
  std::vector<Holdings> SumsOf(const std::vector<std::string>& late, const PlayerCopy& before) const;

  Holdings CostOf(const std::string& prize, const PlayerCopy& copy) const;
  // What has come under a name, as far as anybody here knows.
  std::vector<Holdings> ResultsOf(const std::string& name) const;

  // What the journals here and the account have named so far, by public id and name. A match that was ended twice has two results.
  std::map<std::pair<std::string, std::string>, std::vector<Holdings>> known;
  std::map<std::string, std::vector<PlayerCopy>> copies;  // that the disk may have, the latest last
  std::map<std::string, PlayerCopy> told;                 // by the account, last
  std::string playedId, riddle;
  PlayerCopy* now = nullptr;
  std::map<std::string, std::vector<Holdings>> promised;
  std::set<std::string> owed;
  bool isBeginning = true, areRoomsLost = false;
};

}  // namespace ludo
