/*
 * Fits outermost canvases to the screen and gives canvases their place in drawing and tap search.
 * `Follow` sets size, scale and position, and runs at creation, on enabling and whenever camera
 * view or screen changes. It also stores whether the canvas is outermost, which `BeginDraw` and
 * `SearchTap` then rely on.
 */
#include "platform/ui/canvas.h"

#include <algorithm>

#include "platform/device/screen.h"
#include "platform/scene/camera.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"

namespace ludo {

Canvas& Canvas::New(SceneObject& parent, std::string name) {
  SceneObject& object = parent.AddChild(std::move(name));
  return object.Add<Canvas>([](Canvas& canvas) { canvas.Follow(); });
}

bool Canvas::IsOutermost() const { return !Object().Parent() || !Object().Parent()->GetInParents<Canvas>(); }

Canvas* Canvas::Of(const SceneObject& object) {
  Canvas* found = nullptr;
  for (const SceneObject* one = &object; one; one = one->Parent())
    if (Canvas* canvas = one->Get<Canvas>()) found = canvas;
  return found;
}

// The smaller ratio keeps the reference size fully visible: a 1080 x 2400 screen gives min(1,
// 1.25) = 1, so the canvas becomes 1080 x 2400 units.
float Canvas::PixelsPerUnit() {
  Vec2 scale = Screen::Size() / ReferenceSize;
  return std::min(scale.x, scale.y);
}

Edges Canvas::SafeMargins() {
  Vec2 size = Screen::Size();
  Rect safe = Screen::SafeArea();
  float unit = PixelsPerUnit();
  return {safe.x / unit, (size.x - safe.Right()) / unit, (size.y - safe.Top()) / unit, safe.y / unit};
}

void Canvas::OnCreate() {
  Interface::Start();
  Camera::ViewChanged().AddOnce({this, &Canvas::Follow});
  Screen::Changed().AddOnce({this, &Canvas::Follow});
  Follow();
}

void Canvas::OnEnable() { Follow(); }

void Canvas::Follow() {
  outermost = IsOutermost();
  if (!outermost) return;
  float pixelsPerUnit = PixelsPerUnit();
  RectTransform& rect = Object().Rect();
  rect.SetAnchors({0.5F, 0.5F}, {0.5F, 0.5F});
  rect.SetPivot({0.5F, 0.5F});
  rect.SetSizeDelta(Screen::Size() / pixelsPerUnit);
  Object().SetLocalScale(pixelsPerUnit / Camera::View().a);
  Object().SetPosition(Camera::ScreenToWorld(Screen::Size() / 2));
}

// Remembers the sorting found here, so that `EndDraw` can give it back to whatever is drawn after
// this canvas.
void Canvas::BeginDraw(DrawContext& context) {
  outerLayer = context.list.Layer();
  outerOrder = context.list.Order();
  if (outermost || overrideSorting) context.list.SetSorting(sortingLayer, sortingOrder);
}

void Canvas::EndDraw(DrawContext& context) { context.list.SetSorting(outerLayer, outerOrder); }

// Replaces `received` instead of combining it: an inner canvas without an active receiver turns
// taps off even where the outer one takes them.
void Canvas::SearchTap(TapSearch& search) {
  const TapReceiver* receiver = outermost ? nullptr : Object().Get<TapReceiver>();
  search.received = outermost || (receiver && receiver->IsActive());
  if (!outermost && !overrideSorting) return;
  search.layer = sortingLayer;
  search.order = sortingOrder;
}

void SafeArea::OnCreate() {
  Screen::Changed().AddOnce({this, &SafeArea::Fit});
  Fit();
}

// Anchors are fractions of the screen: a safe area ending at 2280 of 2400 pixels puts the upper
// anchor at 0.95.
void SafeArea::Fit() {
  Rect safe = Screen::SafeArea();
  Object().Rect().SetAnchors(safe.Min() / Screen::Size(), safe.Max() / Screen::Size());
}

}  // namespace ludo
