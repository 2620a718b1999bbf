#pragma once

#include <functional>
#include <string>
#include <vector>

#include "support/game_stage.h"

namespace ludo {

// A screen that the tool can play to. Add one in tools/snap/screens:
//   static const Snap gallery("gallery", "every widget in every state", [](GameStage& app) { ...; app.Wait(1); });
// What the screen shows when the function returns is the picture. Nothing runs before it starts the game or builds a scene.
struct Snap {
  std::string name, about;
  std::function<void(GameStage& app)> play;

  Snap(std::string name, std::string about, std::function<void(GameStage& app)> play);
  static std::vector<const Snap*>& All();
};

}  // namespace ludo
