#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Fills a canvas with the picture that the game starts with. The first two scenes both show it, so that their change can't be seen.
void BuildTitlePicture(SceneObject& canvas);
// Its board alone, with a hopping token in each yard and a die above: 1040 units wide, from 300 below the middle of `table` to 450 above
// it.
void BuildTitleTable(SceneObject& table);

}  // namespace ludo
