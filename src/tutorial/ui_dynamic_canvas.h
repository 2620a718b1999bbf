#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"

namespace ludo {

// Draws its interface object in front of the tutorial's overlay for a while. To do so, it gives the object a canvas, and `Reset` removes
// the canvas again.
class UIDynamicCanvas : public Component {
 public:
  // Adds a canvas, a tap receiver and a canvas group to the object, unless it has them. `allowClick` says whether a new canvas group lets
  // taps through to the object. A group that the object already had stays as it is.
  void Initialize(SortingLayer layer, int order, bool allowClick);
  void Highlight();
  // Removes the canvas, the tap receiver and the canvas group, even if the object had them before, and then this component.
  void Reset();

  void OnEnable() override;

 private:
  bool initialized = false;
  SortingLayer sortingLayerID = SortingLayer::Default;
  int sortingOrder = 0;
  Ref<Canvas> canvas;
  Ref<TapReceiver> tapReceiver;
  Ref<CanvasGroup> canvasGroup;
};

}  // namespace ludo
