#pragma once

#include <functional>
#include <string>
#include <vector>

#include "support/game_stage.h"

namespace ludo {

// A screen that the tool can play to. Add one in tools/snap/screens:
//   static const Snap gallery("gallery", "every widget in every state", [](GameStage& app) { ...; app.Wait(1); });
// The picture shows the screen as it is when the function returns. The function itself must start the game or build a scene.
struct Snap {
  std::string name, about;
  std::function<void(GameStage& app)> play;

  Snap(std::string name, std::string about, std::function<void(GameStage& app)> play);
  static std::vector<const Snap*>& All();
};

}  // namespace ludo
