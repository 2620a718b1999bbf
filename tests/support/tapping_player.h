#pragma once

#include <map>

#include "support/ui_driver.h"

namespace ludo {

// A person in a match who knows of it only what the screen shows, and does nothing but tap. Fails the test when nothing is offered for
// minutes. The kinds of tap are "die", "token", "value", "reroll", "result", "chest", "ad" and "bonus card".
class TappingPlayer {
 public:
  explicit TappingPlayer(AppTest& app) : app(app) {}

  // Plays until something of this kind has been tapped.
  bool PlayUntil(const std::string& kind);
  bool PlayUntil(const std::function<bool()>& condition);
  // Plays to the end of the match, and through its dialogs.
  bool PlayToLobby();
  // Taps one thing that is offered and gives its kind; nothing when there is none.
  std::string TapOffer();

  int rerolls = 0;              // how often in all they pay gems to roll again
  bool takesBonusCards = true;  // for which they watch an ad
  std::map<std::string, int> taps;

 private:
  bool TapToken();

  AppTest& app;
};

}  // namespace ludo
