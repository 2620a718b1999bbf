#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// A camera before the plain background, for scenes without a board.
void BuildBackdrop(SceneObject& root);

}  // namespace ludo
