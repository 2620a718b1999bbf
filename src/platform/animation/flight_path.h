#pragma once

#include <vector>

#include "platform/base/math.h"

namespace ludo {

// A bent way from one point to another, pulled towards two control points. `t` is not clamped: outside 0..1 the way goes on.
struct BezierPath {
  Vec2 start, startControl, endControl, end;
  Vec2 At(float t) const;
};

// A soft way through all its points, first to last.
class CatmullRomPath {
 public:
  // Needs at least one point.
  explicit CatmullRomPath(std::vector<Vec2> points);
  // The place after a share (0..1) of the whole length: even steps of `t` are even steps on the way.
  Vec2 At(float t) const;

 private:
  Vec2 Raw(float t) const;
  std::vector<Vec2> points;
  std::vector<float> lengths;  // of the way up to each sample
};

}  // namespace ludo
