#include "platform/scene/camera.h"

#include "platform/base/app_static.h"
#include "platform/device/screen.h"

namespace ludo {

static AppStatic<std::vector<Ref<Camera>>> cameras;

void Camera::SetSize(float halfHeight) { size = halfHeight; }

Camera* Camera::Main() { return cameras->empty() ? nullptr : cameras->front().Get(); }

float Camera::Aspect() { return Screen::Size().x / Screen::Size().y; }

Affine Camera::View() {
  Camera* main = Main();
  Vec2 screen = Screen::Size();
  float scale = screen.y / 2 / (main ? main->size : 9.6F);
  Vec2 position = main ? main->Object().Position() : Vec2{};
  return {scale, 0, 0, scale, screen / 2 - position * scale};
}

void Camera::OnEnable() { cameras->push_back(*this); }
void Camera::OnDisable() { std::erase(*cameras, Ref<Camera>(*this)); }

}  // namespace ludo
