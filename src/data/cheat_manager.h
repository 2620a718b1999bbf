#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Says whether testers' aids are shown. They never are in a released game.
class CheatManager : public AManager<CheatManager> {
 public:
  bool CheatsEnabled() const { return cheatsEnabled; }

 private:
  bool cheatsEnabled = false;
};

}  // namespace ludo
