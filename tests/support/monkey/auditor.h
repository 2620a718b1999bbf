#pragma once

#include "platform/object/component.h"
#include "support/monkey/books.h"
#include "support/monkey/match_auditor.h"

namespace ludo {

struct LeaderBoardData;
struct Troop;

// Looks over one player's shoulder at the end of every frame. It enters into the ledger what the screen, the match's table, the store and
// the configuration say is to be had or paid, and never asks the code that pays. Every change of what the player has must be the sum of
// such claims, through all restarts, and all that is owed must be there once the lobby is at rest.
class Auditor {
 public:
  Auditor(Troop& troop, const std::string& player) : matches(troop, player), troop(troop), player(player) {}

  // Before the game starts: puts a store and ads in place that tell what has been bought and watched.
  void BeginLife();
  void Look();
  // The game has died in the frame that has just ended.
  void NoteDeath();
  // Whether something should have been got or paid by the time at which the lobby is at rest.
  bool HasDebts() const { return account && std::ranges::any_of(account->ledger.Open(), &Ledger::Claim::isOwed); }

  Books books;
  MatchAuditor matches;

 private:
  void OpenShared(const UserData& user);
  void LookAtProgress(const UserData& user);
  void OfferFirstCity(Ledger& ledger);
  void OfferLateGains(const UserData& user, Account& one);
  void KnowGains(const std::string& userId, const Gains& gains);
  void LookAtTime();
  void LookAtSales();
  void LookAtRaces(const UserData& user);
  void LookAtRace(const LeaderBoardData& race);
  void LookAtFace(const UserData& user);
  void LookAtGift();
  void LookAtFriends();
  void LookAtChest();
  void LookAtCollection(const UserData& user);
  void NoteSale(const std::string& productId, const std::string& transactionId);
  void Balance(const UserData& user);
  void CheckDebts();
  void CheckWhatAStartBrings();
  void CheckFormerAccount(const std::string& id);
  void LookAtCounters(const UserData& user);
  void CompareWithBackend(const UserData& user);
  std::string Numbered(const std::string& name) { return name + " " + std::to_string(++lastNumber); }

  Troop& troop;
  std::string player;
  std::string playedId;                                     // of the player who was seen last
  Account* account = nullptr;                               // that is played now
  std::vector<std::string> newSales;                        // of this frame
  std::optional<std::map<std::string, bool>> earlierSales;  // of former lives, which are due now, and whether they are sure
  Gains dueOfOthers;                                        // what the backend kept for this account when this life began
  std::set<std::pair<std::string, int>> offeredRaces;       // in this life, with the player's points
  std::string watchedAd;                                    // where the last one was offered; empty: its reward is settled
  Holdings bonus;                                           // for the ad of the chest that was opened last
  bool isChestOpen = false, isGiftOpen = false, isBound = false;
  size_t fingerprint = 0;
  Patience rest{3}, wrongTime{5}, wrongCounter{3};
  double comparedAt = 0, changedFaceAt = -1e9;
  int lastNumber = 0;
};

}  // namespace ludo
