#pragma once

#include "core/singletons/mono_singleton.h"
#include "engine/game_logic.h"

namespace ludo {

// Base of the controller of a match scene.
class GameController : public AController<GameController> {
 public:
  std::unique_ptr<ludo::GameLogic> GameLogic;
};

}  // namespace ludo
