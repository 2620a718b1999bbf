#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// An effect that celebrates the place of a seat.
struct GameFinishEffect {
  int place = 0;  // 0 or less: not for a particular place
  Ref<SceneObject> effect;
};

}  // namespace ludo
