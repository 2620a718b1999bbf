/*
 * Computes points on curves. `BezierPath` evaluates its formula directly, so its speed varies with
 * `t`. `CatmullRomPath` first measures its curve by sampling `Raw`; `At` then looks up in
 * `lengths` which `Raw` parameter belongs to a distance.
 */
#include "platform/animation/flight_path.h"

#include <algorithm>

#include "platform/base/errors.h"

namespace ludo {

Vec2 BezierPath::At(float t) const {
  float left = 1 - t;
  return left * left * left * start + 3 * left * left * t * startControl + 3 * left * t * t * endControl + t * t * t * end;
}

static constexpr int samplesPerPiece = 16;

CatmullRomPath::CatmullRomPath(std::vector<Vec2> points) : points(std::move(points)) {
  if (this->points.empty()) throw ArgumentError("a path needs a point");
  // Three points make two pieces and 32 steps. A single point makes none, so the total length
  // stays 0 and `At` returns that point.
  size_t samples = (this->points.size() - 1) * samplesPerPiece;
  lengths.push_back(0);
  for (size_t i = 1; i <= samples; i++)
    lengths.push_back(lengths.back() + Distance(Raw(static_cast<float>(i - 1) / static_cast<float>(samples)),
                                                Raw(static_cast<float>(i) / static_cast<float>(samples))));
}

Vec2 CatmullRomPath::At(float t) const {
  if (t <= 0 || lengths.back() <= 0) return points.front();
  if (t >= 1) return points.back();
  float wanted = t * lengths.back();
  // `next` is at least 1, as the first length is 0, and the shortened range keeps it at most the
  // last index. With lengths 0, 1, 3, 4 and t = 0.5, wanted is 2, next is 2 and part is 0.5.
  size_t next = static_cast<size_t>(std::upper_bound(lengths.begin(), lengths.end() - 1, wanted) - lengths.begin());
  float span = lengths[next] - lengths[next - 1];
  float part = span > 0 ? (wanted - lengths[next - 1]) / span : 0;
  return Raw((static_cast<float>(next - 1) + part) / static_cast<float>(lengths.size() - 1));
}

Vec2 CatmullRomPath::Raw(float t) const {
  if (points.size() == 1) return points[0];
  float scaled = Clamp01(t) * static_cast<float>(points.size() - 1);
  // At t = 1 the last piece is used with u = 1, as no piece begins at the last point.
  int piece = std::min(static_cast<int>(scaled), static_cast<int>(points.size()) - 2);
  float u = scaled - static_cast<float>(piece), u2 = u * u, u3 = u2 * u;
  auto at = [this](int i) {
    int last = static_cast<int>(points.size()) - 1;
    // Beyond its ends the curve goes on straight.
    if (i < 0) return 2 * points[0] - points[1];
    if (i > last) return 2 * points[static_cast<size_t>(last)] - points[static_cast<size_t>(last) - 1];
    return points[static_cast<size_t>(i)];
  };
  Vec2 a = at(piece - 1), b = at(piece), c = at(piece + 1), d = at(piece + 2);
  return 0.5F * (2 * b + (c - a) * u + (2 * a - 5 * b + 4 * c - d) * u2 + (3 * b - a - 3 * c + d) * u3);
}

}  // namespace ludo
