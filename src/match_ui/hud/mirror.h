#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Player panels are built for the lower left corner of the board. For the other corners, their rectangles stand the other way round.
enum class Mirror { Horizontally, Vertically };

void MirrorAnchors(SceneObject& object, Mirror way);
void MirrorPivot(SceneObject& object, Mirror way);

}  // namespace ludo
