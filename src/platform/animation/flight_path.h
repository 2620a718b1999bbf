#pragma once

#include <vector>

#include "platform/base/math.h"

namespace ludo {

// A curve from one point to another, bent towards two control points. `t` is not clamped: outside 0..1 the curve goes on.
struct BezierPath {
  Vec2 start, startControl, endControl, end;
  Vec2 At(float t) const;
};

// A smooth curve through all its points, from first to last.
class CatmullRomPath {
 public:
  // Needs at least one point.
  explicit CatmullRomPath(std::vector<Vec2> points);
  // The point after a share (0..1) of the curve's length, so equal steps of `t` are equal distances.
  Vec2 At(float t) const;

 private:
  Vec2 Raw(float t) const;
  std::vector<Vec2> points;
  std::vector<float> lengths;  // length of the curve up to each sample
};

}  // namespace ludo
