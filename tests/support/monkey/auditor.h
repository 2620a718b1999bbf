#pragma once

#include "platform/object/component.h"
#include "platform/outside/purchase_store.h"
#include "support/monkey/books.h"
#include "support/monkey/match_auditor.h"

namespace ludo {

struct LeaderBoardData;
struct Troop;
struct UserData;

// Looks over one player's shoulder at the end of every frame. It enters into the books what the screen, the match's table, the store and
// the configuration promise, and never asks the code that pays. Besides what the books and the `MatchAuditor` say, it promises the players:
// - Each counter shows what you have, and each chest what you get.
// - What you have bought comes, however the game has ended.
// - Your name and face are yours to change.
// - The account has all that you have, for your next phone.
// - The game begins anew only for a reason.
class Auditor {
 public:
  Auditor(Troop& troop, const std::string& player) : matches(troop, player), troop(troop), player(player) {}

  // Before the game starts: puts a store and ads in place that tell what has been bought and watched.
  void BeginLife();
  void Look();
  // The account tells the device this.
  void Hear(const UserDataModel& record);
  // Whether something should have been got or paid by the time at which the lobby is at rest.
  bool HasDebts() const { return !books.Owed().empty(); }

  Books books;
  MatchAuditor matches;

 private:
  // The game starts, and reads what disk and account know.
  void BeginBooks();
  void CheckRestart();
  void LookAtTime();
  void LookAtSales();
  void LookAtGift();
  void LookAtFriends();
  void LookAtBonus();
  void LookAtFace();
  void LookAtChest();
  void NoteSale(const LocalPurchaseStore::Order& order);
  bool Balance(const UserData& user);
  void CheckDebts(const UserData& user);
  void CheckSales();
  void CheckFormerAccount(const std::string& id);
  void LookAtCounters(const UserData& user);
  void CompareWithBackend(const UserData& user);

  Troop& troop;
  std::string player;
  std::string playedId;                       // of the player who was seen last
  std::map<std::string, std::string> buyers;  // by sale
  std::map<std::string, bool> sales;          // that the store has to deliver, by name, and whether they are due in this life
  std::vector<std::string> newSales;          // of this frame
  std::map<std::string, Gains> dueOfOthers;   // what the account has told last
  std::string watchedAd;                      // where the last one was offered; empty: its reward is settled
  Holdings bonus;                             // for the ad of the chest that was opened last
  Holdings racePrize;                         // the last one
  bool isChestOpen = false, isGiftOpen = false, isBound = false, wasOffline = false;
  size_t fingerprint = 0;
  Patience rest{3}, wrongTime{5}, wrongCounter{3};
  double comparedAt = 0, mayChangeFaceUntil = -1e9;
};

}  // namespace ludo
