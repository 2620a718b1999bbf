/*
 * Multiplies opacities of nested groups, 0.5 inside 0.5 giving 0.25, and passes blocking down,
 * unless `ignoreParentGroups` cuts both.
 */
#include "platform/ui/canvas_group.h"

#include "platform/ui/tap_search.h"

namespace ludo {

void CanvasGroup::BeginDraw(DrawContext& context) { context.alpha = ignoreParentGroups ? alpha : context.alpha * alpha; }

void CanvasGroup::SearchTap(TapSearch& search) { search.blocked = !takesTaps || (search.blocked && !ignoreParentGroups); }

}  // namespace ludo
