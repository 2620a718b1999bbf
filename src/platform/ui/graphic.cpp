/*
 * Marks the search as touched if its point lies inside; an earlier hit stays.
 */
#include "platform/ui/graphic.h"

#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"

namespace ludo {

void Graphic::SearchTap(TapSearch& search) {
  if (takesTaps && !search.touched) search.touched = Object().Rect().ContainsWorldPoint(search.point);
}

}  // namespace ludo
