#pragma once

#include "support/game_stage.h"
#include "support/tutorial_player.h"

namespace ludo {

// Somebody who wants to see every city and buys nothing. Plays duels by taps, takes the daily gift, stakes only what they can afford to
// lose, falls back to a cheaper city when coins run low, and waits for tomorrow when they are gone. A step that doesn't lead on fails the
// test.
//   do player.ChooseMatch(); while (player.PlayToResult() && player.GoToSetUp());
class SensiblePlayer {
 public:
  explicit SensiblePlayer(GameStage& game) : game(game), onScreens(game), inMatches(game) { inMatches.takesBonusCards = false; }

  // Starts the match that is offered, and plays it until its result is shown.
  bool PlayToResult();
  // Goes through all that the result and the lobby present, up to the set-up of the next match.
  bool GoToSetUp();
  // From the set-up and back to it: sees to the coins, the city and the stake.
  bool ChooseMatch();

  // How many cities are open, the first included.
  static int Cities();

  int matches = 0, daysWithoutCoins = 0;

 private:
  bool GoToLobby();
  bool TakeGift();
  bool WaitForCoins();
  bool TravelTo(int city);
  void ChooseStake();

  GameStage& game;
  TutorialPlayer onScreens;
  TappingPlayer inMatches;
};

}  // namespace ludo
