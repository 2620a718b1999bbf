/*
 * Finds the object that a tap at a screen point is meant for, allowing for taps just beside small
 * widgets. Walk goes through the active objects and keeps the frontmost one touched in `found` and
 * usable widgets close by in `near`. Choose then decides between them, so it must run after all
 * walks.
 */
#include "platform/ui/tap_search.h"

#include <algorithm>
#include <cmath>

#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"

namespace ludo {
namespace {

bool CanBeTouched(SceneObject& widget) {
  return std::ranges::any_of(widget.GetAllInChildren<Graphic>(), [](const Graphic* part) { return part->takesTaps && part->IsActive(); });
}

// Whether a widget lies on a much larger one, such as a small button on a card.
bool LiesOn(SceneObject& widget, SceneObject& larger) {
  const Rect outer = larger.Rect().BoundsIn(Camera::View()), inner = widget.Rect().BoundsIn(Camera::View());
  // A button of 40 by 40 on a card of 100 by 100 qualifies, as 1600 is less than 5000, if its
  // centre is on the card.
  return inner.width * inner.height < outer.width * outer.height / 2 && outer.Contains(inner.Center());
}

// How far a point lies beside a widget that is smaller than a fingertip; 0 when it lies on it, or too far away.
float DistanceBeside(SceneObject& widget, Vec2 point) {
  const Rect shown = widget.Rect().BoundsIn(Camera::View());
  if (shown.width < 1 || shown.height < 1) return 0;  // it can't be seen
  const float least = TapSearch::FingerSize * Canvas::PixelsPerUnit();
  const Vec2 way = Camera::WorldToScreen(point) - shown.Center(), toMiddle{std::abs(way.x), std::abs(way.y)}, half = shown.Size() / 2;
  if (toMiddle.x > std::max(half.x, least / 2) || toMiddle.y > std::max(half.y, least / 2)) return 0;
  // For a half width of 20 and a `least` of 100, a point 35 to the side of the centre is within 50
  // and lies 15 beside the widget.
  return Vec2{std::max(0.F, toMiddle.x - half.x), std::max(0.F, toMiddle.y - half.y)}.Length();
}

}  // namespace

SceneObject* TapSearch::At(Vec2 screenPoint) {
  TapSearch search;
  search.point = Camera::ScreenToWorld(screenPoint);
  // Both roots share one search, so their hits compete with each other.
  search.Walk(Scenes::Root());
  search.Walk(Scenes::Kept());
  return search.Choose();
}

SceneObject* TapSearch::Choose() const {
  const Selectable* touchedWidget = found.object ? found.object->GetInParents<Selectable>() : nullptr;
  const Hit* nearest = nullptr;
  for (const Hit& one : near) {
    // A widget beside the point must be in front of what was touched; among several the closest
    // wins, and at equal distance the one walked first.
    if ((found.object && !one.IsInFrontOf(found)) || (nearest && nearest->beside <= one.beside)) continue;
    if (touchedWidget && !LiesOn(*one.object, touchedWidget->Object())) continue;
    if (CanBeTouched(*one.object)) nearest = &one;
  }
  return nearest ? nearest->object : found.object;
}

void TapSearch::Walk(SceneObject& object) {
  if (!object.IsActive()) return;
  // Visuals may change this state for the object and its children; it is put back at the end so
  // that siblings don't inherit it.
  auto outer = std::tuple(received, blocked, cutOff, layer, order);
  touched = false;
  const Selectable* widget = nullptr;
  for (Component* one : object.Components()) {
    if (!one->IsVisual() || !one->IsActive()) continue;
    static_cast<Visual*>(one)->SearchTap(*this);
    if (!widget) widget = dynamic_cast<Selectable*>(one);
  }
  if (received && !blocked && !cutOff) {
    Hit hit{&object, layer, order, ++walked};
    if (touched && (!found.object || hit.IsInFrontOf(found))) found = hit;
    // A widget that was touched itself keeps out of `near`, as does one that can't be used.
    if (!touched && widget && widget->IsInteractable()) hit.beside = DistanceBeside(object, point);
    if (hit.beside > 0) near.push_back(hit);
  }
  for (SceneObject* child : object.Children()) Walk(*child);
  std::tie(received, blocked, cutOff, layer, order) = outer;
}

}  // namespace ludo
