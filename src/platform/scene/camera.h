#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// An upright view of the world. `Size` is half the height that it shows, in world units; the width follows from the screen's shape. The
// first active camera is the main one, through which everything is drawn. A scene without a camera is seen as if one stood at the origin.
class Camera : public Component {
 public:
  float Size() const { return size; }
  void SetSize(float halfHeight);
  Color background = Color::Hex(0x1B2A6B);

  // The camera through which everything is drawn; null when none is active.
  static Camera* Main();
  // Width of the screen divided by its height.
  static float Aspect();

  // Convert points between the world and the screen, where they are pixels from the lower left corner.
  static Vec2 WorldToScreen(Vec2 world) { return View().Apply(world); }
  static Vec2 ScreenToWorld(Vec2 screen) { return View().Inverse().Apply(screen); }
  // The main camera's transform from world space to screen pixels.
  static Affine View();
  // Raised inside the call that changes what the main camera shows: it moved, was resized, or another one became the main camera.
  static Event<>& ViewChanged();

  void OnEnable() override;
  void OnDisable() override;

 private:
  float size = 9.6F;
};

}  // namespace ludo
