#pragma once

#include <vector>

#include "platform/scene/visual.h"

namespace ludo {

// Draws a line through points of its object's own space. On a canvas, the line is sorted with that canvas. On the board, it lies in the
// sorting layer `Default`.
class LineRenderer : public Visual {
 public:
  std::vector<Vec2> points;
  float width = 0.1F;
  Color color;

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
