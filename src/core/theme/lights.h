#pragma once

#include "core/theme/theme.h"

// Lights that draw attention to something on a screen.
namespace ludo::lights {

// A slowly turning wheel of rays.
SceneObject& Rays(SceneObject& parent, Color color, float size);
// A soft spot of light.
Image& Glow(SceneObject& parent, Color color, Vec2 size);
// A pulsing frame around `parent`, larger than it by `margin` on each side.
Image& Frame(SceneObject& parent, std::string name, Color color, float margin);
// A golden frame that pulses behind a button.
SceneObject& Glare(Button& button);

}  // namespace ludo::lights
