#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// The picture that the game starts with.
void BuildLoadingScene(SceneObject& root);

}  // namespace ludo
