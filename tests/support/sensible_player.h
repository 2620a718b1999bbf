#pragma once

#include "support/game_stage.h"
#include "support/tutorial_player.h"

namespace ludo {

// A player who wants to see every city and buys nothing. The player plays duels by taps, takes the daily gift, risks only affordable
// stakes, goes back to a cheaper city when coins run low, and waits for the next day when they are gone. Before each tap the player looks
// at the screen again, and closes the messages that have come up. If a step doesn't lead on, the test fails.
//   do player.ChooseMatch(); while (player.PlayToResult() && player.GoToSetUp());
class SensiblePlayer {
 public:
  explicit SensiblePlayer(GameStage& game) : game(game), onScreens(game), inMatches(game) { inMatches.takesBonusCards = false; }

  // Starts the match that is offered, and plays it until its result is shown.
  bool PlayToResult();
  // Goes through all that the result and the lobby present, up to the set-up of the next match.
  bool GoToSetUp();
  // Begins and ends at the set-up. Takes the daily gift, and chooses the city and the stake.
  bool ChooseMatch();
  // The same, but only takes the daily gift.
  bool TakeGift();
  // Goes through all that the result and the lobby present, until the lobby has been at rest for a while.
  bool GoToLobby();

  // The number of unlocked cities, the first included.
  static int Cities();

  int matches = 0, daysWithoutCoins = 0;
  std::map<std::string, int> problems;  // the messages about problems that the game has shown, and how often

 protected:
  // Plays a match, and closes messages about problems.
  bool PlayUntil(const std::function<bool()>& condition);
  // Closes a message about a problem, or leaves a room to which no friends come. False if there was neither.
  bool ReadProblem();
  // Taps a widget of the lobby as soon as nothing covers it. False when that takes too long.
  bool Touch(const std::string& widget);
  // Goes from the lobby through these widgets. If a message leads elsewhere or the game restarts, the player tries again as long as
  // `isWanted` is true. False when the player hasn't unlocked this way yet.
  bool GoBy(
      const std::vector<std::string>& way, const std::function<bool()>& isWanted = [] { return true; });

  GameStage& game;
  TutorialPlayer onScreens;
  TappingPlayer inMatches;

 private:
  // Closes something that has come up by itself. False if there was nothing.
  bool ReadNews();
  bool WaitForCoins();
  bool TravelTo(int city);
  void ChooseStake();
};

}  // namespace ludo
