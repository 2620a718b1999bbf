#pragma once

#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/scroll_view.h"

namespace ludo {

// A carousel over a horizontal scroll view: the item in the middle is the largest, and when the finger lets go the nearest one glides
// there. The items are the children of `content`, spread evenly over the scroll range.
class SwipeMenu : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> content;
  Ref<EventTrigger> eventTrigger;  // on the scroll view
  AnimationCurve animationCurve;   // of the glide
  float maxScale = 1, minScale = 0.8F;
  float animationDelta = 1;                       // scroll ranges a second
  float minInertiaVelocity = 200;                 // in units a second; when coasting gets slower, the glide begins
  float minScrollDistanceToFixPosition = 0.001F;  // the shortest glide, in scroll ranges divided by the number of items

  // Jumps to an item. `changed` is told the item at the end of each glide.
  void Init(Callback<void()> dragStarted, Callback<void(int)> changed, int childIndex);
  // Jumps to an item and reports it.
  void NavigateToChild(int childIndex);
  // Glides to an item without making it the chosen one.
  void NavigateToNext(int childIndex, Callback<void()> onFinish, float speed);

  void OnCreate() override;
  void OnUpdate() override;

 private:
  float PositionOf(int childIndex) const { return itemPositions.at(static_cast<size_t>(childIndex)); }
  float Spacing() const { return itemPositions.size() > 1 ? itemPositions[1] : 1; }
  void ScrollTo(float position);
  void UpdateScales();
  void StartSnap(float target, float speed, Callback<void()> onFinish);
  Routine Snap(float target, float speed, Callback<void()> onFinish);

  std::vector<float> itemPositions;
  int targetChildIndex = 0;
  bool recalculateTargetChildIndex = false, scrollPosChanged = false, isInDrag = false;
  Callback<void()> onDragStarted;
  Callback<void(int)> onChange;
  RoutineHandle snap;
};

}  // namespace ludo
