/*
 * Ties the player's progress and the configuration to the ad service. Banners and interstitials
 * wait for enough finished matches, and interstitials also for the end of the current break; a
 * rewarded ad has no such gate. Both full-screen kinds run through ShowFullScreenAd, which shows a
 * toast if no ad is ready and otherwise lengthens the break and saves the player.
 */
#include "services/ads/ads_manager.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "platform/device/screen.h"
#include "services/analytics/analytic_events.h"
#include "services/attribution/mmp_service.h"

namespace ludo {

bool AdsManager::CheckIfBannerCanStartShowing() const {
  const DataManager& data = *DataManager::Instance();
  return data.userData->finishedMatchesCount >= data.configData->adTimeConfigData.bannerAdDelay;
}

EBannerArea AdsManager::BannerArea() {
  return DataManager::Instance()->configData->isBannerOnTop ? EBannerArea::TopCenter : EBannerArea::BottomCenter;
}

void AdsManager::ShowBanner() {
  if (!CanBannerBeShown()) return;
  VideoAdService& ads = *VideoAdService::Instance();
  ads.MoveBanner(BannerArea());
  ads.ShowBanner(&OnAdRevenuePaid);
}

// A match hides its banner also while the app quits, when the ad service may be gone already.
void AdsManager::HideBanner() {
  if (VideoAdService* ads = VideoAdService::InstanceIfAny()) ads->HideBanner();
}

float AdsManager::GetBannerHeight() const {
  const Rect& layout = GetIfDeviceIsTablet() ? bannerLayoutHeightForTablets : bannerLayoutHeight;
  return VideoAdService::Instance()->GetBannerHeight(static_cast<int>(layout.width));
}

// Goes by shape alone, unlike GetIfDeviceIsTablet, which asks the ad service. 1920 by 1080 gives
// 1.78, below 1.95, so it counts as a tablet; 2400 by 1080 gives 2.22 and does not.
bool AdsManager::IsDeviceTablet() const {
  const Vec2 size = Screen::Size();
  return std::max(size.x, size.y) / std::min(size.x, size.y) < screenAspectRatioThreshold;
}

bool AdsManager::CheckIfInterstitialCanStartShowing() const {
  const DataManager& data = *DataManager::Instance();
  return data.userData->finishedMatchesCount >= data.configData->adTimeConfigData.forcedAdDelay;
}

bool AdsManager::CheckIfInterstitialNextShowingAllowed() const {
  const DataManager& data = *DataManager::Instance();
  return data.userData->forcedAdBreak < static_cast<int64_t>(data.ServerTime());
}

void AdsManager::ShowRewarded(Callback<void()> onAdDisplay, Callback<void()> onAdDissmis, Callback<void()> onAdRewardRecive) {
  ShowFullScreenAd(EForcedAdBreakType::RewardedAd, {std::move(onAdDisplay), std::move(onAdDissmis), std::move(onAdRewardRecive)},
                   AdPlacements::DailyGiftRewardedAd);
}

void AdsManager::ShowInterstitial() {
  if (CheckIfInterstitialCanStartShowing() && CheckIfInterstitialNextShowingAllowed())
    ShowFullScreenAd(EForcedAdBreakType::InterstitialAd, {}, AdPlacements::PostMatchInterstitial);
}

void AdsManager::ShowFullScreenAd(EForcedAdBreakType type, VideoAdService::AdCallbacks callbacks, std::string_view placement) {
  const auto tellPlayer = [] { ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoAdsAvailable); };
  const bool isRewarded = type == EForcedAdBreakType::RewardedAd;
  // A rewarded ad that is accepted but then fails to display also brings the toast; an
  // interstitial gets no such callback.
  if (isRewarded) callbacks.onAdFailed = tellPlayer;
  if (!VideoAdService::Instance()->ShowAd(isRewarded, std::move(callbacks), placement, &OnAdRevenuePaid)) return tellPlayer();
  // The break is granted once the service accepts the ad, whether or not the player watches it to
  // the end.
  UpdateAdBreakTimer(type, 0);
  DataManager::Instance()->SaveUserData();
}

void AdsManager::OnAdRevenuePaid(const AdRevenue& revenue, const std::string& adFormat) {
  MMPService::SendAdRevenueToMMP(revenue);
  AnalyticEvents::SendImpressionEvent(revenue.source, revenue.currency, revenue.revenue, revenue.adUnitIdentifier, revenue.networkName,
                                      revenue.adPlacement, adFormat);
}

void AdsManager::UpdateAdBreakTimer(EForcedAdBreakType forcedAdBreakType, float purchaseValue) {
  if (const auto key = forcedAdBreakMap.find(forcedAdBreakType); key != forcedAdBreakMap.end())
    IncreaseUserForcedAdBreakTime(GetDelayFromData(forcedAdBreakType, key->second, purchaseValue));
}

// Picks the rule with the highest value among those of this kind that are reached. With purchase
// rules at 1 and 5, a purchase of 3 takes the rule at 1. For ads the value is no threshold, so the
// highest rule wins outright. Without a match the result is 0, which leaves the break as it is.
int AdsManager::GetDelayFromData(EForcedAdBreakType forcedAdBreakType, const std::string& forcedAdBreakMapKey, float purchaseValue) {
  const ForcedAdBreakData* highest = nullptr;
  for (const ForcedAdBreakData& rule : DataManager::Instance()->configData->adTimeConfigData.forcedAdBreaks) {
    const bool isReached = forcedAdBreakType != EForcedAdBreakType::Purchase || static_cast<float>(rule.value) <= purchaseValue;
    if (rule.breakType == forcedAdBreakMapKey && isReached && (!highest || rule.value > highest->value)) highest = &rule;
  }
  return highest ? highest->time : 0;
}

void AdsManager::IncreaseUserForcedAdBreakTime(int seconds) {
  // Without this, a zero would still move a lapsed end up to now, and a negative number would
  // shorten the break.
  if (seconds <= 0) return;
  const DataManager& data = *DataManager::Instance();
  const auto now = static_cast<int64_t>(data.ServerTime());
  // Breaks add up while one is running: at 1000 with an end of 1300, 600 more seconds give 1900. A
  // lapsed end of 400 is replaced by now and gives 1600.
  data.userData->SetForcedAdBreakTime(std::max(data.userData->forcedAdBreak, now) + seconds, now);
}

}  // namespace ludo
