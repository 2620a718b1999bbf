/*
 * Mirrors anchors or pivot within the range 0..1 along one axis and leaves the other axis alone.
 */
#include "match_ui/hud/mirror.h"

#include "platform/ui/rect_transform.h"

namespace ludo {

// Anchors 0..0.3 become 0.7..1. The old maximum yields the new minimum, so the two stay in order.
void MirrorAnchors(SceneObject& object, Mirror way) {
  RectTransform& rectangle = object.Rect();
  const Vec2 min = rectangle.AnchorMin(), max = rectangle.AnchorMax();
  if (way == Mirror::Horizontally)
    rectangle.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
  else
    rectangle.SetAnchors({min.x, 1 - max.y}, {max.x, 1 - min.y});
}

void MirrorPivot(SceneObject& object, Mirror way) {
  const Vec2 pivot = object.Rect().Pivot();
  object.Rect().SetPivot(way == Mirror::Horizontally ? Vec2{1 - pivot.x, pivot.y} : Vec2{pivot.x, 1 - pivot.y});
}

}  // namespace ludo
