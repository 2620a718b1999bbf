#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// The city behind the board. Fills the whole screen whatever its shape, its lower edge at the bottom, so that the skyline always shows.
class BoardBackdrop : public Visual {
 public:
  SpritePtr picture;

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
