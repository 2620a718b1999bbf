/*
 * Stands between the game and the ad mediation. Init starts the mediation once, OnStarted loads
 * both full-screen ads and creates the banner, and from then on notices drive the rest: OnNotice
 * passes them to the callbacks of the ad on show, loads a new ad after a closed one and tries
 * again after a failed load. One set of ad callbacks and one revenue callback are held at a time,
 * so a later showing replaces them.
 */
#include "services/ads/video_ad_service.h"

#include <algorithm>

#include "platform/base/scalar.h"
#include "services/ads/video_ad_settings.h"

namespace ludo {

static VideoAds& AdMediation() { return Outside<VideoAds>::Get(); }

static void LogBannerNotice(const std::string& what, const AdInfo& ad) {
  Log::Info("Banner " + what + " - [NetworkName : " + ad.networkName + "], [Placement : " + ad.placement +
            "], [Revenue : " + NumberText(ad.revenue) + "]");
}

void VideoAdService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const std::string& userId, const BannerAdSettings& settings,
                          Callback<void()> onBannerLoadedHandler) {
  bannerAdSettings = settings;
  onBannerLoaded = std::move(onBannerLoadedHandler);
  bannerLayout = {};
  isSwitchedOn = serviceStatuses.Get("applovin_enabled");
  if (!isSwitchedOn) return;
  // A later Init finds the mediation running and only rebuilds the banner from the new settings.
  // While the mediation is still starting, nothing is needed here, since OnStarted uses the
  // settings stored above.
  if (state == State::Started) AdMediation().CreateBanner(banner.id, bannerAdSettings);
  if (state != State::Off) return;
  state = State::Starting;
  const auto packaged = VideoAdSettings::Packaged();
  interstitial.id = packaged->InterstitialAdUnitIdAndroid;
  rewarded.id = packaged->RewardedAdUnitIdAndroid;
  banner.id = packaged->BannerAdUnitIdAndroid;
  // OnStarted uses the ids, so they are set first, and it is attached before Start so that a start
  // that ends at once is not missed.
  AdMediation().onStarted.Add({this, &VideoAdService::OnStarted});
  AdMediation().Start(packaged->SdkKey, userId);
}

void VideoAdService::OnStarted() {
  // Must come before the call of LoadBanner below, which loads nothing until the state is Started.
  state = State::Started;
  AdMediation().onNotice.AddOnce({this, &VideoAdService::OnNotice});
  Load(AdKind::Interstitial);
  Load(AdKind::Rewarded);
  AdMediation().CreateBanner(banner.id, bannerAdSettings);
  if (std::exchange(isBannerLoadOwed, false)) LoadBanner();
}

void VideoAdService::SetUserConsent(bool hasUserConsent, bool doNotSell, bool isAgeRestrictedUser) {
  AdMediation().SetPrivacy({hasUserConsent, doNotSell, isAgeRestrictedUser});
}

// --- showing ---

bool VideoAdService::IsReady(AdKind kind) { return isSwitchedOn && AdMediation().IsReady(kind, UnitOf(kind).id); }

bool VideoAdService::ShowAd(bool isRewarded, AdCallbacks callbacks, std::string_view adPlacement, RevenueCallback onRevenuePaid) {
  // Checked before the callbacks are stored, so a refused request leaves those of the previous ad
  // untouched.
  if (!IsReady(isRewarded ? AdKind::Rewarded : AdKind::Interstitial)) return false;
  shownAd = std::move(callbacks);
  onAdRevenuePaid = std::move(onRevenuePaid);
  return isRewarded ? ShowRewardedAd(adPlacement) : ShowInterstitial(adPlacement);
}

bool VideoAdService::Show(AdKind kind, std::string_view adPlacement) {
  if (!IsReady(kind)) return false;
  AdMediation().Show(kind, UnitOf(kind).id, std::string(adPlacement));
  return true;
}

void VideoAdService::MoveBanner(EBannerArea area) {
  if (bannerAdSettings.Area == area) return;
  bannerAdSettings.Area = area;
  // Before the start only the setting changes, and OnStarted creates the banner from it.
  // Afterwards the banner has to be created anew in its new area and loaded again.
  if (!isSwitchedOn || state != State::Started) return;
  AdMediation().CreateBanner(banner.id, bannerAdSettings);
  Load(AdKind::Banner);
}

void VideoAdService::LoadBanner() {
  // A request during the start is remembered and carried out by OnStarted; one made before the
  // start is dropped.
  if (state == State::Starting) isBannerLoadOwed = true;
  if (isSwitchedOn && state == State::Started) Load(AdKind::Banner);
}

