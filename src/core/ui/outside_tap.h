#pragma once

#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// Whether the player now closes something that was shown at `shownAt`: by a tap outside all these rectangles, or by the back key. The press
// that opened it doesn't count, and neither does the second tap of a double tap.
bool WasDismissed(const std::vector<Ref<SceneObject>>& areas, double shownAt);

}  // namespace ludo
