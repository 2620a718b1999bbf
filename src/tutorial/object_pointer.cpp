/*
 * Places hands and arrows on the screen and removes them again. PointOnRectTransform works out a
 * position and passes it to PointOnPosition, which creates the pointer, turns it and records it.
 * StopPointing destroys only recorded pointers, so null or an already stopped pointer is ignored.
 */
#include "tutorial/object_pointer.h"

#include <algorithm>

#include "platform/scene/camera.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

Vec2 ObjectPointer::GetPositionOnRectTransform(SceneObject& target, Vec2 direction) {
  Vec2 corners[4];
  target.Rect().WorldCorners(corners);
  // For a rectangle from (0, 0) to (200, 100) this is (100, 50), so direction (1, 0) gives the
  // point (200, 50).
  Vec2 halfSize{std::abs(corners[2].x - corners[1].x) / 2, std::abs(corners[1].y - corners[0].y) / 2};
  return (corners[0] + corners[2]) / 2 + direction * halfSize;
}

SceneObject* ObjectPointer::PointOnRectTransform(SceneObject& target, Vec2 direction, bool fromCenter, bool handPointer) {
  return PointOnPosition(GetPositionOnRectTransform(target, fromCenter ? Vec2{} : -direction), false, direction, handPointer);
}

SceneObject* ObjectPointer::PointOnPosition(Vec2 position, bool isWorldPosition, Vec2 direction, bool handPointer) {
  SceneObject& pointer = (handPointer ? pointerHandTemplate : pointerArrowTemplate).Instantiate(*pointersParent);
  if (!isWorldPosition)
    pointer.SetPosition(position);
  else if (auto place = pointersParent->Rect().ScreenToLocal(Camera::WorldToScreen(position)))
    pointer.Rect().SetAnchoredPosition(*place);
  // Converts radians to degrees: direction (1, 0) gives 0 and (0, 1) gives 90.
  pointer.SetLocalRotation(std::atan2(direction.y, direction.x) * 57.29578F);
  pointers.push_back(pointer);
  return &pointer;
}

void ObjectPointer::StopPointing(SceneObject* pointer) {
  auto found = std::find(pointers.begin(), pointers.end(), pointer);
  if (!pointer || found == pointers.end()) return;
  pointers.erase(found);
  pointer->Destroy();
}

}  // namespace ludo
