#pragma once

#include "platform/base/app_static.h"
#include "platform/ui/image.h"

namespace ludo {

// The roulette of faces that runs in a seat's frame while the seat is free.
class PlayerAvatarScroll : public Component {
 public:
  static constexpr float ScrollSpeedX = 0, TimeCoefficient = 1.5F;

  Ref<RawImage> avatar;       // its texture is a tall strip of faces that repeats without end
  float scrollSpeedY = 0.3F;  // strips per second, multiplied by `TimeCoefficient`

  // A texture with all faces that players can choose, one below the other.
  static TexturePtr Faces();

  // Starts the roulette. Each seat begins with another face.
  void OnEnable() override;
  void OnUpdate() override;

 private:
  inline static AppStatic<TexturePtr> faces;
  inline static AppStatic<float> beginning;
};

}  // namespace ludo
