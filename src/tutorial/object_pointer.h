#pragma once

#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/object/build.h"

namespace ludo {

// Shows hands and arrows that point at things on the screen. A pointer stays until it is stopped or its scene ends.
class ObjectPointer : public AMonoSingleton<ObjectPointer> {
 public:
  // Builds the layer for the pointers as the last child of `canvas`, so that pointers are drawn in front of what the canvas holds already.
  static ObjectPointer& Build(SceneObject& canvas);

  // Points at a rectangle of the interface. The pointer's tip is at the middle of the rectangle, or at the edge that a pointer in this
  // direction reaches first.
  SceneObject* PointOnRectTransform(SceneObject& target, Vec2 direction, bool fromCenter, bool handPointer);
  // The middle of the rectangle, or with a direction the middle of the edge on that side.
  static Vec2 GetPositionOnRectTransform(SceneObject& target, Vec2 direction);
  // Points at a place of the board, or of the interface.
  SceneObject* PointOnPosition(Vec2 position, bool isWorldPosition, Vec2 direction, bool handPointer);
  void StopPointing(SceneObject* pointer);

 private:
  // The parent object of all pointers.
  Ref<SceneObject> pointersParent;
  Template<SceneObject> pointerArrowTemplate, pointerHandTemplate;

  std::vector<Ref<SceneObject>> pointers;
};

}  // namespace ludo
