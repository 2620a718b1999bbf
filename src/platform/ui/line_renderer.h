#pragma once

#include <vector>

#include "platform/scene/visual.h"

namespace ludo {

// Draws a line through points of its object's own space. On a canvas it sorts with it, on the board with the layer `Default`.
class LineRenderer : public Visual {
 public:
  std::vector<Vec2> points;
  float width = 0.1F;
  Color color;

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
