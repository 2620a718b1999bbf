#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Places the arrows that the widgets of a player panel want beside themselves: they point away from the middle of the screen, so that no
// arrow covers the board.
class IPlayerPanelPositionProvider {
 public:
  virtual ~IPlayerPanelPositionProvider() = default;
  // Puts an arrow at the target. Returns null in the tutorial match, whose script sets its own arrows.
  virtual SceneObject* PointOnRectTransform(SceneObject& target) = 0;
  // Puts an arrow at the side of the target, because there are dice above it.
  virtual SceneObject* PointFromSide(SceneObject& target) = 0;
  // Moves an arrow to where the target stands now.
  virtual void RepositionPoint(SceneObject& target, SceneObject& point) = 0;
};

}  // namespace ludo
