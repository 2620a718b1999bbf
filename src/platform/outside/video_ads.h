#pragma once

#include <optional>
#include <set>
#include <string>

#include "platform/base/callback.h"
#include "platform/base/math.h"
#include "platform/outside/outside.h"

namespace ludo {

enum class AdKind { Interstitial, Rewarded, Banner };
enum class AdNotice { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Hidden, RewardReceived, RevenuePaid, Expanded, Collapsed };
enum class EBannerArea { TopLeft, TopCenter, TopRight, Centered, CenterLeft, CenterRight, BottomLeft, BottomCenter, BottomRight };

// The size, place and colour of a banner. The service chooses what is not given.
struct BannerAdSettings {
  std::optional<float> Width{};
  std::optional<EBannerArea> Area{};
  std::optional<Vec2> Position{};  // used when there is no area
  std::optional<Color> BackgroundColor{};
};

// The ad that a notice is about.
struct AdInfo {
  std::string adUnitId, networkName, placement, format;
  double revenue = 0;  // in US dollars
  std::string errorCode;
};

// The outside service that finds ads of advertisers and shows them over the game.
class VideoAds {
 public:
  struct Privacy {
    bool hasUserConsent = false, doNotSell = false, isAgeRestrictedUser = false;
  };

  Event<> onStarted;
  Event<AdKind, AdNotice, const AdInfo&> onNotice;

  virtual ~VideoAds() = default;
  // The name under which the revenue of this service is reported.
  virtual std::string Name() const = 0;
  virtual void SetPrivacy(Privacy privacy) = 0;
  virtual void Start(const std::string& key, const std::string& userId) = 0;

  virtual void Load(AdKind kind, const std::string& adUnitId) = 0;
  // Whether a full-screen ad of this kind is loaded. Showing the ad uses it up.
  virtual bool IsReady(AdKind kind, const std::string& adUnitId) = 0;
  virtual void Show(AdKind kind, const std::string& adUnitId, const std::string& placement) = 0;

  // Makes a banner, which replaces an earlier one. The player sees the banner while it is both loaded and shown.
  virtual void CreateBanner(const std::string& adUnitId, const BannerAdSettings& settings) = 0;
  virtual void SetBannerShown(const std::string& adUnitId, bool isShown) = 0;
  virtual void DestroyBanner(const std::string& adUnitId) = 0;
  // The place of the banner, and the height that suits a width. Both are in density-independent units, see `ScreenDensity`.
  virtual Rect BannerLayout(const std::string& adUnitId) = 0;
  virtual float AdaptiveBannerHeight(float width) = 0;

  // How many screen pixels one density-independent unit has.
  virtual float ScreenDensity() = 0;
  virtual bool IsTablet() = 0;
  virtual void ShowDebugger() = 0;

  static std::shared_ptr<VideoAds> StandIn();
};

// The stand-in for the service. Its ads take a moment and show nothing; a derived class can draw them.
class LocalVideoAds : public VideoAds, public std::enable_shared_from_this<LocalVideoAds> {
 public:
  bool hasAds = true;  // if false, every load fails
  bool canDisplay = true;
  bool isWatchedToTheEnd = true;
  double seconds = 1;

  // The privacy settings of the game, and how many full-screen ads were shown.
  Privacy privacy;
  int shown = 0;

  bool IsBannerSeen() const { return banner && isBannerShown && loaded.contains(AdKind::Banner); }

  std::string Name() const override { return "StandIn"; }
  void SetPrivacy(Privacy flags) override { privacy = flags; }
  void Start(const std::string& key, const std::string& userId) override;
  void Load(AdKind kind, const std::string& adUnitId) override;
  bool IsReady(AdKind kind, const std::string&) override { return loaded.contains(kind) && !playing; }
  void Show(AdKind kind, const std::string& adUnitId, const std::string& placement) override;
  void CreateBanner(const std::string& adUnitId, const BannerAdSettings& settings) override;
  void SetBannerShown(const std::string& adUnitId, bool isShown) override;
  void DestroyBanner(const std::string& adUnitId) override;
  Rect BannerLayout(const std::string& adUnitId) override;
  float AdaptiveBannerHeight(float) override { return 50; }
  float ScreenDensity() override;
  bool IsTablet() override;
  void ShowDebugger() override;

 protected:
  // Plays a full-screen ad, and calls `Finish` when it is over.
  virtual void Play(AdKind kind);
  void Finish(bool wasWatchedToTheEnd);
  // Called when the banner has appeared, disappeared or moved.
  virtual void BannerChanged() {}

  std::optional<BannerAdSettings> banner;

 private:
  struct Playing {
    AdKind kind;
    AdInfo info;
  };
  void After(double delay, std::function<void()> action);

  std::set<AdKind> loaded;
  std::optional<Playing> playing;
  bool isBannerShown = false;
};

}  // namespace ludo
