/*
 * Watches the height of the on-screen keyboard each frame and, when it changes, refits the
 * rectangle, moves the camera and then tells the listeners. All three steps use the same height,
 * which is 0 while the field isn't edited.
 */
#include "match_ui/hud/keyboard_safe_area.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "platform/device/screen.h"
#include "platform/device/screen_keyboard.h"
#include "platform/ui/rect_transform.h"
#include "services/ads/ads_manager.h"
#include "services/ads/screen_layout_manager.h"

namespace ludo {

static AppStatic<Event<bool>> screenVisibleHeightChange;

Event<bool>& KeyboardSafeArea::OnScreenVisibleHeightChange() { return *screenVisibleHeightChange; }

void KeyboardSafeArea::OnStart() {
  lastScreenHeight = Screen::Size().y;  // no keyboard has this height, so the first frame counts as a change
  cameraInitialPos = mainCamera->Object().Position();
}

void KeyboardSafeArea::OnLateUpdate() {
  const float height = inputField->IsEditing() ? ScreenKeyboard::Height() : 0;
  // Stores the new height and compares it with the old one in one step, so the layout is redone
  // only on a change.
  if (std::exchange(lastScreenHeight, height) == height) return;
  ApplySafeArea(height);
  MoveCamera(height);
  OnScreenVisibleHeightChange().Raise(height > 0);
}

void KeyboardSafeArea::ApplySafeArea(float keyboardHeight) {
  const Vec2 screen = Screen::Size();
  const Rect safe = Screen::SafeArea();
  const bool coversBanner =
      keyboardHeight > 0 && AdsManager::Instance()->CanBannerBeShown() && !DataManager::Instance()->configData->isBannerOnTop;
  const float strip = coversBanner ? safe.height - ScreenLayoutManager::Instance()->GetSafeAreaWithBanner(false).height : 0;
  // With a keyboard of 800, a banner strip of 150 and a `bottomOffset` of 20, the lower edge goes
  // to 650. Without a keyboard the strip is 0 and the edge goes to 20.
  const float keyBoardOffset = std::max(keyboardHeight, bottomOffset) - strip;
  // Pixels become units of the parent: a parent 1080 wide on a screen of 2160 pixels gives 0.5.
  const float unitsPerPixel = Object().Parent()->Rect().Size().x / screen.x;
  Object().Rect().SetOffsets(Vec2{safe.x + leftOffset, keyBoardOffset} * unitsPerPixel,
                             (safe.Max() - screen - Vec2{rightOffset, topOffset}) * unitsPerPixel);
}

void KeyboardSafeArea::MoveCamera(float keyboardHeight) {
  SceneObject& camera = mainCamera->Object();
  // `ScreenToWorld` depends on where the camera stands. Without this reset, each change would add
  // to the last shift.
  camera.SetPosition(cameraInitialPos);
  // On a screen 2000 high with a keyboard of 800, the free part has its middle at 1400. The camera
  // then moves so that the world's height 0 appears there.
  const Vec2 middle = Camera::ScreenToWorld((Screen::Size() + Vec2{0, keyboardHeight}) / 2);
  camera.SetPosition({cameraInitialPos.x, cameraInitialPos.y - middle.y});
}

}  // namespace ludo
