#pragma once

#include <set>

#include "support/monkey/books.h"
#include "support/monkey/patience.h"
#include "support/step_watch.h"

namespace ludo {

class LudoGameController;
class LudoNetworkGameRoom;
struct Troop;
struct UserProfile;

// The part of the auditor that checks the matches. It checks these promises to the players:
// - You pay only for a match that you have agreed to, and only the stake that was shown.
// - A reroll costs what its button says. One that the table has lost costs nothing.
// - The result shows what you win, and the winner gets the prize that was announced.
// - In a room you get a seat and turns, and a place when your tokens are home.
// - No seat plays twice in one turn, because two devices play for it.
// - All players see the same rules and the same places.
class MatchAuditor {
 public:
  MatchAuditor(Troop& troop, std::string player) : troop(troop), player(std::move(player)) {}

  void BeginLife() { price.reset(); }
  // Notes the price that the screen shows for the next match; none if it offers no match.
  void NotePrice(std::optional<int> amount) { price = amount; }
  static constexpr int UnreadPrice = -1;
  // Enters into the books what the present match may bring and cost. `Compare` must be called after the books have been updated.
  void Look(LudoGameController& controller, const UserProfile& user, Books& books);
  void Compare(LudoGameController& controller, Books& books);
  // Called when the player has paid for the present match.
  void CheckStake(int stake, const UserProfile& user);
  // The chest of the present match.
  const Holdings& Chest() const { return match->chest; }

 private:
  struct PlayedMatch {
    std::string name;                      // the same on all devices at the table
    std::optional<Holdings> winnersPrize;  // by the configuration; the match may add items
    Holdings ofBoard, chest;
    int racePoints = 0;  // picked up in the match
    bool isLeftAlone = false;
  };

  void LookAtSeats(LudoGameController& controller, const std::string& userId);
  void CountTurns(LudoNetworkGameRoom& room, int ownSlot);
  void LookAtPrize(LudoGameController& controller, int place, Books& books);

  Troop& troop;
  std::string player;
  std::map<std::string, PlayedMatch> matches;  // by the names of their prizes
  PlayedMatch* match = nullptr;                // the one that was shown last
  std::string prize;                           // the name of its prize
  std::weak_ptr<LudoNetworkGameRoom> table;    // its room, since the device last entered it
  std::optional<int> price;                    // the price that the last tap has accepted
  int turnSlot = -1, turnsOfOthers = 0;
  StepWatch steps;
  // Seats and places are given by the master of a room. If the master has lost the connection, the others notice that only after ten
  // seconds. The same is true for the player's own connection, over which a reroll is agreed.
  Patience toGetSeat{15}, toGetPlace{15}, toPay{15}, toTakeOver{5};
};

}  // namespace ludo
