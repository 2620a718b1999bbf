#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace ludo {

enum class EGameType;

// What a test lets the game play, see GameStage::StartMatch.
struct MatchSetup {
  std::string gameMode = "Quick";  // by its name on screen
  int playersCount = 4;
  std::optional<EGameType> gameType;  // none: MultiplayerLocal, where bots take the other seats at once
  uint64_t seed = 1;
};

// This seat has all its tokens at home at once, as every device sees, and gets its place.
void BringHome(int slotIndex);

}  // namespace ludo
