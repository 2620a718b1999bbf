#pragma once

#include <string>

#include "platform/record/record.h"

namespace ludo {

// What the ad service knows the game and its places for ads by.
struct VideoAdSettings : Record {
  LUDO_RECORD(VideoAdSettings)
  std::string SdkKey;
  std::string InterstitialAdUnitIdAndroid, BannerAdUnitIdAndroid, RewardedAdUnitIdAndroid;
  std::string InterstitialAdUnitIdIos, BannerAdUnitIdIos, RewardedAdUnitIdIos;

  // Those that came with the app.
  static std::shared_ptr<VideoAdSettings> Packaged();
};

}  // namespace ludo
