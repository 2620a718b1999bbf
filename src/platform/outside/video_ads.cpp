/*
 * Imitates the life of an ad through notices. `Load` marks a kind as loaded, `Show` uses that up
 * and starts the play, and `Finish` ends it; a banner pays its revenue when it becomes visible.
 * What is loaded is kept by kind, not by ad unit. `Load` and `Show` answer from a later engine
 * call.
 */
#include "platform/outside/video_ads.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/device/screen.h"
#include "platform/loop/engine.h"
#include "platform/ui/canvas.h"

namespace ludo {

static AdInfo DescribeLocalAd(AdKind kind, const std::string& adUnitId, const std::string& placement) {
  const char* format = kind == AdKind::Banner ? "BANNER" : kind == AdKind::Rewarded ? "REWARDED" : "INTER";
  return {adUnitId, "Placeholder", placement, format, 0, ""};
}

std::shared_ptr<VideoAds> VideoAds::StandIn() { return std::make_shared<LocalVideoAds>(); }

void LocalVideoAds::After(double delay, std::function<void()> action) {
  Engine::Get().CallAfter(delay, Callback<void()>(this, std::move(action)));
}

void LocalVideoAds::Start(const std::string&, const std::string&) {
  After(0, [this] { onStarted.Raise(); });
}

void LocalVideoAds::Load(AdKind kind, const std::string& adUnitId) {
  After(0, [this, kind, info = DescribeLocalAd(kind, adUnitId, "")]() mutable {
    if (!hasAds) {
      info.errorCode = "NoFill";
      return onNotice.Raise(kind, AdNotice::LoadFailed, info);
    }
    loaded.insert(kind);
    if (kind == AdKind::Banner) BannerChanged();
    onNotice.Raise(kind, AdNotice::Loaded, info);
    // A banner that was shown before it was loaded becomes visible only now, so `SetBannerShown`
    // has not reported its revenue.
    if (kind == AdKind::Banner && IsBannerSeen()) onNotice.Raise(kind, AdNotice::RevenuePaid, info);
  });
}

void LocalVideoAds::Show(AdKind kind, const std::string& adUnitId, const std::string& placement) {
  loaded.erase(kind);
  // This is set at once, so `IsReady` is false for every kind until the ad ends or fails.
  playing = {kind, DescribeLocalAd(kind, adUnitId, placement)};
  After(0, [this, kind, info = playing->info]() mutable {
    if (!canDisplay) {
      // Cleared before the notice, so that a handler no longer finds an ad playing. The failed ad
      // is used up and must be loaded anew.
      playing.reset();
      info.errorCode = "DisplayFailed";
      return onNotice.Raise(kind, AdNotice::DisplayFailed, info);
    }
    Log::Info("[Ads] a video plays at " + info.placement);
    shown++;
    Play(kind);
    onNotice.Raise(kind, AdNotice::Displayed, info);
    onNotice.Raise(kind, AdNotice::RevenuePaid, info);
  });
}

void LocalVideoAds::Play(AdKind) {
  After(seconds, [this, isWatched = isWatchedToTheEnd] { Finish(isWatched); });
}

void LocalVideoAds::Finish(bool wasWatchedToTheEnd) {
  // Taking the ad out first makes a second `Finish` do nothing, and lets a handler of these
  // notices show the next ad.
  const auto ad = std::exchange(playing, std::nullopt);
  if (!ad) return;
  if (ad->kind == AdKind::Rewarded && wasWatchedToTheEnd) onNotice.RaiseGuarded("Ads", ad->kind, AdNotice::RewardReceived, ad->info);
  onNotice.Raise(ad->kind, AdNotice::Hidden, ad->info);
}

void LocalVideoAds::CreateBanner(const std::string&, const BannerAdSettings& settings) {
  banner = settings;
  // A new banner stays hidden until `SetBannerShown`, even if the earlier one was visible.
  isBannerShown = false;
  BannerChanged();
}

void LocalVideoAds::SetBannerShown(const std::string& adUnitId, bool isShown) {
  const bool wasSeen = IsBannerSeen();
  isBannerShown = isShown;
  if (IsBannerSeen() == wasSeen) return;
  BannerChanged();
  if (wasSeen) return;
  After(0, [this, adUnitId] { onNotice.Raise(AdKind::Banner, AdNotice::RevenuePaid, DescribeLocalAd(AdKind::Banner, adUnitId, "")); });
}

void LocalVideoAds::DestroyBanner(const std::string&) {
  banner.reset();
  loaded.erase(AdKind::Banner);
  BannerChanged();
}

Rect LocalVideoAds::BannerLayout(const std::string&) {
  if (!banner) return {};
  // Without a given width the banner spans the safe area: 1000 pixels at a density of 2.5 make 400
  // units.
  const float width = banner->Width.value_or(Screen::SafeArea().width / ScreenDensity());
  return {0, 0, width, AdaptiveBannerHeight(width)};
}

// Treats a window of any size as a phone of the usual width.
float LocalVideoAds::ScreenDensity() { return Canvas::PixelsPerUnit() * 2.5F; }

bool LocalVideoAds::IsTablet() {
  const Vec2 size = Screen::Size();
  // A screen of 2048 by 1536 counts as a tablet, since 2048 is less than 2304; one of 2400 by 1080
  // doesn't, since 2400 exceeds 1620.
  return std::max(size.x, size.y) < std::min(size.x, size.y) * 1.5F;
}

void LocalVideoAds::ShowDebugger() { Log::Info("[Ads] loaded: " + std::to_string(loaded.size()) + ", shown: " + std::to_string(shown)); }

}  // namespace ludo
