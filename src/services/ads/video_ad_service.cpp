#include "services/ads/video_ad_service.h"

#include "platform/outside/video_ads.h"

namespace ludo {

bool VideoAdService::ShowAd(bool isRewarded, Callback<void()> onAdDisplay, Callback<void()> onAdDissmis, Callback<void()> onAdRewardRecive,
                            std::string_view adPlacement) {
  VideoAds& ads = Outside<VideoAds>::Get();
  if (!ads.IsReady(isRewarded)) return false;
  VideoAds::Notices notices;
  notices.onDisplayed = std::move(onAdDisplay);
  notices.onDismissed = std::move(onAdDissmis);
  notices.onReward = std::move(onAdRewardRecive);
  ads.Show(isRewarded, std::string(adPlacement), std::move(notices));
  return true;
}

}  // namespace ludo
