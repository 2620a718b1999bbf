#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Fills a canvas with the picture that the game starts with. The first two scenes both show it, so that their change can't be seen.
void BuildTitlePicture(SceneObject& canvas);

}  // namespace ludo
