#pragma once

#include <optional>

#include "platform/base/math.h"

namespace ludo {

class SceneObject;

// The rectangle of an interface object. Anchors are points of the parent's rectangle (0..1 from its lower left corner): the rectangle is as
// large as the space between them plus `SizeDelta`, and its pivot lies `AnchoredPosition` away from the same relative point between the
// anchors. The rectangle decides the object's local position. Owned by its scene object.
class RectTransform {
 public:
  explicit RectTransform(SceneObject& object) : object(object) {}

  SceneObject& Object() const { return object; }
  Vec2 AnchorMin() const { return anchorMin; }
  Vec2 AnchorMax() const { return anchorMax; }
  Vec2 Pivot() const { return pivot; }
  // Distance of the pivot from the anchors; stays as it is when anchors or pivot change.
  Vec2 AnchoredPosition() const { return anchoredPosition; }
  Vec2 SizeDelta() const { return sizeDelta; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 value);
  void SetAnchoredPosition(Vec2 value);
  void SetSizeDelta(Vec2 value);
  // Distances of the lower left and the upper right corner from their anchors.
  Vec2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
  Vec2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vec2{1, 1} - pivot); }
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const;
  // Gives the rectangle this size, whatever its anchors are.
  void SetSize(Vec2 size) { SetSizeDelta(sizeDelta + size - Size()); }
  // The rectangle in the object's own space, where the pivot is the origin.
  Rect Local() const;
  // World positions of the corners: lower left, upper left, upper right, lower right.
  void WorldCorners(Vec2 (&corners)[4]) const;
  // The smallest upright rectangle around this one, as seen through `view`.
  Rect BoundsIn(const Affine& view) const;
  bool ContainsWorldPoint(Vec2 worldPoint) const;
  // Whether the rectangle contains a point of the screen, as seen through the main camera.
  bool ContainsScreenPoint(Vec2 screenPoint) const;
  // A point of the screen in the object's own space; none when the object is scaled to 0.
  std::optional<Vec2> ScreenToLocal(Vec2 screenPoint) const;

  // --- shorthands for building screens; each returns the rectangle, so that they can be chained ---
  // Fills the parent, less the margins.
  RectTransform& Stretch(Edges margins = {});
  // Gives the rectangle a fixed size, and puts its point `at` (0..1) on the same relative point of the parent, moved by `offset`. So {1, 1}
  // puts it into the upper right corner.
  RectTransform& Place(Vec2 at, Vec2 size, Vec2 offset = {});

  Vec2 LocalPosition() const;
  void SetLocalPosition(Vec2 position);

 private:
  void Moved();
  void Resized();

  SceneObject& object;
  Vec2 anchorMin{0.5F, 0.5F}, anchorMax{0.5F, 0.5F}, pivot{0.5F, 0.5F}, anchoredPosition, sizeDelta{100, 100};
};

namespace internal {
// Grows whenever a rectangle may have changed its size, so that layouts check their rectangles only then.
inline uint64_t rectangleResizes = 0;
}  // namespace internal

}  // namespace ludo
