#pragma once

#include "services/startup/scene_controller.h"

namespace ludo {

// What the match scene offers dialogs, popups and effects. `LudoGameController` runs the match itself.
class GameSceneController : public SceneController {};

}  // namespace ludo
