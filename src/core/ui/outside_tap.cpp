/*
 * Judges the current input against the time of showing and the given rectangles.
 */
#include "core/ui/outside_tap.h"

#include <algorithm>

#include "platform/device/input.h"
#include "platform/loop/time.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

bool WasDismissed(const std::vector<Ref<SceneObject>>& areas, double shownAt) {
  // Comes before the key check, so that Escape is ignored in that moment too.
  if (shownAt >= Time::UnscaledNow()) return false;
  if (Input::WasPressed(Key::Escape)) return true;
  if (!Input::WasPointerPressed() || Interface::IsStrayTap(shownAt)) return false;
  // Empty references are skipped. If no area is left, a press anywhere dismisses.
  return std::none_of(areas.begin(), areas.end(),
                      [](const Ref<SceneObject>& area) { return area && area->Rect().ContainsScreenPoint(Input::PointerPosition()); });
}

}  // namespace ludo
