#pragma once

#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// Whether the player's finger went down in this frame, and on none of these rectangles. The back key counts as that.
bool WasDismissed(const std::vector<Ref<SceneObject>>& areas);

}  // namespace ludo
