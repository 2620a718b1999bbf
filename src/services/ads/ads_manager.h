#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Decides when the player sees an ad.
class AdsManager : public AManager<AdsManager> {
 public:
  Event<> onBannerLoaded;

  void LoadBanner() {}
  // Only when the player has played enough matches.
  void ShowBanner() {}
  void HideBanner() {}
  // The ad between two matches, unless one was shown a short while ago.
  void ShowInterstitial() {}
  // What a match on a tablet has to show above and below its board, in world units, to leave room for the banner.
  float TabletCameraOffsetCoef() const { return 0; }
};

}  // namespace ludo
