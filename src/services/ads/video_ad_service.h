#pragma once

#include <string>
#include <string_view>

#include "core/singletons/mono_singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/outside/attribution.h"
#include "platform/outside/video_ads.h"

namespace ludo {

// Names of the places where the game shows videos.
struct AdPlacements {
  static constexpr const char* DailyGiftRewardedAd = "DAILY_GIFT_REWARDED_AD";
  static constexpr const char* PostMatchInterstitial = "postMatchInterstitial";
  static constexpr const char* PostMatchRewarded = "postMatchRewarded";
};

// The game's only connection to the ad service. It keeps an interstitial and a rewarded ad loaded, places the banner, and reports how an ad
// went. AdsManager decides when ads are shown. The callbacks belong to the ad shown last, and each runs at most once. The service outlives
// a restart of the game.
class VideoAdService : public AService<VideoAdService> {
 public:
  bool OutlivesRestart() const override { return true; }
  using RevenueCallback = Callback<void(const AdRevenue& revenue, const std::string& adFormat)>;

  // Starts the outside service if its switch is on. After a restart of the game it only takes the new settings.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const std::string& userId, const BannerAdSettings& settings,
            Callback<void()> onBannerLoadedHandler);
  void SetUserConsent(bool hasUserConsent, bool doNotSell, bool isAgeRestrictedUser);

  // Callbacks of a full-screen ad. An interstitial only calls `onAdDissmis` and `onAdFailed`.
  struct AdCallbacks {
    Callback<void()> onAdDisplay{}, onAdDissmis{}, onAdRewardRecive{};
    Callback<void()> onAdFailed{};  // a loaded ad couldn't be shown; the other callbacks then don't run
  };
  // False when no ad of this kind is ready. The callbacks of an ad that is still on the screen then stay.
  bool ShowAd(bool isRewarded, AdCallbacks callbacks, std::string_view adPlacement, RevenueCallback onRevenuePaid);
  bool ShowRewardedAd(std::string_view adPlacement) { return Show(AdKind::Rewarded, adPlacement); }
  bool ShowInterstitial(std::string_view adPlacement) { return Show(AdKind::Interstitial, adPlacement); }

  // Moves the banner. Needed when the remote configuration arrives after the banner was created.
  void MoveBanner(EBannerArea area);
  void LoadBanner();
  void ShowBanner(RevenueCallback onRevenuePaid);
  void HideBanner();
  void DestroyBanner();
  // The banner's place, as the service reported it when the banner was last loaded. All values are 0 before the first load.
  Rect GetBannerLayout() const { return bannerLayout; }
  // In screen pixels.
  float GetBannerHeight(int screenWidth) const;
  float GetScreenDensity() const;
  bool GetIfDeviceIsTablet() const;
  void ShowMediationDebugger();

 private:
  struct AdUnit {
    const char *typeName, *logName;
    std::string id{};
    int retryAttempt = 0;  // failed loads in a row
  };
  enum class State { Off, Starting, Started };

  AdUnit& UnitOf(AdKind kind) { return kind == AdKind::Banner ? banner : kind == AdKind::Rewarded ? rewarded : interstitial; }
  bool IsReady(AdKind kind);
  bool Show(AdKind kind, std::string_view adPlacement);
  void Load(AdKind kind);
  void OnStarted();
  void OnNotice(AdKind kind, AdNotice notice, const AdInfo& ad);
  void OnLoaded(AdKind kind);
  void OnLoadFailed(AdKind kind, const AdInfo& ad);
  void OnRevenuePaid(AdKind kind, const AdInfo& ad);

  State state = State::Off;
  bool isSwitchedOn = false;
  AdUnit interstitial{"Interstitial", "Interstitial"}, rewarded{"Rewarded", "Rewarded ad"}, banner{"Banner", "Banner"};
  BannerAdSettings bannerAdSettings;
  Rect bannerLayout;
  bool isBannerLoadOwed = false;  // asked for before the service had started
  AdCallbacks shownAd;
  RevenueCallback onAdRevenuePaid;
  Callback<void()> onBannerLoaded;
};

}  // namespace ludo
