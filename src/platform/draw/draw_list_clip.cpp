// How shapes are cut to clips and masks before they reach a renderer.

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/draw/draw_list.h"
#include "platform/draw/polygon.h"

namespace ludo {

namespace {

using Vertex = DrawList::Vertex;

constexpr int arcSteps = 12;

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// How far `p` lies to the left of the line from `a` to `b`, times the length of that line.
float LeftOf(Vec2 a, Vec2 b, Vec2 p) { return Cross(b - a, p - a); }

void CutToSides(Polygon& shape, std::span<const Vec2> outline) {
  for (size_t i = 0; i < outline.size() && shape.count > 0; i++) {
    const Vec2 a = outline[i], b = outline[i + 1 == outline.size() ? 0 : i + 1];
    shape.Cut([&](Vec2 p) { return LeftOf(a, b, p); });
  }
}

std::pair<Vec2, Vec2> Bounds(const Vertex* points, size_t count) {
  Vec2 min = points[0].position, max = min;
  for (size_t i = 1; i < count; i++) {
    const Vec2 p = points[i].position;
    min = {std::min(min.x, p.x), std::min(min.y, p.y)}, max = {std::max(max.x, p.x), std::max(max.y, p.y)};
  }
  return {min, max};
}

}  // namespace

void DrawList::PushMask(const Affine& toScreen, const Rect& rect, float cornerRadius) {
  if (masks.size() == maskCount) masks.emplace_back();
  Mask& mask = masks[maskCount++];
  mask.whole.clear(), mask.end.clear();
  mask.min = mask.max = {};
  if (!(rect.width > 0) || !(rect.height > 0)) return;

  const float radius = std::clamp(cornerRadius, 0.0F, std::min(rect.width, rect.height) / 2);
  const int steps = radius > 0 ? arcSteps : 0;
  std::vector<Vec2>& outline = mask.end;
  for (int corner = 0; corner < 4; corner++) {  // from the upper right one, counterclockwise
    const Vec2 center{corner == 0 || corner == 3 ? rect.Right() - radius : rect.x + radius,
                      corner < 2 ? rect.Top() - radius : rect.y + radius};
    for (int i = 0; i <= steps; i++) {
      const float angle = (static_cast<float>(corner) + (steps > 0 ? static_cast<float>(i) / static_cast<float>(steps) : 0)) * 1.57079633F;
      outline.push_back(toScreen.Apply(center + radius * Vec2{std::cos(angle), std::sin(angle)}));
    }
  }
  // Arcs of neighbouring corners can meet in one point. The outline keeps that point only once.
  outline.erase(std::unique(outline.begin(), outline.end(), [](Vec2 a, Vec2 b) { return Distance(a, b) < 0.01F; }), outline.end());
  if (outline.size() > 1 && Distance(outline.front(), outline.back()) < 0.01F) outline.pop_back();
  if (outline.size() < 3) return outline.clear();
  if (toScreen.a * toScreen.d - toScreen.b * toScreen.c < 0) std::reverse(outline.begin(), outline.end());

  // The edge fades over a little less than one pixel, half of it inside the outline. With a whole pixel, the borders of the fade could lie
  // exactly on the middles of pixels, where rounding would decide whether a row shows.
  const std::vector<Vec2> middle = outline;
  const size_t count = middle.size();
  for (size_t i = 0; i < count; i++) {
    const Vec2 in = (middle[i] - middle[(i + count - 1) % count]).Normalized(), out = (middle[(i + 1) % count] - middle[i]).Normalized();
    const Vec2 normal{(in.y + out.y) / 2, -(in.x + out.x) / 2};  // outwards
    const Vec2 half = normal * (0.47F / std::max(0.25F, Dot(normal, normal)));
    mask.whole.push_back(middle[i] - half);
    outline[i] = middle[i] + half;
  }
  // An upright rectangle inside the outline: most of what is drawn lies in it and needs no cutting.
  const float inset = radius * 0.3F;
  const Vec2 a = toScreen.Apply({rect.x + inset, rect.y + inset}), b = toScreen.Apply({rect.Right() - inset, rect.Top() - inset});
  if (toScreen.b == 0 && toScreen.c == 0)
    mask.min = {std::min(a.x, b.x) + 1, std::min(a.y, b.y) + 1}, mask.max = {std::max(a.x, b.x) - 1, std::max(a.y, b.y) - 1};
}

void DrawList::PopMask() {
  if (maskCount == 0) throw InvalidOperationError("PopMask without PushMask");
  maskCount--;
}

void DrawList::BeginUncut() {
  clips.push_back(clips.front());
  // Only the innermost mask applies. This one lets everything through.
  constexpr float far = 1e9F;
  if (masks.size() == maskCount) masks.emplace_back();
  Mask& mask = masks[maskCount++];
  mask.whole.assign(1, {});
  mask.min = {-far, -far}, mask.max = {far, far};
}

void DrawList::EndUncut() {
  PopMask();
  PopClip();
}

bool DrawList::Hidden(const Affine& toScreen, const Rect& rect) const {
  const Vec2 center = toScreen.Apply(rect.Center());
  const float halfX = (std::abs(toScreen.a * rect.width) + std::abs(toScreen.c * rect.height)) / 2;
  const float halfY = (std::abs(toScreen.b * rect.width) + std::abs(toScreen.d * rect.height)) / 2;
  const Rect& clip = clips.back();
  // Written so that NaN positions count as hidden.
  return !(center.x + halfX > clip.x && center.x - halfX < clip.Right() && center.y + halfY > clip.y && center.y - halfY < clip.Top());
}

void DrawList::Show(const Vertex* points, size_t count) {
  const auto [min, max] = Bounds(points, count);
  const Rect& clip = clips.back();
  if (!(max.x > clip.x && min.x < clip.Right() && max.y > clip.y && min.y < clip.Top())) return;
  if (min.x >= clip.x && max.x <= clip.Right() && min.y >= clip.y && max.y <= clip.Top()) {
    if (maskCount > 0) return Masked(points, count);
    return Emit(points, count, min, max);
  }
  Polygon shape;
  for (size_t i = 0; i < count; i++) shape.Add(points[i]);
  shape.Cut(clip);
  if (shape.count < 3) return;
  if (maskCount > 0) return Masked(shape.points.data(), shape.count);
  const auto [newMin, newMax] = Bounds(shape.points.data(), shape.count);
  Emit(shape.points.data(), shape.count, newMin, newMax);
}

void DrawList::Masked(const Vertex* points, size_t count) {
  const Mask& mask = masks[maskCount - 1];
  if (mask.whole.empty()) return;
  const auto [min, max] = Bounds(points, count);
  if (min.x >= mask.min.x && max.x <= mask.max.x && min.y >= mask.min.y && max.y <= mask.max.y) return Emit(points, count, min, max);

  Polygon all;
  for (size_t i = 0; i < count; i++) all.Add(points[i]);
  Polygon whole = all;
  CutToSides(whole, mask.whole);
  if (whole.count >= 3) Emit(whole.points.data(), whole.count, min, max);

  for (size_t i = 0; i < mask.whole.size(); i++) {
    const size_t next = i + 1 == mask.whole.size() ? 0 : i + 1;
    const Vec2 side[4] = {mask.whole[next], mask.whole[i], mask.end[i], mask.end[next]};
    Polygon edge = all;
    CutToSides(edge, side);
    if (edge.count < 3) continue;
    const float depth = LeftOf(side[0], side[1], mask.end[i]);
    for (size_t p = 0; p < edge.count; p++) {
      const float share = depth > 0 ? 1 - Clamp01(LeftOf(side[0], side[1], edge.points[p].position) / depth) : 0;
      for (uint8_t& part : edge.points[p].color) part = static_cast<uint8_t>(std::lround(static_cast<float>(part) * share));
    }
    Emit(edge.points.data(), edge.count, min, max);
  }
}

}  // namespace ludo
