/*
 * Starts at 0.8 of full size on every enabling and overshoots before settling.
 */
#include "core/theme/pop_in.h"

#include "platform/animation/tween.h"

namespace ludo {

void PopIn::OnEnable() {
  Object().SetLocalScale(0.8F);
  Tween(*this).Append(tween::Scale(Object(), 1, 0.25, Ease::OutBack));
}

}  // namespace ludo
