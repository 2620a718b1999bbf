#pragma once

#include <cstdint>
#include <span>

#include "platform/animation/flight_path.h"

namespace ludo {

class SceneObject;
struct Sprite;

inline constexpr float FullDegree = 360;

// A point of the bent way that these control points pull at, any number of them. `t` is not clamped.
Vec2 PointOnBezier(std::span<const Vec2> points, float t);

// The same bend between two other points: moved, turned and scaled as a whole.
BezierPath FitOnto(const BezierPath& path, Vec2 start, Vec2 end);

// In how many ways `k` things can be chosen from `n`.
int64_t BinomialCoefficient(int n, int k);

// `degrees` count against the clock.
Vec2 RotatePointAroundPivot(Vec2 point, Vec2 pivot, float degrees);
inline Vec2 ScalePointTowardsPivot(Vec2 point, Vec2 pivot, float scaleFactor) { return pivot + (point - pivot) * scaleFactor; }
// This frame's share of one turn a second with the clock, in degrees; and an object turned by it.
float RotationStepCalculation();
void RotateObjectAround(SceneObject& object);

// The place below `to` that is seen where `localPosition` below `from` is.
Vec2 ConvertLocalPositionBetweenTransforms(Vec2 localPosition, const SceneObject& from, const SceneObject& to);
// The scale at which a picture on the board is so many world units large.
Vec2 GetScaleForSpriteForSize(const Sprite& sprite, Vec2 desiredUnits);

}  // namespace ludo
