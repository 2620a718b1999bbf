#pragma once

#include <map>
#include <string>

#include "core/singletons/mono_singleton.h"
#include "services/ads/video_ad_service.h"

namespace ludo {

enum class EForcedAdBreakType { Purchase, RewardedAd, InterstitialAd };

// Decides when the player sees an ad. Banners and interstitials begin after some finished matches; every purchase and every full-screen ad
// buys a break without interstitials, whose end is kept with the player.
class AdsManager : public AManager<AdsManager> {
 public:
  // A screen that is less oblong has no room to spare for a banner beside the board.
  float screenAspectRatioThreshold = 1.95F;
  float tabletCameraOffsetCoef = 1.2F;
  // Only the widths count, for the banner's height.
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
  // Where the configuration wants it, for which a match makes room.
  static EBannerArea BannerArea();
  // Only when the player has played enough matches.
  void ShowBanner();
  void HideBanner();
  void DestroyBanner() { VideoAdService::Instance()->DestroyBanner(); }
  void OnBannerLoadedHandler() { onBannerLoaded.Raise(); }
  Rect GetBannerRect() const { return VideoAdService::Instance()->GetBannerLayout(); }
  float GetBannerHeight() const;
  bool GetIfDeviceIsTablet() const { return VideoAdService::Instance()->GetIfDeviceIsTablet(); }
  float GetScreenDensity() const { return VideoAdService::Instance()->GetScreenDensity(); }
  // By the screen's shape.
  bool IsDeviceTablet() const;
  // What a match on such a screen has to show above and below its board, in world units, to leave room for the banner.
  float TabletCameraOffsetCoef() const { return CanBannerBeShown() && IsDeviceTablet() ? tabletCameraOffsetCoef : 0; }

  // --- full-screen ads; when none is loaded, a toast says so ---
  // The ad that doubles the daily gift.
  void ShowRewarded(Callback<void()> onAdDisplay, Callback<void()> onAdDissmis, Callback<void()> onAdRewardRecive);
  // The ad between two matches, if one is due.
  void ShowInterstitial();
  bool CheckIfInterstitialCanStartShowing() const;
  // Whether the break is over.
  bool CheckIfInterstitialNextShowingAllowed() const;
  // Reports a paid ad to attribution and analytics.
  static void OnAdRevenuePaid(const AdRevenue& revenue, const std::string& adFormat);

  // --- the break; the caller that lengthens it saves the player ---
  void UpdateAdBreakTimer(EForcedAdBreakType forcedAdBreakType, float purchaseValue);
  // The seconds that the configuration's rules give.
  static int GetDelayFromData(EForcedAdBreakType forcedAdBreakType, const std::string& forcedAdBreakMapKey, float purchaseValue);
  void IncreaseUserForcedAdBreakTime(int seconds);

 private:
  void ShowFullScreenAd(EForcedAdBreakType type, VideoAdService::AdCallbacks callbacks, std::string_view placement);
};

}  // namespace ludo
