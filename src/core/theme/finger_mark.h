#pragma once

#include "platform/draw/sprite.h"
#include "platform/scene/visual.h"

namespace ludo {

// A soft ring of light where a finger has come down and no widget answers, so that the player sees that the phone has felt it. It stands in
// front of everything and outlives scenes.
class FingerMark final : public Visual {
 public:
  // Runs before an open system sheet hides the taps of this frame.
  static constexpr UpdateOrder updateOrder = UpdateOrder::BoardTaps;

  static void AddToApp();
  bool IsShown() const;

  void OnUpdate() override;
  void Draw(DrawContext& context) override;

 private:
  static constexpr double seconds = 0.3;

  SpritePtr picture;
  Vec2 place;  // on the screen
  double pressedAt = -seconds;
};

}  // namespace ludo
