#pragma once

#include <map>
#include <string>

#include "core/singletons/mono_singleton.h"
#include "services/ads/video_ad_service.h"

namespace ludo {

enum class EForcedAdBreakType { Purchase, RewardedAd, InterstitialAd };

// Decides when the player sees an ad. Banners and interstitials begin after the player has finished some matches. Every purchase and every
// full-screen ad is followed by a break without interstitials. The end of the break is stored with the player.
class AdsManager : public AManager<AdsManager> {
 public:
  // The longer side of a screen divided by the shorter. Screens below this value have no room to spare for a banner beside the board.
  float screenAspectRatioThreshold = 1.95F;
  float tabletCameraOffsetCoef = 1.2F;
  // The banner's height is computed from these widths; the heights are not used.
  Rect bannerLayoutHeight{0, 0, 320, 50}, bannerLayoutHeightForTablets{0, 0, 728, 90};
  // What the configuration's rules call each kind of break.
  std::map<EForcedAdBreakType, std::string> forcedAdBreakMap{{EForcedAdBreakType::Purchase, "purchase"},
                                                             {EForcedAdBreakType::RewardedAd, "rewarded_ad"},
                                                             {EForcedAdBreakType::InterstitialAd, "interstitial_ad"}};

  Event<> onBannerLoaded;

  // --- the banner ---
  bool CanBannerBeShown() const { return CheckIfBannerCanStartShowing(); }
  bool CheckIfBannerCanStartShowing() const;
  void LoadBanner() { VideoAdService::Instance()->LoadBanner(); }
  // The edge at which the configuration places the banner. A match leaves room for it there.
  static EBannerArea BannerArea();
  // Does nothing until the player has finished enough matches.
  void ShowBanner();
  void HideBanner();
  void DestroyBanner() { VideoAdService::Instance()->DestroyBanner(); }
  void OnBannerLoadedHandler() { onBannerLoaded.Raise(); }
  Rect GetBannerRect() const { return VideoAdService::Instance()->GetBannerLayout(); }
  float GetBannerHeight() const;
  bool GetIfDeviceIsTablet() const { return VideoAdService::Instance()->GetIfDeviceIsTablet(); }
  float GetScreenDensity() const { return VideoAdService::Instance()->GetScreenDensity(); }
  // Whether the screen has the shape of a tablet.
  bool IsDeviceTablet() const;
  // How much more a match shows above and below its board on a tablet, in world units, to leave room for the banner.
  float TabletCameraOffsetCoef() const { return CanBannerBeShown() && IsDeviceTablet() ? tabletCameraOffsetCoef : 0; }

  // --- full-screen ads; when none is loaded, a toast says so ---
  // The ad that doubles the daily gift.
  void ShowRewarded(Callback<void()> onAdDisplay, Callback<void()> onAdDissmis, Callback<void()> onAdRewardRecive);
  // The ad between two matches, if one is due.
  void ShowInterstitial();
  bool CheckIfInterstitialCanStartShowing() const;
  // Whether the break without interstitials is over.
  bool CheckIfInterstitialNextShowingAllowed() const;
  // Reports a paid ad to attribution and analytics.
  static void OnAdRevenuePaid(const AdRevenue& revenue, const std::string& adFormat);

  // --- the break without interstitials; a caller that lengthens it must save the player afterwards ---
  void UpdateAdBreakTimer(EForcedAdBreakType forcedAdBreakType, float purchaseValue);
  // The length of the break in seconds, by the configuration's rules.
  static int GetDelayFromData(EForcedAdBreakType forcedAdBreakType, const std::string& forcedAdBreakMapKey, float purchaseValue);
  void IncreaseUserForcedAdBreakTime(int seconds);

 private:
  void ShowFullScreenAd(EForcedAdBreakType type, VideoAdService::AdCallbacks callbacks, std::string_view placement);
};

}  // namespace ludo
