#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Fills a canvas with the picture that the game starts with. The first two scenes both show it, so that the player doesn't see the change
// of scene.
void BuildTitlePicture(SceneObject& canvas);
// Builds only the picture's board, with a hopping token in each yard and a die above. It is 1040 units wide and reaches from 300 below the
// middle of `table` to 450 above it.
void BuildTitleTable(SceneObject& table);

}  // namespace ludo
