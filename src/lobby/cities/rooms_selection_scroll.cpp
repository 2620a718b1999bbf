/*
 * Lays out the cities from a single number, the normalized position, in which 0 is the first cell
 * of the list and 1 the last. Drags and their inertia read it from the scroll view, while jumps
 * and swipes write it there; both then call UpdateScales, which fades, scales and places the
 * cells. When a drag has died down, OnUpdate starts a swipe to the nearest cell. Init has to run
 * after the list of cells is filled, and again when it changes.
 */
#include "lobby/cities/rooms_selection_scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "lobby/cities/room_selection_item.h"
#include "platform/loop/time.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"

namespace ludo {
namespace {

// The scroll view returns positions with rounding errors.
constexpr float SamePosition = 1e-4F;

}  // namespace

void RoomsSelectionScroll::Init(Callback<void()> dragStarted, Callback<void(int)> change, int childIndex) {
  onDragStarted = std::move(dragStarted);
  onChange = std::move(change);
  // Without cells this list stays empty, which makes OnUpdate return at once.
  itemPositions.clear();
  if (roomItemsList.empty()) return;
  for (size_t i = 0; i < roomItemsList.size(); i++) itemPositions.push_back(static_cast<float>(i) * GetNormalizedDistanceBetweenItems());
  recalculateTargetChildIndex = false;
  targetChildIndex = childIndex;
  startXPos = startXCityPositioner->LocalPosition().x;

  // The content exceeds the view by `dragPerCity` for each step between cells. With 6 cities the
  // distance is 0.2, so it is 5 times `dragPerCity` longer, and a drag of `dragPerCity` units
  // moves on by one city.
  scrollRect->content->Rect().SetSizeDelta({0, dragPerCity / GetNormalizedDistanceBetweenItems()});
  SetPosition(PositionOf(targetChildIndex));
  UpdateScales();  // so that the cells are in place in the first frame
  auto& trigger = scrollRect->Object().GetOrAdd<EventTrigger>();
  trigger.On(TriggerType::DragBegin).AddOnce({this, &RoomsSelectionScroll::BeginDrag});
  trigger.On(TriggerType::DragEnd).AddOnce({this, &RoomsSelectionScroll::EndDrag});
}

float RoomsSelectionScroll::GetNormalizedDistanceBetweenItems() const {
  if (roomItemsList.empty()) return 0;
  // 6 cities lie 0.2 apart. A single city gives 1, where a plain division would be by zero.
  return 1 / static_cast<float>(std::max<size_t>(roomItemsList.size() - 1, 1));
}

// The scroll view counts the other way round: its 1 is the first cell.
float RoomsSelectionScroll::Position() const { return 1 - scrollRect->VerticalPosition(); }

void RoomsSelectionScroll::SetPosition(float position) {
  scrollRect->SetVerticalPosition(1 - position);
  // The cells are laid out from the exact value, not from the one that the scroll view returns.
  shownPosition = position;
}

// --- journeys ---

void RoomsSelectionScroll::NavigateToChild(int index) {
  if (index != targetChildIndex || std::abs(Position() - PositionOf(index)) > SamePosition) {
    // A swipe still under way would overwrite the new position in its next frame.
    StopAllRoutines();
    recalculateTargetChildIndex = false;
    targetChildIndex = index;
    SetPosition(PositionOf(index));
    UpdateScales();
  }
  // Done even if the carousel already stands at the cell, so the caller gets its `onChange` in
  // either case.
  UpdateTapTargets();
  onChange(targetChildIndex);
}

void RoomsSelectionScroll::NavigateToChildSlow(int index) {
  // The speed grows with the way, so 3 cities take as long as one. The lower bound matters when
  // the target stays the same in the middle of a swipe: a speed of 0 would never cover the rest.
  const int cities = std::max(std::abs(targetChildIndex - index), 1);
  StartSwipe(index, autoScrollSpeedMultiplier * static_cast<float>(cities), nullptr);
  onChange(index);
}

void RoomsSelectionScroll::NavigateToNext(int index, Callback<void()> onFinish, float speed) {
  // A finger may have been on the carousel since before taps were blocked. Its drag would stop the scrolling, and `onFinish` would never be
  // called.
  isInDrag = false;
  scrollRect->SetEnabled(false);
  scrollRect->SetEnabled(true);
  StartSwipe(index, speed, std::move(onFinish));
}

void RoomsSelectionScroll::StartSwipe(int index, float speed, Callback<void()> onFinish) {
  StopAllRoutines();
  recalculateTargetChildIndex = false;
  targetChildIndex = index;
  StartRoutine(Swipe(PositionOf(index), speed, std::move(onFinish)));
}

Routine RoomsSelectionScroll::Swipe(float target, float speed, Callback<void()> onFinish) {
  const float start = Position(), way = std::abs(target - start);
  float covered = 0;
  // The speed is in normalized positions per second: at 0.2, the step between two of 6 cities
  // takes 1 second. The last pass sets the target itself. If the way is 0, that happens in the
  // first pass, and nothing is divided by it.
  do {
    covered += speed * Time::Delta();
    SetPosition(covered < way ? Lerp(start, target, animationCurve.Evaluate(covered / way)) : target);
    UpdateScales();
    co_yield NextFrame();
  } while (covered < way);
  onChange(targetChildIndex);
  UpdateTapTargets();
  onFinish();
}

// --- the finger ---

void RoomsSelectionScroll::BeginDrag(const PointerEvent&) {
  isInDrag = recalculateTargetChildIndex = true;
  onDragStarted();
}

void RoomsSelectionScroll::EndDrag(const PointerEvent&) { isInDrag = false; }

void RoomsSelectionScroll::OnDisable() {
  LeaveLayout();
  // If the end of a drag did not arrive while the object is off, OnUpdate would go on following a
  // finger that is gone.
  isInDrag = false;
}

void RoomsSelectionScroll::OnUpdate() {
  if (itemPositions.empty()) return;
  const int last = static_cast<int>(itemPositions.size()) - 1;
  // The finger and its inertia win over any swipe. When both have ended, the branch below runs
  // once, because StartSwipe clears the flag.
  if (isInDrag || std::abs(scrollRect->Velocity().y) > minInertiaVelocity) {
    StopAllRoutines();
    recalculateTargetChildIndex = true;
    shownPosition = Position();
    UpdateScales();
  } else if (recalculateTargetChildIndex) {
    // Halfway between two cells, the later city wins.
    const int nearest = static_cast<int>(std::ceil(Position() / GetNormalizedDistanceBetweenItems() - 0.5F));
    // With 6 cities, position 0.46 is 2.3 steps and gives cell 2, while 0.54 is 2.7 steps and
    // gives cell 3. A position of -0.2 would give -1, which the clamp turns into 0.
    StartSwipe(std::clamp(nearest, 0, last), animationDelta, nullptr);
  }
}

bool RoomsSelectionScroll::OnWheel(float steps) {
  // Counted from the target and not from the present position, so two quick steps of the wheel
  // during a swipe move on by two cities.
  const int index = targetChildIndex + (steps < 0 ? 1 : -1);
  if (isInDrag || recalculateTargetChildIndex || index < 0 || index >= static_cast<int>(itemPositions.size())) return true;
  onDragStarted();
  StartSwipe(index, autoScrollSpeedMultiplier, nullptr);
  return true;
}

// --- the cells ---

void RoomsSelectionScroll::UpdateScales() {
  for (size_t i = 0; i < roomItemsList.size(); i++) {
    const float distance = std::abs(itemPositions[i] - shownPosition);
    RoomSelectionItem& item = *roomItemsList[i];
    // 1 in focus and 0 from one city away: with 6 cities, a distance of 0.05 gives 0.75.
    const float nearness = 1 - Clamp01(distance / GetNormalizedDistanceBetweenItems());
    const float lockAmount = lockAlphaAnimationCurve.Evaluate(nearness);
    item.FadeLock(lockAmount);
    item.TintLockedCity(lockAmount);
    item.SetNearness(nearness);
    // A cell exactly in focus counts as passed. Both methods give it the same scale, alpha and x
    // there, but the heights meet only if `endYEntry` equals `startYExit`.
    if (itemPositions[i] < shownPosition)
      PlaceAhead(item, distance);
    else
      PlacePassed(item, distance);
  }
}

void RoomsSelectionScroll::PlaceAhead(RoomSelectionItem& item, float distance) {
  // With 6 cities and 3 visible ones, the distances 0, 0.2 and 0.4 give 1, 2/3 and 1/3, the points
  // at which the curves are defined. A different number of visible cities needs other curves.
  const float t = 1 - Clamp01(distance / (GetNormalizedDistanceBetweenItems() * static_cast<float>(visibleLocationsAmount)));
  item.SetAlphaValueAndFade(lockedCityAlphaAnimationCurve.Evaluate(t));
  item.Object().SetLocalScale(Lerp(entryMinScale, entryMaxScale, Clamp01(entryScaleAnimationCurve.Evaluate(t))));
  item.Object().SetLocalPosition({startXPos * (1 - Clamp01(posXAnimationCurve.Evaluate(t))),
                                  Lerp(startYEntry, endYEntry, Clamp01(entryPosYAnimationCurve.Evaluate(t)))});
}

void RoomsSelectionScroll::PlacePassed(RoomSelectionItem& item, float distance) {
  // However many cities there are, a city is gone when the carousel has moved on by one city.
  const float t = Clamp01(distance / GetNormalizedDistanceBetweenItems());
  item.SetAlphaValueAndFade(1 - t);
  item.Object().SetLocalScale(Lerp(entryMaxScale, exitMaxScale, Clamp01(exitScaleAnimationCurve.Evaluate(t))));
  // The x stays at the value of the focus, so a passed city leaves only by height, scale and
  // alpha.
  item.Object().SetLocalPosition(
      {startXPos * (1 - Clamp01(posXAnimationCurve.Evaluate(1))), Lerp(startYExit, endYExit, Clamp01(exitPosYAnimationCurve.Evaluate(t)))});
}

void RoomsSelectionScroll::UpdateTapTargets() {
  for (int i = 0; i < static_cast<int>(roomItemsList.size()); i++) {
    // With target 4 and 3 visible cities, the cells 4, 3 and 2 take taps. Passed cells, with a
    // higher index, do not.
    const bool isInSight = i <= targetChildIndex && i > targetChildIndex - visibleLocationsAmount;
    roomItemsList[static_cast<size_t>(i)]->SetRaycastActive(isInSight);
  }
}

}  // namespace ludo
