#pragma once

#include <string>

#include "platform/record/record.h"

namespace ludo {

// The keys by which the ad service knows the game and its places for ads.
struct VideoAdSettings : Record {
  LUDO_RECORD(VideoAdSettings)
  std::string SdkKey;
  std::string InterstitialAdUnitIdAndroid, BannerAdUnitIdAndroid, RewardedAdUnitIdAndroid;
  std::string InterstitialAdUnitIdIos, BannerAdUnitIdIos, RewardedAdUnitIdIos;

  // The settings that are packaged with the app.
  static std::shared_ptr<VideoAdSettings> Packaged();
};

}  // namespace ludo
