#pragma once

#include <memory>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

struct RoomData;

// Puts a picture of each key that can be won in a city into a grid, and returns them.
std::vector<Ref<SceneObject>> AddPossibleKeys(SceneObject& grid, const std::shared_ptr<RoomData>& room, float degrees = 0);

}  // namespace ludo
