#pragma once

#include "platform/scene/camera.h"

namespace ludo {

// Keeps the match clear of the banner and of the screen's unsafe edges: it moves the camera, fits the interface's rectangle, and lays a
// backdrop under the banner. The parent of rectangle and backdrop must be as large as the screen.
class BannerSafeArea : public Component {
 public:
  Ref<SceneObject> bannerBackgroundTransform, safeAreaTransform;
  // Further rectangles that are fitted like the interface's. They hold widgets that must lie in front of the interface or behind it.
  std::vector<Ref<SceneObject>> furtherAreas;

  // Adds this component to `safeArea`, and makes a backdrop beside it.
  static BannerSafeArea& Build(SceneObject& safeArea);

  void OnCreate() override;
  void OnStart() override;

 private:
  void OnKeyboardChanged(bool isShown);
  void Apply();
  void MoveCamera(Rect withBanner, bool isOnTop);
  void PlaceInterface(Rect area, bool isOnTop);

  Ref<Camera> camera;
  Vec2 cameraPosition;
  bool isKeyboardShown = false;
};

}  // namespace ludo
