#pragma once

#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/object/scene_object.h"
#include "platform/ui/layout.h"
#include "platform/ui/pointer_targets.h"

namespace ludo {

class RoomSelectionItem;
class ScrollView;

// Places, scales and fades the cells of the city carousel, and always comes to rest on one of them. Its position runs from 0 (the first
// cell, which is the last city) to 1. The scroll view on the same object only handles the drags; its content is empty.
class RoomsSelectionScroll : public Component, public DragTarget, public LayoutFollower {
 public:
  // Builds a carousel that fills `parent`.
  static RoomsSelectionScroll& Build(SceneObject& parent);
  // The parent of the cells.
  SceneObject& ItemsParent() const { return *itemsParent; }

  void AddToMoveList(RoomSelectionItem& item) { roomItemsList.emplace_back(item); }
  void ClearMoveList() { roomItemsList.clear(); }
  // `onChange` gets the index of the cell on which the carousel has come to rest.
  void Init(Callback<void()> onDragStarted, Callback<void(int)> onChange, int childIndex);

  // Jumps to a cell.
  void NavigateToChild(int index);
  // Scrolls to a cell, in the same time for any distance. Calls `onChange` both at once and at the end.
  void NavigateToChildSlow(int index);
  void NavigateToNext(int index, Callback<void()> onFinish, float speed);
  float GetNormalizedDistanceBetweenItems() const;

  // Takes no drags itself, because the scroll view handles them.
  bool HandlesDrag(Vec2) const override { return false; }
  // Each notch of the wheel moves the carousel by one city.
  bool OnWheel(float steps) override;

  // Places the cities again when the height of the sky has changed, because the places of the farther cities depend on that height.
  void OnLayoutSettled() override;
  void OnEnable() override { FollowLayout(); }
  void OnUpdate() override;
  void OnDisable() override;

 private:
  float Position() const;
  void SetPosition(float position);
  float PositionOf(int index) const { return itemPositions.at(static_cast<size_t>(index)); }
  void BeginDrag(const PointerEvent&);
  void EndDrag(const PointerEvent&);
  void StartSwipe(int index, float speed, Callback<void()> onFinish);
  Routine Swipe(float target, float speed, Callback<void()> onFinish);
  void UpdateScales();
  void PlaceAhead(RoomSelectionItem& item, float distance);
  void PlacePassed(RoomSelectionItem& item, float distance);
  void UpdateTapTargets();

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> itemsParent, startXCityPositioner;
  float dragPerCity = 420;  // units
  // Speeds, in whole carousels a second.
  float animationDelta = 0.2F, autoScrollSpeedMultiplier = 0.22F;
  float minInertiaVelocity = 380;  // units a second
  AnimationCurve animationCurve;
  // Later cities come from far away. Along these curves, 0 is where they appear and 1 is the focus.
  int visibleLocationsAmount = 3;
  float entryMinScale = 0, entryMaxScale = 1, startYEntry = 0, endYEntry = 0;
  AnimationCurve entryScaleAnimationCurve, posXAnimationCurve, entryPosYAnimationCurve, lockedCityAlphaAnimationCurve;
  AnimationCurve lockAlphaAnimationCurve;  // covers only the last step to the focus
  // Earlier cities leave towards the player. Along these curves, 0 is the focus and 1 is where they are gone.
  float exitMaxScale = 1, startYExit = 0, endYExit = 0;
  AnimationCurve exitScaleAnimationCurve, exitPosYAnimationCurve;

  std::vector<Ref<RoomSelectionItem>> roomItemsList;
  std::vector<float> itemPositions;
  int targetChildIndex = 0;
  bool isInDrag = false, recalculateTargetChildIndex = false;
  float shownPosition = 0, startXPos = 0;
  Callback<void()> onDragStarted;
  Callback<void(int)> onChange;
};

}  // namespace ludo
