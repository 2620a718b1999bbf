#pragma once

#include "services/startup/scene_controller.h"

namespace ludo {

// What the match scene offers dialogs, popups and effects. The match itself is the LudoGameController's.
class GameSceneController : public SceneController {};

}  // namespace ludo
