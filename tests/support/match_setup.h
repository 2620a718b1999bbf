#pragma once

#include <cstdint>
#include <string>

#include "data/enums/game_types.h"

namespace ludo {

// What a test lets the game play, see GameStage::StartMatch.
struct MatchSetup {
  std::string gameMode = "Quick";  // by its name on screen
  int playersCount = 4;
  EGameType gameType = EGameType::MultiplayerLocal;  // bots take the other seats at once
  uint64_t seed = 1;
};

}  // namespace ludo
