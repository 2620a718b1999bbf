#include "platform/ui/line_renderer.h"

#include <algorithm>

namespace ludo {

void LineRenderer::Draw(DrawContext& context) {
  Color drawn = context.Tinted(color);
  if (points.size() < 2 || drawn.a <= 0) return;
  std::vector<ShapePoint> edge;
  std::vector<uint16_t> indices;
  for (size_t i = 0; i < points.size() && edge.size() < 65000; i++) {
    // The border goes through the corners at half the angle, which keeps the line equally wide.
    Vec2 in = (points[i] - points[i > 0 ? i - 1 : 0]).Normalized();
    Vec2 out = (points[std::min(i + 1, points.size() - 1)] - points[i]).Normalized();
    Vec2 along = (in + out).Normalized(), side{-along.y, along.x};
    Vec2 normal = in == Vec2{} ? Vec2{-out.y, out.x} : Vec2{-in.y, in.x};
    float reach = width / 2 / std::max(0.3F, Dot(side, normal));
    auto first = static_cast<uint16_t>(edge.size());
    edge.push_back({points[i] + side * reach, {0.5F, 0.5F}, drawn});
    edge.push_back({points[i] - side * reach, {0.5F, 0.5F}, drawn});
    if (i == 0) continue;
    for (int offset : {-2, -1, 0, 0, -1, 1}) indices.push_back(static_cast<uint16_t>(first + offset));
  }
  context.list.Triangles(context.ToScreen(Object()), *Texture::White(), edge, indices);
}

}  // namespace ludo
