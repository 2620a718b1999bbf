#pragma once

#include "platform/ui/image.h"

namespace ludo {

// The roulette of faces that runs in a seat's frame as long as nobody has taken the seat.
class PlayerAvatarScroll : public Component {
 public:
  static constexpr float ScrollSpeedX = 0, TimeCoefficient = 1.5F;

  Ref<RawImage> avatar;  // its texture is a tall strip of pictures that goes on without an end
  float scrollSpeedY = 0.6F;

  void OnUpdate() override;
};

}  // namespace ludo
