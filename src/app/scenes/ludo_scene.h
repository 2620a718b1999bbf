#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// The board with a match on it. `GameData` says which match; the scene's controller begins it by itself.
void BuildLudoScene(SceneObject& root);

}  // namespace ludo
