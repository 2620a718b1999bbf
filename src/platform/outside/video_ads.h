#pragma once

#include <string>

#include "platform/base/callback.h"
#include "platform/loop/task.h"
#include "platform/outside/outside.h"

namespace ludo {

// The outside service that shows videos of advertisers.
class VideoAds {
 public:
  struct Notices {
    Callback<void()> onDisplayed, onDismissed;
    Callback<void()> onReward;  // a rewarded video was watched to its end
  };

  virtual ~VideoAds() = default;
  // Whether a video of this kind is loaded.
  virtual bool IsReady(bool isRewarded) = 0;
  virtual void Show(bool isRewarded, const std::string& placement, Notices notices) = 0;

  static std::shared_ptr<VideoAds> StandIn();
};

// Always has a video, which takes a moment and shows nothing.
class LocalVideoAds : public VideoAds {
 public:
  bool isReady = true;
  bool isWatchedToTheEnd = true;
  double seconds = 1;
  int shown = 0;

  bool IsReady(bool) override { return isReady; }
  void Show(bool isRewarded, const std::string& placement, Notices notices) override;

 private:
  static Task<> Play(double seconds, bool givesReward, Notices notices);
};

}  // namespace ludo
