#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// The glow of the yard whose seat has the turn: a pulsing ground and frame with a light that runs along it, and sparkles that rise inside.
// The glow is computed when a frame is drawn.
class YardGlow : public Visual {
 public:
  Vec2 size;  // of the yard, in world units

  void SetColors(Color perimeter, Color fill, Color sparkles);
  void Begin();
  // Lets the glow fade within half a second.
  void End();
  bool HasEnded() const { return hasEnded; }

  void Draw(DrawContext& context) override;

 private:
  Color perimeterColor, fillColor, sparklesColor;
  int64_t since = 0;  // when the glow began or, after `End`, when it ended
  bool hasEnded = true;
};

}  // namespace ludo
