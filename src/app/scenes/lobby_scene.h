#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// The scene "MainScreen": the lobby with all its views, popups and dialogs.
void BuildLobbyScene(SceneObject& root);

}  // namespace ludo
