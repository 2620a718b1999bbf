#include "platform/ui/rect_transform.h"

#include "platform/object/scene_object.h"

namespace ludo {

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  if (anchorMin == min && anchorMax == max) return;
  anchorMin = min;
  anchorMax = max;
  Changed();
}

void RectTransform::SetPivot(Vec2 value) {
  if (pivot == value) return;
  pivot = value;
  Changed();
}

void RectTransform::SetAnchoredPosition(Vec2 value) {
  if (anchoredPosition == value) return;
  anchoredPosition = value;
  Changed();
}

void RectTransform::SetSizeDelta(Vec2 value) {
  if (sizeDelta == value) return;
  sizeDelta = value;
  Changed();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  sizeDelta = max - min;
  anchoredPosition = min + sizeDelta * pivot;
  Changed();
}

Vec2 RectTransform::Size() const {
  Vec2 parentSize;
  if (object.Parent() && object.Parent()->RectOrNone()) parentSize = object.Parent()->RectOrNone()->Size();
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

bool RectTransform::ContainsWorldPoint(Vec2 worldPoint) const { return Local().Contains(object.ToLocal(worldPoint)); }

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
  return parent.Min() + parent.Size() * reference + anchoredPosition;
}

void RectTransform::SetLocalPosition(Vec2 position) { SetAnchoredPosition(anchoredPosition + position - LocalPosition()); }

void RectTransform::Changed() { object.PlaceChanged(); }

}  // namespace ludo
