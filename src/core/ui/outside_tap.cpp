#include "core/ui/outside_tap.h"

#include <algorithm>

#include "platform/device/input.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

bool WasDismissed(const std::vector<Ref<SceneObject>>& areas) {
  if (Input::WasPressed(Key::Escape)) return true;
  if (!Input::WasPointerPressed()) return false;
  return std::none_of(areas.begin(), areas.end(),
                      [](const Ref<SceneObject>& area) { return area && area->Rect().ContainsScreenPoint(Input::PointerPosition()); });
}

}  // namespace ludo
