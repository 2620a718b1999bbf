#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// The first scene of a process, in which the player may be asked about their data.
void BuildConsentScene(SceneObject& root);
// The second scene of a process, and the first after a restart.
void BuildLoadingScene(SceneObject& root);

}  // namespace ludo
