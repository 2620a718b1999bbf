#pragma once

#include "support/game_stage.h"
#include "support/tutorial_player.h"

namespace ludo {

// A player who wants to see every city and buys nothing. Plays duels by taps, takes the daily gift, stakes only what they can afford to
// lose, falls back to a cheaper city when coins run low, and waits for tomorrow when they are gone. Looks again before each tap, and reads
// away what has come up meanwhile. A step that doesn't lead on fails the test.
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
  // The same for the day's gift alone.
  bool TakeGift();
  // Goes through all that the result and the lobby present, until the lobby has been at rest for a while.
  bool GoToLobby();

  // How many cities are open, the first included.
  static int Cities();

  int matches = 0, daysWithoutCoins = 0;
  std::map<std::string, int> problems;  // of which the game has told them, by its words

 protected:
  // Plays a match, through its problems.
  bool PlayUntil(const std::function<bool()>& condition);
  // Whether there was something to tap away that tells of a problem.
  bool ReadProblem();
  // Taps a widget of the lobby as soon as nothing covers it.
  bool Touch(const std::string& widget);

  GameStage& game;
  TutorialPlayer onScreens;
  TappingPlayer inMatches;

 private:
  // Whether there was something to tap away that came up by itself.
  bool ReadNews();
  bool WaitForCoins();
  bool TravelTo(int city);
  void ChooseStake();
};

}  // namespace ludo
