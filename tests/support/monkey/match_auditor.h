#pragma once

#include <set>

#include "support/monkey/books.h"
#include "support/monkey/patience.h"

namespace ludo {

class LudoGameController;
class LudoNetworkGameRoom;
struct Troop;
struct UserProfile;

// The auditor's eye on the matches. It promises the players:
// - Nobody pays for a match without having been asked, nor another stake than the one named.
// - A reroll costs what its button says, and one that the table has lost costs nothing.
// - The result shows what you win, and the winner gets what the match was for.
// - A player in a room gets a seat and turns, and a place when their tokens are home.
// - All see the same rules and the same places.
class MatchAuditor {
 public:
  MatchAuditor(Troop& troop, std::string player) : troop(troop), player(std::move(player)) {}

  void BeginLife() { price.reset(); }
  // What the screen says that the next match costs; none: it offers no match.
  void NotePrice(std::optional<int> amount) { price = amount; }
  static constexpr int UnreadPrice = -1;
  // Promises what the match that is shown will bring and cost. `Compare` comes next, once the books know what has come.
  void Look(LudoGameController& controller, const UserProfile& user, Books& books);
  void Compare(LudoGameController& controller, Books& books);
  // The player has paid for the match that is shown.
  void CheckStake(int stake, const UserProfile& user);
  // Of the match that is shown.
  const Holdings& Chest() const { return match->chest; }

 private:
  struct PlayedMatch {
    std::string name;                      // as others at the table call it
    std::optional<Holdings> winnersPrize;  // by the configuration; items come on top
    Holdings ofBoard, chest;
    int racePoints = 0;  // picked up there
    bool isLeftAlone = false;
  };

  void LookAtSeats(LudoGameController& controller, const std::string& userId);
  void CountTurns(LudoNetworkGameRoom& room, int ownSlot);
  void LookAtPrize(LudoGameController& controller, int place, Books& books);

  Troop& troop;
  std::string player;
  std::map<std::string, PlayedMatch> matches;  // by the names of their prizes
  PlayedMatch* match = nullptr;                // that was shown last
  std::string prize;                           // its name
  std::weak_ptr<LudoNetworkGameRoom> table;    // of that, since the device came there last
  std::optional<int> price;                    // of a match, where the finger has been last
  int turnSlot = -1, turnsOfOthers = 0;
  // A room's master gives the seats and places, and is missed after ten seconds of silence. So is a line, on which a reroll is agreed.
  Patience toGetSeat{15}, toGetPlace{15}, toPay{15}, toTakeOver{5};
};

}  // namespace ludo
