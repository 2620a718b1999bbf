#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/draw_list.h"

namespace ludo {

// A convex shape that is cut along straight lines, together with its texture points and colours. Only the draw list uses it. It lives on
// the stack and has room for a quad cut by every side of a round mask.
struct Polygon {
  using Vertex = DrawList::Vertex;
  std::array<Vertex, 80> points;
  size_t count = 0;

  void Add(const Vertex& vertex) {
    if (count < points.size()) points[count++] = vertex;
  }

  // Keeps the part where `side`, a linear function of the position, is not negative.
  template <typename Side>
  void Cut(Side side) {
    std::array<float, 80> distance;
    bool outside = false;
    for (size_t i = 0; i < count; i++) outside |= (distance[i] = side(points[i].position)) < 0;
    if (!outside) return;
    const Polygon whole = *this;
    count = 0;
    for (size_t i = 0; i < whole.count; i++) {
      const size_t next = i + 1 == whole.count ? 0 : i + 1;
      if (distance[i] >= 0) Add(whole.points[i]);
      if ((distance[i] < 0) != (distance[next] < 0))
        Add(Between(whole.points[i], whole.points[next], distance[i] / (distance[i] - distance[next])));
    }
  }

  void Cut(const Rect& rect) {
    Cut([&](Vec2 p) { return p.x - rect.x; });
    Cut([&](Vec2 p) { return rect.Right() - p.x; });
    Cut([&](Vec2 p) { return p.y - rect.y; });
    Cut([&](Vec2 p) { return rect.Top() - p.y; });
  }

 private:
  static Vertex Between(const Vertex& a, const Vertex& b, float t) {
    Vertex v{Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), {}};
    for (size_t i = 0; i < 4; i++)
      v.color[i] = static_cast<uint8_t>(Lerp(static_cast<float>(a.color[i]), static_cast<float>(b.color[i]), t) + 0.5F);
    return v;
  }
};

}  // namespace ludo
