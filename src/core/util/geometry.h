#pragma once

#include <cstdint>
#include <span>

#include "platform/animation/flight_path.h"

namespace ludo {

class SceneObject;
struct Sprite;

inline constexpr float FullDegree = 360;

// A point of the Bézier curve with these control points, any number of them. `t` is not clamped.
Vec2 PointOnBezier(std::span<const Vec2> points, float t);

// The same curve as `path`, but moved, turned and scaled so that it leads from `start` to `end`.
BezierPath FitOnto(const BezierPath& path, Vec2 start, Vec2 end);

// In how many ways `k` things can be chosen from `n`.
int64_t BinomialCoefficient(int n, int k);

// `degrees` count counterclockwise.
Vec2 RotatePointAroundPivot(Vec2 point, Vec2 pivot, float degrees);
inline Vec2 ScalePointTowardsPivot(Vec2 point, Vec2 pivot, float scaleFactor) { return pivot + (point - pivot) * scaleFactor; }
// The angle, in degrees, by which an object turns in this frame if it turns clockwise once a second. The second function turns an object by
// this angle.
float RotationStepCalculation();
void RotateObjectAround(SceneObject& object);

// The local position below `to` that has the same place on the screen as `localPosition` below `from`.
Vec2 ConvertLocalPositionBetweenTransforms(Vec2 localPosition, const SceneObject& from, const SceneObject& to);
// The scale at which a picture on the board is this many world units large.
Vec2 GetScaleForSpriteForSize(const Sprite& sprite, Vec2 desiredUnits);

}  // namespace ludo
