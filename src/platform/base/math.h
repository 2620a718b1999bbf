#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string_view>

namespace ludo {

// A point or a direction. World and interface space have y upwards; screen points are pixels from the lower left corner.
struct Vec2 {
  float x = 0, y = 0;

  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend constexpr Vec2 operator*(float f, Vec2 a) { return a * f; }
  friend constexpr Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
  friend constexpr Vec2 operator/(Vec2 a, Vec2 b) { return {a.x / b.x, a.y / b.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  friend constexpr bool operator==(Vec2, Vec2) = default;

  float Length() const { return std::hypot(x, y); }
  Vec2 Normalized() const {
    float length = Length();
    return length > 0 ? *this / length : Vec2{};
  }
};

inline float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
// `t` can lie outside 0..1. The result then lies beyond `a` or `b`.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }

// An upright rectangle given by its lower left corner and size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Left() const { return x; }
  constexpr float Right() const { return x + width; }
  constexpr float Bottom() const { return y; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Min() const { return {x, y}; }
  constexpr Vec2 Max() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
  constexpr bool Overlaps(const Rect& o) const { return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top(); }
  static constexpr Rect FromMinMax(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
  // The part that both rectangles cover; empty (width or height 0) when there is none.
  constexpr Rect Intersect(const Rect& o) const {
    Vec2 min{std::max(x, o.x), std::max(y, o.y)};
    Vec2 max{std::min(Right(), o.Right()), std::min(Top(), o.Top())};
    return FromMinMax(min, {std::max(min.x, max.x), std::max(min.y, max.y)});
  }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// Distances from the four edges, for the borders of sliced pictures and the padding of layouts.
struct Edges {
  float left = 0, right = 0, top = 0, bottom = 0;
  constexpr float Horizontal() const { return left + right; }
  constexpr float Vertical() const { return top + bottom; }
  friend constexpr bool operator==(const Edges&, const Edges&) = default;
};

// Red, green, blue and opacity, each 0..1, not premultiplied.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  // The colour 0xRRGGBB, opaque unless `alpha` says otherwise.
  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255, static_cast<float>(rgb & 255) / 255,
            alpha};
  }
  // Reads "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a common colour name; none when the text is neither.
  static std::optional<Color> Parse(std::string_view html);
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend constexpr Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
  friend constexpr bool operator==(Color, Color) = default;
};

constexpr Color Lerp(Color a, Color b, float t) { return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)}; }

namespace colors {
inline constexpr Color White{1, 1, 1, 1}, Black{0, 0, 0, 1}, Clear{1, 1, 1, 0};
}

// A rotation, scale and translation in the plane: maps an object's own space to its parent's, or to the world.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1;  // (a, b) is what becomes of (1, 0), and (c, d) what becomes of (0, 1)
  Vec2 move;

  // `degrees` turns counterclockwise.
  static Affine From(Vec2 position, float degrees, Vec2 scale) {
    // Quarter turns stay exact, so that comparing positions on a turned board works.
    float sine = 0, cosine = 1;
    float turn = std::fmod(degrees, 360.0F);
    if (turn < 0) turn += 360;
    if (turn == 90) {
      sine = 1, cosine = 0;
    } else if (turn == 180) {
      cosine = -1;
    } else if (turn == 270) {
      sine = -1, cosine = 0;
    } else if (turn != 0) {
      float radians = turn * 3.14159265358979F / 180;
      sine = std::sin(radians), cosine = std::cos(radians);
    }
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position};
  }
  Vec2 Apply(Vec2 p) const { return ApplyVector(p) + move; }
  Vec2 ApplyVector(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
  // The transform that applies `inner` first and then this one.
  Affine operator*(const Affine& inner) const {
    Vec2 x = ApplyVector({inner.a, inner.b}), y = ApplyVector({inner.c, inner.d});
    return {x.x, x.y, y.x, y.y, Apply(inner.move)};
  }
  // A flattened transform (scale 0) has no inverse. The result then maps everything to the origin.
  Affine Inverse() const {
    float det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, {}};
    Affine r{d / det, -b / det, -c / det, a / det, {}};
    r.move = -r.ApplyVector(move);
    return r;
  }
  friend constexpr bool operator==(const Affine&, const Affine&) = default;
};

}  // namespace ludo
