#pragma once

#include "platform/base/app_static.h"
#include "platform/ui/image.h"

namespace ludo {

// The roulette of faces that runs in a seat's frame while the seat is free.
class PlayerAvatarScroll : public Component {
 public:
  static constexpr float ScrollSpeedX = 0, TimeCoefficient = 1.5F;

  Ref<RawImage> avatar;       // its texture is a tall strip of pictures that goes on without an end
  float scrollSpeedY = 0.3F;  // strips a second, before the coefficient

  // All faces that players can choose, as such a strip.
  static TexturePtr Faces();

  // Each seat begins with another face.
  void OnEnable() override;
  void OnUpdate() override;

 private:
  inline static AppStatic<TexturePtr> faces;
  inline static AppStatic<float> beginning;
};

}  // namespace ludo
