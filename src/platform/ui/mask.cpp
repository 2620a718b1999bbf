#include "platform/ui/mask.h"

#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"

namespace ludo {

void Mask::BeginDraw(DrawContext& context) {
  isRound = cornerRadius > 0;
  // Only the innermost round mask applies. So the rectangle clips as well: otherwise a round picture inside could show outside this mask.
  context.list.PushClip(Object().Rect().BoundsIn(context.view));
  if (isRound) context.list.PushMask(context.ToScreen(Object()), Object().Rect().Local(), cornerRadius);
}

void Mask::EndDraw(DrawContext& context) {
  if (isRound) context.list.PopMask();
  context.list.PopClip();
}

void Mask::SearchTap(TapSearch& search) {
  if (!Object().Rect().ContainsWorldPoint(search.point)) search.cutOff = true;
}

}  // namespace ludo
