/*
 * Computes an object's rectangle from its anchors, pivot, position and size delta. Size and local
 * position aren't stored but worked out on request, with the size going up through the parents as
 * far as anchors are spread. Setters ignore equal values; other changes end in `Moved` or
 * `Resized`, which tell the object and, for `Resized`, also its parent.
 */
#include "platform/ui/rect_transform.h"

#include "platform/object/scene_object.h"
#include "platform/scene/camera.h"

namespace ludo {

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  if (anchorMin == min && anchorMax == max) return;
  anchorMin = min;
  anchorMax = max;
  Resized();
}

void RectTransform::SetPivot(Vec2 value) {
  if (pivot == value) return;
  pivot = value;
  // The size stays the same, but layout groups place children by their pivot, so the parent has to
  // hear of it.
  Resized();
}

void RectTransform::SetAnchoredPosition(Vec2 value) {
  if (anchoredPosition == value) return;
  anchoredPosition = value;
  Moved();
}

void RectTransform::SetSizeDelta(Vec2 value) {
  if (sizeDelta == value) return;
  sizeDelta = value;
  Resized();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  SetSizeDelta(max - min);
  // Needs the new `sizeDelta`, so the size is set first. Offsets of 10 and -20 with a centred
  // pivot give a size delta of -30 and a position of 10 - 15 = -5.
  SetAnchoredPosition(min + sizeDelta * pivot);
}

Vec2 RectTransform::Size() const {
  if (anchorMin == anchorMax) return sizeDelta;
  Vec2 parentSize;
  if (object.Parent() && object.Parent()->RectOrNone()) parentSize = object.Parent()->RectOrNone()->Size();
  // Anchors at 0.25 and 0.75 in a parent 400 wide with a delta of -20 give 180. Without a parent
  // rectangle only the delta remains.
  return parentSize * (anchorMax - anchorMin) + sizeDelta;
}

Rect RectTransform::Local() const {
  Vec2 size = Size();
  return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void RectTransform::WorldCorners(Vec2 (&corners)[4]) const {
  Rect local = Local();
  corners[0] = object.ToWorld({local.Left(), local.Bottom()});
  corners[1] = object.ToWorld({local.Left(), local.Top()});
  corners[2] = object.ToWorld({local.Right(), local.Top()});
  corners[3] = object.ToWorld({local.Right(), local.Bottom()});
}

Rect RectTransform::BoundsIn(const Affine& view) const {
  Vec2 corners[4];
  WorldCorners(corners);
  // Starts from a real corner, as starting from zero would pull the origin into the bounds.
  Vec2 min = view.Apply(corners[0]), max = min;
  for (Vec2 corner : corners) {
    Vec2 p = view.Apply(corner);
    min = {std::min(min.x, p.x), std::min(min.y, p.y)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y)};
  }
  return Rect::FromMinMax(min, max);
}

// An object that is scaled to 0 contains no point. Without this check, its inverse would map every point to its pivot.
static bool IsFlat(const Affine& world) { return world.a * world.d == world.b * world.c; }

bool RectTransform::ContainsWorldPoint(Vec2 worldPoint) const {
  return !IsFlat(object.World()) && Local().Contains(object.ToLocal(worldPoint));
}

bool RectTransform::ContainsScreenPoint(Vec2 screenPoint) const { return ContainsWorldPoint(Camera::ScreenToWorld(screenPoint)); }

std::optional<Vec2> RectTransform::ScreenToLocal(Vec2 screenPoint) const {
  if (IsFlat(object.World())) return std::nullopt;
  return object.ToLocal(Camera::ScreenToWorld(screenPoint));
}

RectTransform& RectTransform::Stretch(Edges margins) {
  SetAnchors({0, 0}, {1, 1});
  SetOffsets({margins.left, margins.bottom}, {-margins.right, -margins.top});
  return *this;
}

RectTransform& RectTransform::Place(Vec2 at, Vec2 size, Vec2 offset) {
  SetAnchors(at, at);
  SetPivot(at);
  SetSizeDelta(size);
  SetAnchoredPosition(offset);
  return *this;
}

Vec2 RectTransform::LocalPosition() const {
  if (!object.Parent() || !object.Parent()->RectOrNone()) return anchoredPosition;
  Rect parent = object.Parent()->RectOrNone()->Local();
  Vec2 reference = anchorMin + (anchorMax - anchorMin) * pivot;
  // In a parent 400 wide with a centred pivot, anchors at the right edge and a position of -10
  // give -200 + 400 - 10 = 190.
  return parent.Min() + parent.Size() * reference + anchoredPosition;
}

// The anchored position enters `LocalPosition` as a plain sum, so adding the missing difference is
// enough.
void RectTransform::SetLocalPosition(Vec2 position) { SetAnchoredPosition(anchoredPosition + position - LocalPosition()); }

void RectTransform::Moved() { object.PlaceChanged(); }

void RectTransform::Resized() {
  Moved();
  internal::rectangleResizes++;
  if (object.Parent()) internal::ChildrenChanged(*object.Parent());
}

}  // namespace ludo
