#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// The switch and the toolbox of the debugging aids. Other parts ask it before they show any. The tools, and the only way to switch the
// aids on, exist in development builds alone, so that a released game never shows one.
class CheatManager : public AManager<CheatManager> {
 public:
  static constexpr int CoinsCheatAmount = 10000, GemsCheatAmount = 1000;

  bool CheatsEnabled() const { return cheatsEnabled; }

#ifdef LUDO_DEVELOPMENT
  void SetCheatsEnabled() { cheatsEnabled = true; }
  void AddCoins();
  void AddGems();
  // Gives the experience of the player's level.
  void CheatLevelUp();
  // Gives what the next city's keys lack.
  void CollectNeededKeys();
  // Asks, and then forgets the player and starts anew.
  void ResetAccount();
#endif

 private:
  bool cheatsEnabled = false;
};

}  // namespace ludo
