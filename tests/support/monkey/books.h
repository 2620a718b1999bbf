#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "support/monkey/holdings.h"

namespace ludo {

struct LeaderBoardData;

// One copy of a player's record: what the player had at that moment, and the names that the record lists. These are the gains in its
// journal, the levels and cities whose rewards have been paid, and the prizes that come only once.
struct PlayerCopy {
  PlayerCopy() = default;
  explicit PlayerCopy(const UserDataModel& record);

  static constexpr const char *TutorialPrize = "prize of tutorial", *FirstCityGift = "gift of first city";

  // Whether it lists a name that begins with `kind`.
  bool ListsAny(const std::string& kind) const {
    const auto next = lists.lower_bound(kind);
    return next != lists.end() && next->first.starts_with(kind);
  }

  // Takes over from an earlier copy what this record doesn't contain.
  void GoOnFrom(const PlayerCopy& before);

  Holdings has;
  std::map<std::string, Holdings> lists;                          // with their amounts if the journal still has them
  std::map<std::string, std::shared_ptr<LeaderBoardData>> races;  // joined races whose prize is unpaid, by the names of their points
  std::string face;                                               // the player's picture and name
  std::string match;                                              // the unfinished match
  int64_t saveNumber = 0;
  bool isForgetful = false;  // the journal no longer names the oldest gains

  // What the auditor knew besides the record.
  std::set<std::string> owed;
  int pointsToCome = 0;                 // race points that were picked up in matches and not credited yet
  std::map<std::string, int> pickedUp;  // race points, by match
  std::map<std::string, int> unpaid;    // by match: gems for rerolls from before this copy came to the table, which it never paid
};

// The books of one device. They check these promises to its players:
// - What you have changes only by what your record lists, and each entry counts once.
// - You get what the screen, the store or the rules have promised for it.
// - At the next start you have what the disk has kept, or what your account has if that is newer.
// - You also get what you have won on another device. What you have paid there is only subtracted from that.
class Books {
 public:
  struct Entry {
    std::string name;
    std::vector<Holdings> amounts;  // the possible amounts, of which one is right
  };

  // Called with the player's record that the device has before its first launch.
  void Open(const UserDataModel& record);
  // Called when the backend sends this record to the device.
  void Hear(const UserDataModel& record);
  void BeginLife();
  bool IsBeginning() const { return isBeginning; }

  // Notes the amounts that the player may get or pay under a name. `name` is one of the player's journal, or the beginning of one. A later
  // promise replaces an earlier one.
  void Promise(const std::string& name, std::vector<Holdings> amounts) { promised[name] = std::move(amounts); }
  // Promises an amount that must have been booked by the time the lobby comes to rest.
  void Owe(const std::string& name, const Holdings& amount);
  // The names of such amounts that haven't been booked yet.
  const std::set<std::string>& Owed() const { return owed; }

  bool IsPromised(const std::string& name) const { return promised.contains(name); }

  // Books all changes up to this record, and returns the entries that explain them; none if they can't be explained.
  std::optional<std::vector<Entry>> Book(const UserDataModel& record);
  // From now on, a match may also end because the server has lost it.
  void NoteLostRooms() { areRoomsLost = true; }
  // Called when the backend has been set back to an older backup. Its accounts may then lack some names.
  void NoteSetBack() { toldBefore = std::exchange(told, {}); }
  // Accepts the record that the last `Book` couldn't explain, so that the same fault isn't reported again.
  void Accept(const UserDataModel& record);
  // Called when the last booked record is on the disk. From then on, no older copy can come back.
  void NoteOnDisk();
  // What the last failed `Book` couldn't explain.
  const std::string& Riddle() const { return riddle; }
  // The player as last booked.
  PlayerCopy& Now() { return *now; }
  // Whether any player on this device has ever got this.
  bool HasKnown(const std::string& name) const {
    return std::ranges::any_of(known, [&](const auto& one) { return one.first.second == name; });
  }
  // Whether the backend has ever sent this name with a record of the account.
  bool WasTold(const std::string& publicId, const std::string& name) const {
    return std::ranges::any_of(std::array{&told, &toldBefore}, [&](const auto* one) {
      const auto account = one->find(publicId);
      return account != one->end() && account->second.lists.contains(name);
    });
  }
  // The copy of a player that the disk surely has; null for a player who has never played here.
  const PlayerCopy* Find(const std::string& publicId) const;
  // What this copy has paid for a match so far.
  Holdings PaidFor(const PlayerCopy& copy, const std::string& prize) const;

 private:
  std::vector<PlayerCopy> StartsOf(const PlayerCopy& after) const;
  std::optional<std::vector<Entry>> Explain(const PlayerCopy& before, const PlayerCopy& after);
  std::vector<Holdings> PromisedFor(const std::string& name, const PlayerCopy& before, const PlayerCopy& after) const;
  std::vector<Holdings> SumsOf(const std::vector<std::string>& late, const PlayerCopy& before) const;

  Holdings CostOf(const std::string& prize, const PlayerCopy& copy) const;
  // The amounts that are known to have been booked under a name.
  std::vector<Holdings> ResultsOf(const std::string& name) const;

  // By public id and name: the amounts of everything that the journals on this device and the backend's records have listed so far. A match
  // that has ended twice has two results.
  std::map<std::pair<std::string, std::string>, std::vector<Holdings>> known;
  std::map<std::string, std::vector<PlayerCopy>> copies;  // the copies that may be on the disk, by player; the latest is last
  std::map<std::string, PlayerCopy> told, toldBefore;     // the backend's last records, since it was set back to a backup and before that
  std::string playedId, riddle;
  PlayerCopy* now = nullptr;
  std::map<std::string, std::vector<Holdings>> promised;
  std::set<std::string> owed;
  bool isBeginning = true, areRoomsLost = false;
};

}  // namespace ludo
