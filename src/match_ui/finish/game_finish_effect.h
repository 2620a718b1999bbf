#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Something that celebrates a finishing place.
struct GameFinishEffect {
  int place = 0;  // 0 or less: none in particular
  Ref<SceneObject> effect;
};

}  // namespace ludo
