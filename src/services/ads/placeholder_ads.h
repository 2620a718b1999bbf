#pragma once

#include "platform/object/scene_object.h"
#include "platform/outside/video_ads.h"

namespace ludo {

// The stand-in ads as a player sees them, in whatever scene: a full-screen placeholder with a countdown, and a strip for the banner. An
// interstitial ends by itself; a rewarded ad pays when it is closed after its countdown.
class PlaceholderAds : public LocalVideoAds {
 public:
  static constexpr double CountdownSeconds = 5;

 protected:
  void Play(AdKind kind) override;
  void BannerChanged() override;

 private:
  Ref<SceneObject> bannerCanvas;
};

}  // namespace ludo
