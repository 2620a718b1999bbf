/*
 * Builds each light from a theme picture that is tinted with the given colour. Rays and glow are
 * blended additively, so they brighten what is behind them, and rays and frames also play a clip.
 * Glare is a Frame with a fixed colour and margin.
 */
#include "core/theme/lights.h"

#include "platform/animation/animator.h"

namespace ludo::lights {

SceneObject& Rays(SceneObject& parent, Color color, float size) {
  Image& rays = theme::Picture(parent, "Rays", "ui/rays_tint", {size, size});
  rays.color = color;
  rays.look.blend = Blend::Additive;
  theme::Animate(rays.Object(), "result/rays");
  return rays.Object();
}

Image& Glow(SceneObject& parent, Color color, Vec2 size) {
  Image& glow = theme::Picture(parent, "Glow", "ui/glow_tint", size);
  glow.color = color;
  glow.look.blend = Blend::Additive;
  return glow;
}

Image& Frame(SceneObject& parent, std::string name, Color color, float margin) {
  Image& frame = theme::Picture(parent, std::move(name), "board/glow_frame_tint");
  frame.color = color;
  frame.look.fillCenter = false;
  frame.look.borderScale = 0.55F;
  // Negative insets push the edges outwards: a margin of 14 makes the frame 28 units wider and
  // higher than its parent.
  frame.Object().Rect().Stretch({-margin, -margin, -margin, -margin});
  theme::Animate(frame.Object(), "result/pulse");
  return frame;
}

SceneObject& Glare(Button& button) {
  SceneObject& glare = Frame(button.Object(), "Glare", Color::Hex(0xFFD75E), 14).Object();
  glare.SetAsFirstSibling();
  return glare;
}

}  // namespace ludo::lights
