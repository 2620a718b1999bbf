#pragma once

#include <set>

#include "support/monkey/books.h"
#include "support/monkey/patience.h"

namespace ludo {

class LudoGameController;
class LudoNetworkGameRoom;
struct Troop;
struct UserProfile;

// The auditor's eye on the matches: who pays has been asked, stake and prize are those that were named, whoever is in a room gets a seat
// and turns, whoever has brought the tokens home gets a place, and all devices agree on rules and places.
class MatchAuditor {
 public:
  MatchAuditor(Troop& troop, std::string player) : troop(troop), player(std::move(player)) {}

  void BeginLife();
  // What the screen says that the next match costs; none: it offers no match.
  void NotePrice(std::optional<int> amount) { price = amount; }
  static constexpr int UnreadPrice = -1;
  // Enters into the ledger what is to be paid and won. Without a controller the player is in the lobby.
  void Look(LudoGameController* controller, const UserProfile& user, Account& account);
  // Another device has begun this match of the account, and paid for it.
  void Inherit(const std::string& room, Ledger& ledger);

 private:
  void LookAtMatch(LudoGameController& controller, const UserProfile& user, Account& account);
  void BeginMatch(LudoGameController& controller, const UserProfile& user, const std::string& room, Ledger& ledger);
  void LookAtPromises(LudoGameController& controller, const std::string& userId);
  void CountTurns(LudoNetworkGameRoom& room, int ownSlot);
  void LookAtRerolls(int cost, Ledger& ledger);
  std::string Reroll(int cost) const { return match->rerolls + " for " + std::to_string(cost); }
  void LookAtPrize(LudoGameController& controller, int place, Ledger& ledger);

  Troop& troop;
  std::string player;
  PlayedMatch* match = nullptr;               // of the account that is looked at: a death can lead back to the one before
  std::string inherited;                      // the name of such a match
  bool isKnownMatch = false;                  // it is the one at the table, or the one to which this life leads back
  std::optional<std::string> unfinishedRoom;  // at the last look of this life
  std::optional<int> priceOnArrival;          // of a reroll, when this life or the lobby led to the table
  std::optional<int> price;                   // of a match, where the finger has been last
  std::set<std::string> wanted;               // the matches for which the player or another device of the account has asked
  int turnSlot = -1, turnsOfOthers = 0;
  // A room's master gives the seats and places, and is missed after ten seconds of silence.
  Patience toGetSeat{15}, toGetPlace{15}, toTakeOver{5};
  int lastNumber = 0;
};

}  // namespace ludo
