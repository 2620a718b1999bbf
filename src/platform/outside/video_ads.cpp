#include "platform/outside/video_ads.h"

#include "platform/base/log.h"

namespace ludo {

std::shared_ptr<VideoAds> VideoAds::StandIn() { return std::make_shared<LocalVideoAds>(); }

void LocalVideoAds::Show(bool isRewarded, const std::string& placement, Notices notices) {
  Log::Info("[Ads] a video plays at " + placement);
  shown++;
  Play(seconds, isRewarded && isWatchedToTheEnd, std::move(notices)).RunWithoutAwait();
}

Task<> LocalVideoAds::Play(double seconds, bool givesReward, Notices notices) {
  co_await Yield();
  notices.onDisplayed();
  co_await Delay(seconds);
  if (givesReward) notices.onReward();
  notices.onDismissed();
}

}  // namespace ludo
