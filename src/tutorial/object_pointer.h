#pragma once

#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/object/build.h"

namespace ludo {

// Puts hands and arrows on the screen that point at things. A pointer stays until it is stopped or its scene ends.
class ObjectPointer : public AMonoSingleton<ObjectPointer> {
 public:
  // Builds the layer of the pointers on a canvas, in front of what has been built there before.
  static ObjectPointer& Build(SceneObject& canvas);

  // Points at a rectangle of the interface. The tip is at its middle or at the edge that a pointer in this direction reaches first.
  SceneObject* PointOnRectTransform(SceneObject& target, Vec2 direction, bool fromCenter, bool handPointer);
  // A point of a rectangle: its middle, or with a direction the edge on that side.
  static Vec2 GetPositionOnRectTransform(SceneObject& target, Vec2 direction);
  // Points at a place of the board, or of the interface.
  SceneObject* PointOnPosition(Vec2 position, bool isWorldPosition, Vec2 direction, bool handPointer);
  void StopPointing(SceneObject* pointer);

 private:
  // The layer on which pointers stand.
  Ref<SceneObject> pointersParent;
  Template<SceneObject> pointerArrowTemplate, pointerHandTemplate;

  std::vector<Ref<SceneObject>> pointers;
};

}  // namespace ludo
