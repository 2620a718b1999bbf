#pragma once

#include <vector>

#include "platform/base/math.h"

namespace ludo {

// A value over time, set by keys with slopes and smooth between them. Before the first key it has the value of the first key, after the
// last key that of the last one.
class AnimationCurve {
 public:
  struct Key {
    float time = 0, value = 0;
    float inSlope = 0, outSlope = 0;  // value per unit of time when arriving and when leaving
    friend bool operator==(const Key&, const Key&) = default;
  };

  // From (0, 0) to (1, 1), slow at both ends.
  AnimationCurve() : AnimationCurve({{0, 0}, {1, 1}}) {}
  explicit AnimationCurve(std::vector<Key> keys);
  // A straight line from (0, from) to (1, to).
  static AnimationCurve Linear(float from = 0, float to = 1);
  // A smooth curve through these points that never overshoots them.
  static AnimationCurve Through(std::vector<Vec2> points);

  float Evaluate(float time) const;
  const std::vector<Key>& Keys() const { return keys; }
  friend bool operator==(const AnimationCurve&, const AnimationCurve&) = default;

 private:
  std::vector<Key> keys;
};

}  // namespace ludo
