#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Fades everything below its object, and decides whether it takes taps. A group that takes none lets them through to whatever lies behind.
// When several callers set these fields, the last one decides.
class CanvasGroup final : public Visual {
 public:
  float alpha = 1;
  bool takesTaps = true;
  // Groups further up don't count for this one and what is below it.
  bool ignoreParentGroups = false;

  void BeginDraw(DrawContext& context) override;
  void SearchTap(TapSearch& search) override;
};

}  // namespace ludo
