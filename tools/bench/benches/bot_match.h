#pragma once

#include <cstdint>
#include <string>

#include "support/game_stage.h"

namespace ludo {

class LudoGameController;

// A life of the whole game without a window, from its start into a match that nobody touches, at 60 virtual frames a second. The user's
// seat soon plays by itself, as the bots do.
class BotMatch {
 public:
  BotMatch(const std::string& gameMode, int playersCount, uint64_t seed);

  // Runs until the result is shown. Gives up, false, when nothing has happened for minutes.
  bool PlayToResult();
  void Run(double seconds) { game.Wait(seconds); }
  // The seat with the first place, counted from the user's; -1 when there is none.
  int Winner() const;

 private:
  LudoGameController* Match() const;

  GameStage game;
};

}  // namespace ludo
