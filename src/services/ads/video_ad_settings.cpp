/*
 * Ties each ad key to its name in the JSON text, so that `Packaged` can turn the packaged resource
 * into a settings record.
 */
#include "services/ads/video_ad_settings.h"

#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"

namespace ludo {

LUDO_FIELDS(VideoAdSettings, Record) {
  return {FIELD(SdkKey, "SdkKey"),
          FIELD(InterstitialAdUnitIdAndroid, "InterstitialAdUnitIdAndroid"),
          FIELD(BannerAdUnitIdAndroid, "BannerAdUnitIdAndroid"),
          FIELD(RewardedAdUnitIdAndroid, "RewardedAdUnitIdAndroid"),
          FIELD(InterstitialAdUnitIdIos, "InterstitialAdUnitIdIos"),
          FIELD(BannerAdUnitIdIos, "BannerAdUnitIdIos"),
          FIELD(RewardedAdUnitIdIos, "RewardedAdUnitIdIos")};
}

std::shared_ptr<VideoAdSettings> VideoAdSettings::Packaged() {
  // The resource must be there, since `value()` has no fallback. `text` has to outlive the view
  // that `ReadRecord` reads from.
  const std::string text = Resources::Packaged().ReadText("services/video_ad_settings").value();
  return ReadRecord<VideoAdSettings>(std::string_view(text));
}

}  // namespace ludo
