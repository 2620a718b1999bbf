/*
 * Measures the strip that a banner takes, from the ad service's figures or else from the default
 * heights, and cuts it off the safe area.
 */
#include "services/ads/screen_layout_manager.h"

#include <algorithm>

#include "platform/device/screen.h"
#include "services/ads/ads_manager.h"

namespace ludo {

float ScreenLayoutManager::BannerHeight() const {
  const AdsManager& ads = *AdsManager::Instance();
  return ads.GetScreenDensity() * (ads.GetIfDeviceIsTablet() ? bannerDefaultHeightForTablets : bannerDefaultHeight);
}

float ScreenLayoutManager::GetBannerHeight() const {
  const AdsManager& ads = *AdsManager::Instance();
  const float height = std::max(ads.GetBannerRect().height, ads.GetBannerHeight());
  return height > 0 ? height : BannerHeight();
}

Rect ScreenLayoutManager::GetSafeArea() const { return Screen::SafeArea(); }

// With y 100, height 2000 and a strip of 156, a bottom banner gives y 256 and height 1844; a top
// banner gives the same height but leaves y at 100.
Rect ScreenLayoutManager::GetSafeAreaWithBanner(bool isBannerOnTop) const {
  const float strip = GetBannerHeight() + bannerOffset;
  const Rect safe = GetSafeArea();
  return {safe.x, isBannerOnTop ? safe.y : safe.y + strip, safe.width, safe.height - strip};
}

}  // namespace ludo
