#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace ludo {

enum class EGameType;

// The match that GameStage::StartMatch starts.
struct MatchSetup {
  std::string gameMode = "Quick";  // by its name on screen
  int playersCount = 4;
  std::optional<EGameType> gameType;  // none: MultiplayerLocal, where bots take the other seats at once
  uint64_t seed = 1;
};

// Brings all tokens of this seat home at once. All devices see that, and the seat gets its place.
void BringHome(int slotIndex);

}  // namespace ludo
