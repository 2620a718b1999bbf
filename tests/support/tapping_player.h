#pragma once

#include <map>

#include "support/ui_driver.h"

namespace ludo {

// A player in a match who only knows what the screen shows, and only taps. Fails the test when there is nothing to tap for minutes. The
// kinds of tap are "die", "token", "value", "reroll", "result", "chest", "ad" and "bonus card".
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

  int rerolls = 0;              // how often the player will pay gems to roll again
  bool takesBonusCards = true;  // by watching an ad
  std::map<std::string, int> taps;

 private:
  bool TapToken();

  AppTest& app;
};

}  // namespace ludo
