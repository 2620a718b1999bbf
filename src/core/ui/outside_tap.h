#pragma once

#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// Whether the player closes what has been shown since then: by a tap on none of these rectangles, or by the back key. Neither the press
// that opened it does that, nor the second tap of a double tap.
bool WasDismissed(const std::vector<Ref<SceneObject>>& areas, double shownAt);

}  // namespace ludo
