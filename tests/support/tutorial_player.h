#pragma once

#include <optional>

#include "support/tapping_player.h"

namespace ludo {

// A player who opens the game for the first time and does what the screen asks for, only with taps: follows the hand, closes bubbles and
// dialogs, and plays one match after the other. Fails the test when there is nothing to tap for minutes.
class TutorialPlayer {
 public:
  explicit TutorialPlayer(AppTest& app) : app(app), inMatches(app) { inMatches.takesBonusCards = false; }

  bool PlayUntil(const std::function<bool()>& condition);
  // Plays until the step with this name is playing.
  bool PlayToStep(const std::string& stepName);
  bool PlayToTheEnd();
  // The name of the playing step; empty between steps.
  static std::string Step();
  // Taps the widget, unless it is covered or can't be tapped now. Returns whether it did.
  bool TapIfOffered(const std::string& widget);

  bool declines = false;  // answers "Skip" when asked about the tutorial
  int wildTaps = 0;       // random taps before each intended one, and during a step also while waiting

 private:
  // Taps one thing that is offered; false when there is none.
  bool TapOffer();
  void TapWildly();

  AppTest& app;
  TappingPlayer inMatches;
  uint32_t chance = 1;  // its own random numbers, so that those of the game stay the same
};

}  // namespace ludo
