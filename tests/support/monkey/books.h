#pragma once

#include <map>
#include <memory>
#include <set>

#include "platform/base/ordered_map.h"
#include "support/monkey/ledger.h"

namespace ludo {

struct LeaderBoardData;

// The match that an account has played last, or plays.
struct PlayedMatch {
  std::string name, rerolls;  // how the claims for those begin
  std::string gain;           // the name of its prize in the player's journal
  int stake = 1, rerollPrice = 0;
  std::optional<Holdings> winnersPrize;  // by the configuration; items come on top
  Holdings ofBoard, chest;
  int racePoints = 0;  // that were picked up there
  bool isLeftAlone = false;
  // Below this price of a reroll a full disk and a kill have lost what was paid. None: that is seen once the player is back at the table.
  std::optional<int> forgottenPrice = 0;
};

// What somebody had with one account when they were last seen.
struct Account {
  Ledger ledger;
  int level = 0;  // whose chest has been entered
  size_t cities = 0;
  std::vector<std::shared_ptr<LeaderBoardData>> formerRaces = {};  // which may be paid before a lobby has shown them
  std::map<std::string, int> racePoints = {};
  int pointsToCome = 0;                  // which were picked up in matches, or have been won by another copy
  std::set<std::string> wonPoints = {};  // the names of those in the journal
  std::set<std::string> gains = {};      // that stood in the player's journal
  int64_t saveNumber = 0;                // of the player's record
  std::string face = {};                 // and name
  std::string ownMatch = {};             // that is not over, when it is on this device alone
  std::string ownTable = {};             // of that
  PlayedMatch match = {};
  std::set<std::string> offeredByFriends = {};  // presents and rewards that wait for a tap

  static std::string FaceOf(const UserData& user);
  // What the player's record calls the table of a match on this device alone; empty without one.
  static std::string OwnTableOf(const UserData& user);
  // What this player has, in the terms of the ledger.
  Holdings HoldingsOf(const UserData& user) const;
  // What stands in the journal is in the balances.
  void KnowGainsOf(const Journal& journal);
  // Whether the account has been on another device between these two copies of the player.
  bool IsFromOtherTenureThan(const UserData& user) const;
  // Whether this player may have come of it.
  bool Fits(const UserData& user) const;
};

// All accounts that one device has played, and what its store has to deliver. A death leaves what the disk had kept, which can be one of a
// few states: the next life shows which, and the books go on from there.
class Books {
 public:
  void Open(const UserDataModel& account);
  // Whoever is not known is new.
  Account& Of(const UserData& user);
  // This account has just been opened, so nothing that the disk may have kept of its past counts.
  void BeSureOf(const UserData& user);

  // None when this device has never played it.
  const Account* Find(const std::string& publicId) const;

  // The game ends, between two frames or within one, of which the disk then keeps all or nothing.
  void NoteEnd(bool isWithinFrame);
  // Whether the next life has yet to show what was kept.
  bool IsInDoubt() const { return !otherRemains.empty(); }
  // With what the start itself may have given before anybody could look.
  void Settle(const UserData& user, const std::function<void(Account&)>& offer);

  // From a full disk the next life begins with what was kept last, or with what the backend has heard since.
  void NoteDisk(bool isFull);
  bool IsDiskFull() const { return isDiskFull; }
  // Something has changed.
  void NoteChange();
  // The disk has all that there is, and so has the backend.
  void NoteSaved() { kept.clear(); }

  // What has been bought. Whichever account plays when the store delivers gets it.
  struct Sale {
    Holdings amount;
    bool isSure = false;  // not from the very frame of a death
  };
  OrderedMap<std::string, Sale> sales;  // by claim; what was bought first comes first
  bool IsDelivered(const std::string& sale) const;
  void OfferSales(Account& account) const;

 private:
  using Accounts = std::map<std::string, Account>;  // by public id

  Accounts accounts;
  std::vector<Accounts> otherRemains;  // the likeliest last
  // What was lost when the device went on without a network. The account can still have it, and a start with a network brings it back.
  std::optional<Accounts> ahead;
  bool isDiskFull = false;
  std::vector<Accounts> kept;  // of each change since it was full
};

}  // namespace ludo
