/*
 * Keeps a row of items scrolled so that one of them rests in the middle. Init must run once the
 * items exist, as it stores their scroll positions and the callbacks. OnUpdate then watches the
 * scroll view: dragging or fast coasting cancels a glide, and when both are over it picks the
 * nearest item and starts Snap, which reports the item on arrival.
 */
#include "core/ui/swipe_menu.h"

#include <algorithm>
#include <cmath>

#include "platform/loop/time.h"
#include "platform/object/scene_object.h"

namespace ludo {

void SwipeMenu::OnCreate() {
  eventTrigger->On(TriggerType::DragBegin).Add({this, [this](const PointerEvent&) {
                                                  isInDrag = true;
                                                  onDragStarted();
                                                }});
  eventTrigger->On(TriggerType::DragEnd).Add({this, [this](const PointerEvent&) { isInDrag = false; }});
}

void SwipeMenu::Init(Callback<void()> dragStarted, Callback<void(int)> changed, int childIndex) {
  onDragStarted = std::move(dragStarted);
  onChange = std::move(changed);
  const size_t count = content->Children().size();
  itemPositions.assign(count, 0);
  // Five items lie at 0, 0.25, 0.5, 0.75 and 1. A single item stays at 0, and the loop never
  // divides by zero.
  for (size_t i = 1; i < count; i++) itemPositions[i] = static_cast<float>(i) / static_cast<float>(count - 1);
  if (count == 0) return;
  // Forgets scrolling from before, so that the next update doesn't glide away from the chosen
  // item.
  recalculateTargetChildIndex = scrollPosChanged = false;
  targetChildIndex = childIndex;
  ScrollTo(PositionOf(childIndex));
}

// Reports the item even when it is already the target; in that case the scroll position is left
// alone.
void SwipeMenu::NavigateToChild(int childIndex) {
  if (childIndex != targetChildIndex) {
    ScrollTo(PositionOf(childIndex));
    targetChildIndex = childIndex;
  }
  onChange(targetChildIndex);
}

// Leaves targetChildIndex alone, so onChange at the end of this glide still gets the item chosen
// before.
void SwipeMenu::NavigateToNext(int childIndex, Callback<void()> onFinish, float speed) {
  StartSnap(PositionOf(childIndex), speed, std::move(onFinish));
}

void SwipeMenu::OnUpdate() {
  if (itemPositions.empty()) return;
  if (isInDrag || std::abs(scrollRect->Velocity().x) > minInertiaVelocity) {
    StopRoutine(snap);
    recalculateTargetChildIndex = scrollPosChanged = true;
    return UpdateScales();
  }
  // The flag is cleared as it is read, so the nearest item is chosen once per scroll and not in
  // every idle frame.
  if (!std::exchange(recalculateTargetChildIndex, false)) return;
  const float position = scrollRect->HorizontalPosition();
  const auto nearest = std::ranges::min_element(itemPositions, {}, [&](float item) { return std::abs(item - position); });
  targetChildIndex = static_cast<int>(nearest - itemPositions.begin());
  const bool isAway = std::abs(*nearest - position) > minScrollDistanceToFixPosition / static_cast<float>(itemPositions.size());
  if (scrollPosChanged || isAway) StartSnap(*nearest, animationDelta, nullptr);
}

void SwipeMenu::ScrollTo(float position) {
  scrollRect->SetHorizontalPosition(position);
  UpdateScales();
}

void SwipeMenu::UpdateScales() {
  const float position = scrollRect->HorizontalPosition();
  const auto& items = content->Children();
  // With scales 1 and 0.8, the middle item has 1, one half a spacing away 0.9, and a neighbour or
  // anything farther 0.8. The smaller of both counts guards against children added or removed
  // since Init.
  for (size_t i = 0; i < std::min(items.size(), itemPositions.size()); i++)
    items[i]->SetLocalScale(Lerp(maxScale, minScale, Clamp01(std::abs(itemPositions[i] - position) / Spacing())));
}

// Cancels a running glide, so that two don't pull at the scroll view. The cancelled one calls
// neither onChange nor its onFinish.
void SwipeMenu::StartSnap(float target, float speed, Callback<void()> onFinish) {
  StopRoutine(snap);
  snap = StartRoutine(Snap(target, speed, std::move(onFinish)));
}

Routine SwipeMenu::Snap(float target, float speed, Callback<void()> onFinish) {
  const float start = scrollRect->HorizontalPosition(), distance = std::abs(target - start);
  // Distance grows at a steady rate and the curve shapes it: at speed 1, a way of 0.25 takes a
  // quarter of a second. When the distance is zero the loop is skipped, so nothing is divided by
  // it.
  for (float covered = speed * Time::Delta(); covered < distance; covered += speed * Time::Delta()) {
    ScrollTo(Lerp(start, target, animationCurve.Evaluate(covered / distance)));
    co_yield NextFrame();
  }
  scrollPosChanged = false;
  // The loop ends before the full distance is drawn, so this sets the exact end.
  ScrollTo(target);
  onChange(targetChildIndex);
  onFinish();
}

}  // namespace ludo
