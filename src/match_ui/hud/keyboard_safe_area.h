#pragma once

#include "platform/base/app_static.h"
#include "platform/scene/camera.h"
#include "platform/ui/input_field.h"

namespace ludo {

// Keeps its rectangle, which fills its parent, above the on-screen keyboard while a field is edited, and moves the camera so that the
// middle of the world stays in the middle of the free part of the screen. The parent is as large as the screen.
class KeyboardSafeArea : public Component {
 public:
  // Raised with true when the keyboard appears or changes its height, and with false when it closes. Also raised with false in the first
  // frame.
  static Event<bool>& OnScreenVisibleHeightChange();

  Ref<Camera> mainCamera;
  Ref<InputField> inputField;
  // In screen pixels. `bottomOffset` counts only while the keyboard is lower than `bottomOffset`.
  float leftOffset = 0, rightOffset = 0, topOffset = 0, bottomOffset = 0;

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  void ApplySafeArea(float keyboardHeight);
  void MoveCamera(float keyboardHeight);

  float lastScreenHeight = 0;  // of the keyboard
  Vec2 cameraInitialPos;
};

}  // namespace ludo
