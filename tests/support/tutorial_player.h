#pragma once

#include <optional>

#include "support/tapping_player.h"

namespace ludo {

// A player who opens the game for the first time and does what the screen asks for, with taps alone: follows the hand, reads bubbles and
// dialogs away, and plays one match after the other. Fails the test when nothing is offered for minutes.
class TutorialPlayer {
 public:
  explicit TutorialPlayer(AppTest& app) : app(app), inMatches(app) { inMatches.takesBonusCards = false; }

  bool PlayUntil(const std::function<bool()>& condition);
  // Plays until the step of this name is on.
  bool PlayToStep(const std::string& stepName);
  bool PlayToTheEnd();
  // The name of the step that is on; empty between steps.
  static std::string Step();
  // Unless something covers it, or it takes no taps now.
  bool TapIfOffered(const std::string& widget);

  bool declines = false;  // answers "Skip" when asked about the tutorial
  int wildTaps = 0;       // so many taps anywhere before each meant one, and while waiting, as long as a step is on

 private:
  // Taps one thing that is offered; false when there is none.
  bool TapOffer();
  void TapWildly();

  AppTest& app;
  TappingPlayer inMatches;
  uint32_t chance = 1;  // of its own, so that the game draws the same lots
};

}  // namespace ludo
