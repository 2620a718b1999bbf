#pragma once

#include <cstdint>
#include <string>

#include "support/game_stage.h"

namespace ludo {

class LudoGameController;

// Runs the whole game without a window, from its start into a match, at 60 virtual frames a second. There are no taps, so the user's seat
// soon plays by itself, like the bots.
class BotMatch {
 public:
  BotMatch(const std::string& gameMode, int playersCount, uint64_t seed);

  // Runs until the result is shown. Returns false when nothing has happened for minutes.
  bool PlayToResult();
  void Run(double seconds) { game.Wait(seconds); }
  // The seat with the first place, counted from the user's; -1 when there is none.
  int Winner() const;

 private:
  LudoGameController* Match() const;

  GameStage game;
};

}  // namespace ludo
