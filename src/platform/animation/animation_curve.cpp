/*
 * Computes a value between two keys as a cubic piece from their values and slopes. The constructor
 * sorts the keys by time, and the binary search in `Evaluate` depends on that order. `Linear` and
 * `Through` only work out slopes and pass finished keys to the constructor.
 */
#include "platform/animation/animation_curve.h"

#include <algorithm>

namespace ludo {

AnimationCurve::AnimationCurve(std::vector<Key> keys) : keys(std::move(keys)) {
  std::stable_sort(this->keys.begin(), this->keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

AnimationCurve AnimationCurve::Linear(float from, float to) {
  float slope = to - from;
  return AnimationCurve({{0, from, slope, slope}, {1, to, slope, slope}});
}

AnimationCurve AnimationCurve::Through(std::vector<Vec2> points) {
  std::stable_sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return a.x < b.x; });
  std::vector<Key> keys;
  for (size_t i = 0; i < points.size(); i++) {
    float slope = 0;
    // Where the points change from rising to falling, the slope is 0, so that the curve doesn't overshoot them.
    if (i > 0 && i + 1 < points.size()) {
      Vec2 before = points[i] - points[i - 1], after = points[i + 1] - points[i];
      if (before.y * after.y > 0 && before.x > 0 && after.x > 0) {
        float a = before.y / before.x, b = after.y / after.x;
        // The harmonic mean leans towards the flatter side: slopes of 1 and 3 give 2 * 1 * 3 / 4 =
        // 1.5.
        slope = 2 * a * b / (a + b);
      }
    } else if (points.size() == 2 && points[1].x > points[0].x) {
      slope = (points[1].y - points[0].y) / (points[1].x - points[0].x);
    }
    keys.push_back({points[i].x, points[i].y, slope, slope});
  }
  return AnimationCurve(std::move(keys));
}

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // Written as a negation so that a NaN time ends here, too, and never reaches the search.
  if (!(time > keys.front().time)) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // Finds the first key later than `time`. The checks above ensure that it has a predecessor, and
  // `span` is above 0 even where keys share a time.
  auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  const Key &from = *(next - 1), &to = *next;
  float span = to.time - from.time, t = (time - from.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * span * from.outSlope + (3 * t2 - 2 * t3) * to.value +
         (t3 - t2) * span * to.inSlope;
}

}  // namespace ludo
