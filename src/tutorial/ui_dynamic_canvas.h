#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"

namespace ludo {

// Draws its interface object in front of the tutorial's overlay for a while. For this it gives the object a canvas of its own, and later
// removes it.
class UIDynamicCanvas : public Component {
 public:
  // Adds a canvas, a tap receiver and a canvas group to the object, unless it has them. `allowClick` only has an effect on a new canvas
  // group.
  void Initialize(SortingLayer layer, int order, bool allowClick);
  void Highlight();
  // Removes all three, even if the object had them before, and then this component.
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
