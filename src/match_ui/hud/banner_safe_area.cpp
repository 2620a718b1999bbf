/*
 * Works out which part of the screen is free, and fits the camera, the interface and the banner's
 * backdrop to it. `Apply` does all of this, at the start and again when the screen or the keyboard
 * changes. It places the player panels last, because their places depend on the camera and the
 * interface.
 */
#include "match_ui/hud/banner_safe_area.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/hud/keyboard_safe_area.h"
#include "platform/device/screen.h"
#include "services/ads/ads_manager.h"
#include "services/ads/screen_layout_manager.h"

namespace ludo {

BannerSafeArea& BannerSafeArea::Build(SceneObject& safeArea) {
  SceneObject& backdrop = theme::Fill(*safeArea.Parent(), "BannerBackdrop");
  theme::Paint(backdrop, theme::Dim);
  backdrop.SetActive(false);
  return safeArea.Add<BannerSafeArea>([&](BannerSafeArea& keeper) {
    keeper.bannerBackgroundTransform = backdrop;
    keeper.safeAreaTransform = safeArea;
  });
}

void BannerSafeArea::OnCreate() {
  camera = Camera::Main();
  // `MoveCamera` adds its offset to this first position, so repeated calls do not add up.
  if (camera) cameraPosition = camera->Object().Position();
}

void BannerSafeArea::OnStart() {
  Apply();
  KeyboardSafeArea::OnScreenVisibleHeightChange().AddOnce({this, &BannerSafeArea::OnKeyboardChanged});
  Screen::Changed().AddOnce({this, &BannerSafeArea::Apply});
}

void BannerSafeArea::OnKeyboardChanged(bool isShown) {
  isKeyboardShown = isShown;
  Apply();
}

void BannerSafeArea::Apply() {
  const bool hasBanner = AdsManager::Instance()->CanBannerBeShown();
  bannerBackgroundTransform->SetActive(hasBanner && !isKeyboardShown);
  // An open keyboard hides the backdrop but leaves the camera and the interface as they are. When
  // it closes, `OnKeyboardChanged` comes here again and catches up.
  if (isKeyboardShown) return;
  const ScreenLayoutManager& layout = *ScreenLayoutManager::Instance();
  const bool isOnTop = DataManager::Instance()->configData->isBannerOnTop;
  const Rect area = hasBanner ? layout.GetSafeAreaWithBanner(isOnTop) : layout.GetSafeArea();
  if (hasBanner && camera) MoveCamera(area, isOnTop);
  PlaceInterface(area, isOnTop);
  if (GameViewController* display = GameViewController::InstanceIfAny()) display->UpdatePlayerPanelsPosition();
}

// Moves the camera, so that the board stands in the middle of the part of the screen that is left free.
void BannerSafeArea::MoveCamera(Rect withBanner, bool isOnTop) {
  const float height = Screen::Size().y;
  const Rect safe = Screen::SafeArea();
  const float strip = (safe.height - withBanner.height) * (isOnTop ? 1 : -1);
  // For example, the screen is 2000 high, the safe area is 1900 high from y = 0, and a banner at
  // the bottom leaves 1700. The sum is 100 - 200 = -100, so the camera goes down by 0.05 of its
  // size, and the board appears higher.
  camera->Object().SetPosition(cameraPosition + Vec2{0, camera->Size() * (height - safe.height - safe.y + strip) / height});
}

void BannerSafeArea::PlaceInterface(Rect area, bool isOnTop) {
  const Vec2 min = area.Min() / Screen::Size(), max = area.Max() / Screen::Size();
  safeAreaTransform->Rect().SetAnchors(min, max);
  for (const Ref<SceneObject>& further : furtherAreas) further->Rect().SetAnchors(min, max);
  // The backdrop reaches from the edge of the free area to the edge of the screen. If the area
  // starts at 200 of 2000, a backdrop at the bottom covers the heights from 0 to 0.1.
  bannerBackgroundTransform->Rect().SetAnchors({0, isOnTop ? max.y : 0}, {1, isOnTop ? 1 : min.y});
  bannerBackgroundTransform->SetLocalScale({1, isOnTop ? -1.0F : 1.0F});
}

}  // namespace ludo
