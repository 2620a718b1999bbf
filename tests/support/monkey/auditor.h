#pragma once

#include "platform/object/component.h"
#include "platform/outside/purchase_store.h"
#include "support/monkey/books.h"
#include "support/monkey/match_auditor.h"

namespace ludo {

struct LeaderBoardData;
struct Troop;
struct UserData;

// Checks one player's game at the end of every frame. It enters into the books what the screen, the match's table, the store and the
// configuration promise the player. It never asks the code that pays. Besides the promises of `Books` and `MatchAuditor`, it checks these:
// - Each counter shows what you have, and each chest what you get.
// - What you have bought comes, however the game has ended.
// - Only you change your name and picture.
// - The account has everything that you have, for your next phone.
// - The game restarts only for a reason.
class Auditor {
 public:
  Auditor(Troop& troop, const std::string& player) : matches(troop, player), troop(troop), player(player) {}

  // Called before the game starts. Replaces the store and the ads with ones that report what the player buys and watches.
  void BeginLife();
  void Look();
  // Called when the backend sends this record to the device.
  void Hear(const UserDataModel& record);
  // Whether the player still has to get or pay something before the lobby comes to rest.
  bool HasDebts() const { return !books.Owed().empty(); }

  Books books;
  MatchAuditor matches;

 private:
  // Called when the game starts and reads the player's record from the disk and the backend.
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
  std::string playedId;                       // the public id of the player who was seen last
  std::map<std::string, std::string> buyers;  // the buyer's id, by purchase
  std::map<std::string, bool> sales;          // purchases that the store has to deliver, by name, and whether they are due in this life
  std::vector<std::string> newSales;          // purchases of this frame
  std::map<std::string, Gains> dueOfOthers;   // by player: gains from other devices that the backend has sent last
  std::string watchedAd;                      // where the last watched ad was offered; empty when its reward is booked
  Holdings bonus;                             // the reward for the ad in the chest that was opened last
  Holdings racePrize;                         // of the last race
  bool isChestOpen = false, isGiftOpen = false, isBound = false, wasOffline = false;
  size_t fingerprint = 0;
  Patience rest{3}, wrongTime{5}, wrongCounter{3};
  double comparedAt = 0, mayChangeFaceUntil = -1e9;
};

}  // namespace ludo
