/*
 * Draws each pair of neighbouring points as a rectangle of two triangles, and hands all of them
 * over in one call. Fewer than two points or an invisible colour draw nothing.
 */
#include "platform/ui/line_renderer.h"

namespace ludo {

void LineRenderer::Draw(DrawContext& context) {
  Color drawn = context.Tinted(color);
  if (points.size() < 2 || drawn.a <= 0) return;
  std::vector<ShapePoint> corners;
  std::vector<uint16_t> indices;
  // Indices have 16 bits, so the corners must stay below 65536. Longer lines end after 65000
  // corners, which is 16250 pieces.
  for (size_t i = 1; i < points.size() && corners.size() < 65000; i++) {
    Vec2 along = (points[i] - points[i - 1]).Normalized() * (width / 2), side{-along.y, along.x};
    // Pieces overlap by half the width, which closes the corners between them.
    Vec2 from = i > 1 ? points[i - 1] - along : points[i - 1], to = i + 1 < points.size() ? points[i] + along : points[i];
    for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(corners.size() + static_cast<size_t>(corner)));
    for (Vec2 corner : {from - side, to - side, to + side, from + side}) corners.push_back({corner, {0.5F, 0.5F}, drawn});
  }
  context.list.Triangles(context.ToScreen(Object()), *Texture::White(), corners, indices);
}

}  // namespace ludo
