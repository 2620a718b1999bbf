#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Lets the picture of an item float above its tile. The motion is computed when a frame is drawn, so it costs nothing without a screen.
class ItemFloating : public Visual {
 public:
  float phase = 0;  // the point of the swing at which it begins, 0..1

  void BeginDraw(DrawContext& context) override;
};

}  // namespace ludo