void VideoAdService::ShowBanner(RevenueCallback onRevenuePaid) {
  onAdRevenuePaid = std::move(onRevenuePaid);
  if (isSwitchedOn && state == State::Started) AdMediation().SetBannerShown(banner.id, true);
}

void VideoAdService::HideBanner() {
  // Does not ask isSwitchedOn, so a banner already on screen can still be hidden after a later
  // Init has switched the ads off.
  if (state == State::Started) AdMediation().SetBannerShown(banner.id, false);
}

void VideoAdService::DestroyBanner() {
  if (state == State::Started) AdMediation().DestroyBanner(banner.id);
}

void VideoAdService::ShowMediationDebugger() { AdMediation().ShowDebugger(); }

// --- what the service tells ---

void VideoAdService::Load(AdKind kind) { AdMediation().Load(kind, UnitOf(kind).id); }

void VideoAdService::OnNotice(AdKind kind, AdNotice notice, const AdInfo& ad) {
  const std::string name = UnitOf(kind).logName;
  switch (notice) {
    case AdNotice::Loaded:
      return OnLoaded(kind);
    case AdNotice::LoadFailed:
      return OnLoadFailed(kind, ad);
    case AdNotice::RevenuePaid:
      return OnRevenuePaid(kind, ad);
    case AdNotice::DisplayFailed:
      Log::Info(name + " failed to display with error code: " + ad.errorCode);
      // Takes the whole set, so no later notice of the failed ad reaches its callbacks. A banner's
      // failure leaves the set alone, as it belongs to a full-screen ad.
      if (kind != AdKind::Banner) Guarded("VideoAdService", std::exchange(shownAd, {}).onAdFailed);
      return Load(kind);
    case AdNotice::Displayed:
      if (kind != AdKind::Rewarded) return;
      Log::Info("Rewarded ad displayed");
      return std::exchange(shownAd.onAdDisplay, nullptr)();
    case AdNotice::RewardReceived:
      Log::Info("Rewarded ad received reward");
      return std::exchange(shownAd.onAdRewardRecive, nullptr)();
    case AdNotice::Hidden:
      Log::Info(name + " dismissed");
      // Takes only the dismissal callback. The reward callback stays, so a reward reported after
      // the closing still gets through, provided no new ad has replaced the set.
      Guarded("VideoAdService", std::exchange(shownAd.onAdDissmis, nullptr));
      return Load(kind);
    case AdNotice::Clicked:
      if (kind == AdKind::Rewarded) Log::Info("Rewarded ad clicked");
      if (kind == AdKind::Banner) LogBannerNotice("clicked", ad);
      return;
    case AdNotice::Expanded:
      return LogBannerNotice("expanded", ad);
    case AdNotice::Collapsed:
      return LogBannerNotice("collapsed", ad);
  }
}

void VideoAdService::OnLoaded(AdKind kind) {
  AdUnit& unit = UnitOf(kind);
  Log::Info(std::string(unit.logName) + " loaded");
  unit.retryAttempt = 0;
  if (kind != AdKind::Banner) return;
  bannerLayout = AdMediation().BannerLayout(unit.id);
  onBannerLoaded();
}

void VideoAdService::OnLoadFailed(AdKind kind, const AdInfo& ad) {
  AdUnit& unit = UnitOf(kind);
  // The wait doubles with each failure in a row: 2, 4, 8 and so on up to 64, where it stays.
  // OnLoaded sets the count back, so the next failure waits 2 again.
  CallLater(1 << std::min(6, ++unit.retryAttempt), {this, [this, kind] { Load(kind); }});
  Log::Info(std::string(unit.logName) + " failed to load with error code: " + ad.errorCode);
}

void VideoAdService::OnRevenuePaid(AdKind kind, const AdInfo& ad) {
  Log::Info("Ad revenue paid");
  const AdRevenue revenue{AdMediation().Name(), "USD", ad.revenue, ad.adUnitId, ad.networkName, ad.placement, UnitOf(kind).typeName};
  std::exchange(onAdRevenuePaid, nullptr)(revenue, ad.format);
}

// --- measures ---

float VideoAdService::GetBannerHeight(int screenWidth) const {
  const auto width = static_cast<float>(screenWidth);
  try {
    return AdMediation().AdaptiveBannerHeight(width) * GetScreenDensity();
  } catch (const std::exception&) {
    // If the query throws, 15 percent of the width is used instead: 320 gives 48.
    return width * 0.15F;
  }
}

float VideoAdService::GetScreenDensity() const { return AdMediation().ScreenDensity(); }

bool VideoAdService::GetIfDeviceIsTablet() const {
  try {
    return AdMediation().IsTablet();
  } catch (const std::exception&) {
    // A failed query counts as a phone, so callers fall back on the phone's banner sizes.
    return false;
  }
}

}  // namespace ludo
