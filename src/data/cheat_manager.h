#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Switches the debugging aids on, and offers tools for testing. Other code asks this class before it shows an aid. Only development builds
// contain the tools and the switch, so a released game never shows an aid.
class CheatManager : public AManager<CheatManager> {
 public:
  static constexpr int CoinsCheatAmount = 10000, GemsCheatAmount = 1000;

  bool CheatsEnabled() const { return cheatsEnabled; }

#ifdef LUDO_DEVELOPMENT
  void SetCheatsEnabled() { cheatsEnabled = true; }
  void AddCoins();
  void AddGems();
  // Gives the player as much experience as their level takes, so that they reach the next one.
  void CheatLevelUp();
  // Gives the keys that the player still needs for the next city.
  void CollectNeededKeys();
  // Asks first, then deletes the player and restarts the game.
  void ResetAccount();
#endif

 private:
  bool cheatsEnabled = false;
};

}  // namespace ludo
