/*
 * Keeps the active cameras in the order they were enabled and derives the drawing transform from
 * the first. Enabling, disabling and moving a camera, or resizing the main one, ends in `Tell`,
 * which computes places before it raises the event.
 */
#include "platform/scene/camera.h"

#include "platform/base/app_static.h"
#include "platform/device/screen.h"

namespace ludo {

static AppStatic<std::vector<Ref<Camera>>> cameras;
static AppStatic<Event<>> viewChanged;

static void Tell() {
  // Computes the place of each camera, because an object reports its next move only after its place has been computed.
  for (const Ref<Camera>& camera : *cameras)
    if (camera) camera->Object().World();
  viewChanged->Raise();
}

void Camera::SetSize(float halfHeight) {
  if (size == halfHeight) return;
  size = halfHeight;
  if (Main() == this) Tell();
}

Event<>& Camera::ViewChanged() { return *viewChanged; }

Camera* Camera::Main() { return cameras->empty() ? nullptr : cameras->front().Get(); }

float Camera::Aspect() { return Screen::Size().x / Screen::Size().y; }

Affine Camera::View() {
  Camera* main = Main();
  Vec2 screen = Screen::Size();
  // Pixels per world unit: a screen 1920 high and a size of 9.6 give 960 / 9.6 = 100.
  float scale = screen.y / 2 / (main ? main->size : 9.6F);
  Vec2 position = main ? main->Object().Position() : Vec2{};
  return {scale, 0, 0, scale, screen / 2 - position * scale};
}

void Camera::OnEnable() {
  cameras->push_back(*this);
  internal::watchedMoved = Tell;
  Object().WatchPlace();
  Tell();
}

void Camera::OnDisable() {
  std::erase(*cameras, Ref<Camera>(*this));
  Tell();
}

}  // namespace ludo
