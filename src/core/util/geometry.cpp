/*
 * Works out curve points, rotations, coordinates and scales on the plane. Nothing is kept between
 * calls. The turning of an object alone depends on time: its step is the share of a full circle
 * that fits the frame, and is added to the object's local rotation.
 */
#include "core/util/geometry.h"

#include <vector>

#include "platform/draw/sprite.h"
#include "platform/loop/time.h"
#include "platform/object/scene_object.h"

namespace ludo {

Vec2 PointOnBezier(std::span<const Vec2> points, float t) {
  std::vector<Vec2> left(points.begin(), points.end());
  // Each round blends neighbours and leaves one point fewer. Working in place is right because
  // `left[i + 1]` is still unblended when `left[i]` needs it. With 0, 10, 20 on one axis and t =
  // 0.5, the rounds give 5, 15 and then 10.
  for (size_t count = left.size(); count > 1; count--)
    for (size_t i = 0; i + 1 < count; i++) left[i] = Lerp(left[i], left[i + 1], t);
  return left.front();
}

BezierPath FitOnto(const BezierPath& path, Vec2 start, Vec2 end) {
  const Vec2 from = path.end - path.start, to = end - start;
  const float square = Dot(from, from);
  // A path that ends where it starts has no direction to turn and would divide by zero, so a
  // straight one replaces it.
  if (square == 0) return {start, start, end, end};
  // The rotation and scaling that take `from` to `to`, as one complex number.
  const Vec2 turn = Vec2{Dot(from, to), from.x * to.y - from.y * to.x} / square;
  auto fit = [&](Vec2 point) {
    Vec2 offset = point - path.start;
    return start + Vec2{offset.x * turn.x - offset.y * turn.y, offset.x * turn.y + offset.y * turn.x};
  };
  return {start, fit(path.startControl), fit(path.endControl), end};
}

int64_t BinomialCoefficient(int n, int k) {
  int64_t result = 1;
  // Multiplying before dividing keeps every step whole: for n = 5 and k = 2, 5 / 1 is 5, then 5 *
  // 4 / 2 is 10.
  for (int i = 1; i <= k; i++) result = result * n-- / i;
  return result;
}

Vec2 RotatePointAroundPivot(Vec2 point, Vec2 pivot, float degrees) { return Affine::From(pivot, degrees, {1, 1}).Apply(point - pivot); }

float RotationStepCalculation() { return -FullDegree * Time::Delta(); }
void RotateObjectAround(SceneObject& object) { object.SetLocalRotation(object.LocalRotation() + RotationStepCalculation()); }

Vec2 ConvertLocalPositionBetweenTransforms(Vec2 localPosition, const SceneObject& from, const SceneObject& to) {
  return to.ToLocal(from.ToWorld(localPosition));
}

Vec2 GetScaleForSpriteForSize(const Sprite& sprite, Vec2 desiredUnits) {
  const Vec2 size = sprite.WorldSize();
  return {desiredUnits.x / size.x, desiredUnits.y / size.y};
}

}  // namespace ludo
