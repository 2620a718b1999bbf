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
// cell, which is the last city) to 1. The scroll view beside it is only there for the finger: nothing that is seen lies on its content.
class RoomsSelectionScroll : public Component, public DragTarget, public LayoutFollower {
 public:
  // Fills its parent.
  static RoomsSelectionScroll& Build(SceneObject& parent);
  // Where cells belong.
  SceneObject& ItemsParent() const { return *itemsParent; }

  void AddToMoveList(RoomSelectionItem& item) { roomItemsList.emplace_back(item); }
  void ClearMoveList() { roomItemsList.clear(); }
  // `onChange` gets the index of the cell on which it has come to rest.
  void Init(Callback<void()> onDragStarted, Callback<void(int)> onChange, int childIndex);

  // Jumps to a cell.
  void NavigateToChild(int index);
  // Travels to a cell, in the same time however far it is, and reports the change at once as well.
  void NavigateToChildSlow(int index);
  void NavigateToNext(int index, Callback<void()> onFinish, float speed);
  float GetNormalizedDistanceBetweenItems() const;

  // Drags belong to the scroll view.
  bool HandlesDrag(Vec2) const override { return false; }
  // A notch leads one city on.
  bool OnWheel(float steps) override;

  // Farther cities stand and grow with the height of the sky.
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
  // Later cities enter from afar, along curves that run from 0 there to 1 in focus.
  int visibleLocationsAmount = 3;
  float entryMinScale = 0, entryMaxScale = 1, startYEntry = 0, endYEntry = 0;
  AnimationCurve entryScaleAnimationCurve, posXAnimationCurve, entryPosYAnimationCurve, lockedCityAlphaAnimationCurve;
  AnimationCurve lockAlphaAnimationCurve;  // over the last step only
  // Earlier cities exit towards the player, along curves over their distance from the focus.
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
