/*
 * Initialize collects the components and stores the layer and order, but only Highlight applies
 * them to the canvas, so Initialize must run first.
 */
#include "tutorial/ui_dynamic_canvas.h"

namespace ludo {

void UIDynamicCanvas::Initialize(SortingLayer layer, int order, bool allowClick) {
  sortingLayerID = layer;
  sortingOrder = order;
  initialized = true;
  canvas = Object().GetOrAdd<Canvas>();
  tapReceiver = Object().GetOrAdd<TapReceiver>();
  canvasGroup = Object().Get<CanvasGroup>();
  if (!canvasGroup) canvasGroup = Object().Add<CanvasGroup>([&](CanvasGroup& group) { group.takesTaps = allowClick; });
}

void UIDynamicCanvas::Highlight() {
  canvas->overrideSorting = true;
  canvas->sortingLayer = sortingLayerID;
  canvas->sortingOrder = sortingOrder;
}

void UIDynamicCanvas::OnEnable() {
  // Before Initialize there is no canvas to sort yet.
  if (initialized) Highlight();
}

void UIDynamicCanvas::Reset() {
  if (canvasGroup) canvasGroup->DestroyNow();
  if (tapReceiver) tapReceiver->DestroyNow();
  if (canvas) canvas->DestroyNow();
  // Comes last, because the lines above still use this component's fields.
  DestroyNow();
}

}  // namespace ludo
