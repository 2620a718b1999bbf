#pragma once

#include <vector>

#include "platform/scene/visual.h"

namespace ludo {

// Draws a line through points of its object's own space, on the board or on a canvas.
class LineRenderer : public Visual {
 public:
  std::vector<Vec2> points;
  float width = 0.1F;
  Color color;
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
