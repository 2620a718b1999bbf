#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Turns the banner's height into the part of the screen that the game may use. All in screen pixels, from the lower left corner.
class ScreenLayoutManager : public AManager<ScreenLayoutManager> {
 public:
  float bannerOffset = 6;  // kept free beside the banner
  // Used when the ad service reports no height. In density-independent units.
  float bannerDefaultHeight = 50, bannerDefaultHeightForTablets = 90;

  float BannerHeight() const;
  float GetBannerHeight() const;
  Rect GetSafeArea() const;
  Rect GetSafeAreaWithBanner(bool isBannerOnTop) const;
};

}  // namespace ludo
