#include "platform/ui/tap_search.h"

#include <utility>

#include "platform/object/scenes.h"
#include "platform/scene/camera.h"

namespace ludo {

SceneObject* TapSearch::At(Vec2 screenPoint) {
  TapSearch search;
  search.point = Camera::ScreenToWorld(screenPoint);
  search.Walk(Scenes::Root());
  search.Walk(Scenes::Kept());
  return search.found;
}

void TapSearch::Walk(SceneObject& object) {
  if (!object.IsActive()) return;
  auto outer = std::tuple(received, blocked, cutOff, layer, order);
  touched = false;
  for (Component* one : object.Components())
    if (one->IsVisual() && one->IsActive()) static_cast<Visual*>(one)->SearchTap(*this);
  bool isInFront = std::pair(layer, order) >= std::pair(foundLayer, foundOrder);
  if (touched && received && !blocked && !cutOff && (!found || isInFront)) {
    found = &object;
    foundLayer = layer;
    foundOrder = order;
  }
  for (SceneObject* child : object.Children()) Walk(*child);
  std::tie(received, blocked, cutOff, layer, order) = outer;
}

}  // namespace ludo
