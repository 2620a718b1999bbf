#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/object/build.h"
#include "platform/scene/camera.h"

namespace ludo {

// Places effects on the canvas of the loaded scene, such as rewards that fly from the board to the player's panel, and tells where objects
// of the board and of the interface lie on that canvas.
class VFXManager : public AManager<VFXManager> {
 public:
  // Both return null while the scene has no controller.
  Camera* MainCamera() const;
  SceneObject* VFXParent() const;

  // Creates an effect on the canvas. Returns null without a canvas.
  template <class T>
  T* CreateEffectOnCanvas(const Template<T>& effect) const {
    SceneObject* parent = VFXParent();
    return parent ? &effect.Instantiate(*parent) : nullptr;
  }
  // Where a point of the world is seen on the canvas; (0, 0) when that is unknown.
  Vec2 GetLocalPositionOnCanvas(Vec2 worldPosition) const;
  // Where the pivot of an interface object lies on the canvas.
  Vec2 GetPositionOnCanvas(const SceneObject& canvasImage) const;
};

}  // namespace ludo
