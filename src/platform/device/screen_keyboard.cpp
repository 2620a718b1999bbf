/*
 * Stores visibility and height separately, so that a height set while the keyboard is hidden is
 * kept and counts once it is shown.
 */
#include "platform/device/screen_keyboard.h"

#include "platform/base/app_static.h"

namespace ludo {
namespace {

struct KeyboardState {
  bool visible = false;
  float height = 0;
};

AppStatic<KeyboardState> keyboard;

}  // namespace

bool ScreenKeyboard::IsVisible() { return keyboard->visible; }
float ScreenKeyboard::Height() { return keyboard->visible ? keyboard->height : 0; }
void ScreenKeyboard::SetVisible(bool visible) { keyboard->visible = visible; }
void ScreenKeyboard::SetHeight(float pixels) { keyboard->height = pixels; }

}  // namespace ludo
