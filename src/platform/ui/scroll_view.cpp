#include "platform/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "platform/loop/time.h"

namespace ludo {
namespace {

constexpr float wheelStep = 120;       // units
constexpr float springStiffness = 16;  // 1 / seconds: how fast content returns from beyond its ends
constexpr float slowest = 2;           // units a second; slower counts as standing

// How far the content has to move along one axis to fill the view again. Content smaller than the view goes where its pivot says.
float OvershootAlong(float contentMin, float contentMax, float viewMin, float viewMax, float pivot) {
  float spare = (viewMax - viewMin) - (contentMax - contentMin);
  if (spare >= 0) return viewMin + spare * pivot - contentMin;
  if (contentMin > viewMin) return viewMin - contentMin;
  if (contentMax < viewMax) return viewMax - contentMax;
  return 0;
}

// How far the content follows a pull over its end: less and less, and never further than the size of the view.
float Rubber(float pull, float view) {
  float eased = (1 - 1 / (std::abs(pull) * 0.55F / view + 1)) * view;
  return pull < 0 ? -eased : eased;
}

float& At(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }

float FrameSeconds() { return std::min(0.1F, static_cast<float>(Time::UnscaledDelta())); }

}  // namespace

void ScrollBar::Show(float position, float share) {
  if (!handle) return;
  bool isUseful = share < 0.999F;
  if (hidesWhenUseless) handle->SetActive(isUseful);
  share = std::clamp(share, 0.05F, 1.0F);
  float from = Clamp01(position) * (1 - share), to = from + share;
  RectTransform& rect = handle->Rect();
  if (axis == Axis::Horizontal)
    rect.SetAnchors({from, rect.AnchorMin().y}, {to, rect.AnchorMax().y});
  else
    rect.SetAnchors({rect.AnchorMin().x, from}, {rect.AnchorMax().x, to});
}

void ScrollView::OnEnable() { FollowLayout(); }

void ScrollView::OnDisable() {
  LeaveLayout();
  dragging = false;
  velocity = {};
  if (content) MoveContent(Overshoot({}));
}

// --- where it is ---

ScrollView::Bounds ScrollView::Measure() const {
  SceneObject& view = Viewport();
  Affine toView;
  for (SceneObject* one = content.Get(); one && one != &view; one = one->Parent())
    toView = Affine::From(one->LocalPosition(), one->LocalRotation(), one->LocalScale()) * toView;
  Rect local = content->Rect().Local();
  Vec2 a = toView.Apply(local.Min()), b = toView.Apply(local.Max());
  Rect placed = Rect::FromMinMax({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
  return {placed, view.Rect().Local()};
}

Vec2 ScrollView::Overshoot(Vec2 moved) const {
  auto [inside, view] = Measure();
  Vec2 min = inside.Min() + moved, max = inside.Max() + moved, pivot = content->Rect().Pivot();
  return {horizontal ? OvershootAlong(min.x, max.x, view.Left(), view.Right(), pivot.x) : 0,
          vertical ? OvershootAlong(min.y, max.y, view.Bottom(), view.Top(), pivot.y) : 0};
}

Vec2 ScrollView::Position() {
  if (!content) return {};
  auto [inside, view] = Measure();
  Vec2 hidden = inside.Size() - view.Size(), position = (view.Min() - inside.Min()) / hidden;
  return {hidden.x > 0.01F ? position.x : 0, hidden.y > 0.01F ? position.y : 0};
}

void ScrollView::SetPosition(Axis axis, float value) {
  if (!content) return;
  auto [inside, view] = Measure();
  Vec2 hidden = inside.Size() - view.Size();
  Vec2 way = view.Min() - hidden * value - inside.Min();
  if (axis == Axis::Horizontal) {
    way.y = velocity.x = 0;
    if (hidden.x <= 0) way.x = Overshoot({}).x;
  } else {
    way.x = velocity.y = 0;
    if (hidden.y <= 0) way.y = Overshoot({}).y;
  }
  contentFrom += way;  // a drag goes on from the new place
  MoveContent(way);
  if (value < 0 || value > 1) KeepMoving();
}

void ScrollView::MoveContent(Vec2 by) {
  if (by == Vec2{}) return;
  RectTransform& rect = content->Rect();
  rect.SetAnchoredPosition(rect.AnchoredPosition() + by);
  Report();
}

void ScrollView::Report() {
  auto [inside, view] = Measure();
  Vec2 position = Position();
  if (horizontalBar) horizontalBar->Show(position.x, view.width / std::max(1.0F, inside.width));
  if (verticalBar) verticalBar->Show(position.y, view.height / std::max(1.0F, inside.height));
  onMoved();
  if (position == told) return;
  told = position;
  onValueChanged.RaiseGuarded([this] { return Object().Name(); }, position);
}

void ScrollView::OnLayoutSettled() {
  if (!content) return;
  if (!dragging && !moving.IsRunning()) MoveContent(Overshoot({}));
  Report();
}

// --- fingers ---

bool ScrollView::HandlesDrag(Vec2 direction) const {
  bool isAcross = std::abs(direction.x) >= std::abs(direction.y);
  return content && (isAcross ? horizontal : vertical);
}

void ScrollView::OnTouched() { velocity = {}; }

void ScrollView::OnDragBegin(const PointerEvent& event) {
  std::optional<Vec2> point = Viewport().Rect().ScreenToLocal(event.position);
  if (!content || !point) return;
  dragging = true;
  velocity = {};
  dragFrom = *point;
  contentFrom = lastContent = content->Rect().AnchoredPosition();
  KeepMoving();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  std::optional<Vec2> point = Viewport().Rect().ScreenToLocal(event.position);
  if (!dragging || !content || !point) return;
  Vec2 way = contentFrom + (*point - dragFrom) - content->Rect().AnchoredPosition();
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  Vec2 back = Overshoot(way), view = Viewport().Rect().Size();
  way += back;
  if (elastic) way = way - Vec2{Rubber(back.x, view.x), Rubber(back.y, view.y)};
  MoveContent(way);
}

void ScrollView::OnDragEnd(const PointerEvent&) {
  if (dragging && velocity == Vec2{}) Step(FrameSeconds());  // a flick within one frame has no speed yet
  dragging = false;
  if (!inertia) velocity = {};
}

bool ScrollView::OnWheel(float steps) {
  if (!takesWheel || !content || (!horizontal && !vertical)) return false;
  velocity = {};
  Vec2 way = vertical ? Vec2{0, -steps * wheelStep} : Vec2{steps * wheelStep, 0};
  MoveContent(way + Overshoot(way));
  return true;
}

// --- motion ---

void ScrollView::KeepMoving() {
  if (!moving.IsRunning()) moving = StartRoutine(Move());
}

Routine ScrollView::Move() {
  do {
    co_yield NextFrame();
  } while (Step(FrameSeconds()));
}

// Takes the motion of the content one step further. Returns false once the content has come to rest.
bool ScrollView::Step(float seconds) {
  if (!content || seconds <= 0) return static_cast<bool>(content);
  if (dragging) {
    // A finger's speed is uneven. So the content is thrown with about the mean speed of the last tenth of a second.
    Vec2 now = content->Rect().AnchoredPosition();
    if (inertia) velocity = Lerp(velocity, (now - lastContent) / seconds, std::min(1.0F, seconds * 10));
    lastContent = now;
    return true;
  }
  Vec2 back = Overshoot({}), way;
  bool isMoving = false;
  for (int axis : {0, 1}) {
    float& speed = At(velocity, axis);
    float home = At(back, axis);
    if (home != 0 && elastic) {
      // The content returns as if pulled by a spring that doesn't swing.
      float push = speed - springStiffness * home, fade = std::exp(-springStiffness * seconds);
      float rest = (-home + push * seconds) * fade;
      speed = (speed - springStiffness * push * seconds) * fade;
      bool isHome = std::abs(rest) < 0.5F && std::abs(speed) < 20;
      At(way, axis) = isHome ? home : rest + home;
      if (isHome) speed = 0;
      isMoving |= !isHome;
    } else {
      speed = inertia ? speed * std::pow(decelerationRate, seconds) : 0;
      if (std::abs(speed) < slowest) speed = 0;
      At(way, axis) = speed * seconds;
      isMoving |= speed != 0;
    }
  }
  if (!elastic)
    if (Vec2 cut = Overshoot(way); cut != Vec2{}) {
      way += cut;
      velocity = {cut.x != 0 ? 0 : velocity.x, cut.y != 0 ? 0 : velocity.y};
    }
  MoveContent(way);
  return isMoving;
}

}  // namespace ludo
