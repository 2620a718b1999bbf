/*
 * Finds the canvas and camera through the scene's controller on each call and keeps neither, so
 * nothing here outlasts a change of scene.
 */
#include "match/items/vfx_manager.h"

#include "platform/ui/rect_transform.h"
#include "services/startup/scene_controller.h"

namespace ludo {

Camera* VFXManager::MainCamera() const {
  SceneController* scene = SceneController::Instance();
  return scene ? scene->MainCamera() : nullptr;
}

SceneObject* VFXManager::VFXParent() const {
  SceneController* scene = SceneController::Instance();
  return scene ? scene->VFXParent() : nullptr;
}

// Converts from the world to the screen, then to the parent's own coordinates. The second
// conversion can fail, which gives (0, 0) too.
Vec2 VFXManager::GetLocalPositionOnCanvas(Vec2 worldPosition) const {
  SceneObject* parent = VFXParent();
  return parent ? parent->Rect().ScreenToLocal(Camera::WorldToScreen(worldPosition)).value_or(Vec2{}) : Vec2{};
}

Vec2 VFXManager::GetPositionOnCanvas(const SceneObject& canvasImage) const {
  SceneObject* parent = VFXParent();
  return parent ? parent->ToLocal(canvasImage.Position()) : Vec2{};
}

}  // namespace ludo
