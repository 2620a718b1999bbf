/*
 * Spreads children along an arc by their index, one axis per call: cosine gives the horizontal
 * place and sine the vertical one.
 */
#include "core/ui/radial_grid.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ludo {

void RadialGrid::Arrange(Axis axis) {
  std::vector<SceneObject*> children = Object().Children();
  std::erase_if(children, [](const SceneObject* child) { return child->IsDying(); });
  const float range = children.size() > 1 ? angleRange : 0;
  // Three children over 90 degrees get a step of 45 and stand at 45, 90 and 135. A single child
  // stands at 90, and the 2 keeps the divisor from being zero.
  const float step = range / static_cast<float>(std::max<size_t>(children.size(), 2) - 1);
  float angle = (180 - range) / 2, rotation = startRotationAngle;
  for (SceneObject* child : children) {
    const float radians = angle * std::numbers::pi_v<float> / 180;
    angle += step;
    // The angle has already moved on, but the rotation has not, so the next visible child takes
    // over this one's turn.
    if (!child->IsActiveSelf()) continue;
    PlaceChild(child->Rect(), axis, radius * (axis == Axis::Horizontal ? std::cos(radians) : std::sin(radians)));
    child->SetLocalRotation(rotation);
    rotation -= rotationDistance;
  }
}

}  // namespace ludo
