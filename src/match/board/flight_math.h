#pragma once

#include <span>

#include "platform/animation/flight_path.h"

namespace ludo {

// A point of the bent way that these control points pull at, any number of them. `t` is not clamped.
Vec2 PointOnBezier(std::span<const Vec2> points, float t);

// The same bend between two other points: moved, turned and scaled as a whole.
BezierPath FitOnto(const BezierPath& path, Vec2 start, Vec2 end);

}  // namespace ludo
