#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// An upright view of the world: `Size` is half the height it shows, in world units; the width follows from the screen's shape. The first
// active camera is the main one, through which everything is drawn. A scene without a camera is seen as if one stood at the origin.
class Camera : public Component {
 public:
  float Size() const { return size; }
  void SetSize(float halfHeight);
  Color background = Color::Hex(0x1B2A6B);

  // The camera that everything is drawn through; none when the scene has none.
  static Camera* Main();
  // Width of the screen divided by its height.
  static float Aspect();

  // Points of the screen are pixels from its lower left corner.
  static Vec2 WorldToScreen(Vec2 world) { return View().Apply(world); }
  static Vec2 ScreenToWorld(Vec2 screen) { return View().Inverse().Apply(screen); }
  // The main camera's map from the world to screen pixels.
  static Affine View();
  // Raised inside the call that changes what the main camera shows: it moved, was resized, or another one became the main camera.
  static Event<>& ViewChanged();

  void OnEnable() override;
  void OnDisable() override;

 private:
  float size = 9.6F;
};

}  // namespace ludo
