#pragma once

#include <string_view>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Names of the places where the game shows videos.
struct AdPlacements {
  static constexpr const char* PostMatchRewarded = "postMatchRewarded";
};

// Shows videos of advertisers and tells how it went. Each callback runs at most once.
class VideoAdService : public AService<VideoAdService> {
 public:
  // False, and nothing happens, when no video of this kind is ready. `onAdRewardRecive` runs when the user has earned the reward.
  bool ShowAd(bool isRewarded, Callback<void()> onAdDisplay, Callback<void()> onAdDissmis, Callback<void()> onAdRewardRecive,
              std::string_view adPlacement);
};

}  // namespace ludo
