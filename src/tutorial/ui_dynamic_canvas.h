#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"

namespace ludo {

// Lifts its interface object over what dims the screen, for a while: it gives the object a canvas of its own and takes that away again.
class UIDynamicCanvas : public Component {
 public:
  // Adds a canvas, a tap receiver and a canvas group to the object, as far as they are missing. Only a new group heeds `allowClick`.
  void Initialize(SortingLayer layer, int order, bool allowClick);
  void Highlight();
  // Removes those three, also the ones the object had before, and then itself.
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
