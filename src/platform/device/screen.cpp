/*
 * Holds the measures of the screen and raises one shared event after each change, when the new
 * values can already be read.
 */
#include "platform/device/screen.h"

#include "platform/base/app_static.h"

namespace ludo {
namespace {

struct ScreenState {
  Vec2 size{1080, 1920};
  Rect safeArea{0, 0, 1080, 1920};
  float dpi = 400;
  Event<> changed;
};

AppStatic<ScreenState> screen;

}  // namespace

Vec2 Screen::Size() { return screen->size; }
Rect Screen::SafeArea() { return screen->safeArea; }
float Screen::Dpi() { return screen->dpi; }
Event<>& Screen::Changed() { return screen->changed; }

void Screen::Set(Vec2 size, float dpi) {
  screen->size = size;
  // A new size makes the whole screen safe again, so `SetSafeArea` has to come after `Set`.
  screen->safeArea = {0, 0, size.x, size.y};
  screen->dpi = dpi;
  screen->changed.Raise();
}

void Screen::SetSafeArea(Rect area) {
  screen->safeArea = area;
  screen->changed.Raise();
}

}  // namespace ludo
