#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/user_data.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "services/ads/ads_manager.h"
#include "services/ads/placeholder_ads.h"
#include "services/cloud/cloud_core_service.h"
#include "services/push/notification_service.h"
#include "services/startup/restart_manager.h"
#include "shop_stage.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Records the times at which a rewarded ad was requested.
struct WatchedAds : LocalVideoAds {
  std::vector<double> loads;
  // Loads of other kinds are left out because they would disturb the gaps between the rewarded
  // ones.
  void Load(AdKind kind, const std::string& adUnitId) override {
    if (kind == AdKind::Rewarded) loads.push_back(Time::Now());
    LocalVideoAds::Load(kind, adUnitId);
  }
};

class VideoAdServiceTest : public AppTest {
 protected:
  // Members are initialised before the constructor's body runs, so ads already exists here and is
  // in place before a test calls Init.
  VideoAdServiceTest() { Outside<VideoAds>::Use(ads); }
  void Init(bool isOn = true) {
    VideoAdService::Instance()->Init({{"applovin_enabled", isOn}}, "player", {}, nullptr);
    Wait(0.1);
  }
  bool Show(bool isRewarded) {
    const auto note = [this](const char* what) { return [this, what] { heard += what; }; };
    return VideoAdService::Instance()->ShowAd(isRewarded, {note("display "), note("dismiss "), note("reward ")}, "here",
                                              [this](const AdRevenue& paid, const std::string&) { heard += paid.adType + " "; });
  }

  std::shared_ptr<WatchedAds> ads = std::make_shared<WatchedAds>();
  std::string heard;
};

// While there is no ad, the loads come at about 0, 2, 6, 14, 30, 62 and 126 s. The pause stays at
// 64 s from then on, so the next load is due at 190 s.
TEST_F(VideoAdServiceTest, RetriesEverMoreSlowlyAndBeginsAnewAfterASuccess) {
  ads->hasAds = false;
  Init();
  // A second Init must not start a second chain of retries, whose loads would upset the gaps
  // counted below.
  Init();  // as after a restart of the game
  Wait(140);
  ads->hasAds = true;
  // 140 + 55 s reaches past the load at 190 s, which succeeds and ends the row of failures.
  Wait(55);
  ads->hasAds = false;
  ASSERT_TRUE(Show(true));
  // The load after the shown ad fails and is repeated 2 s later; the next pause of 4 s would
  // outlast this wait. That makes ten loads and nine gaps, of which the eighth depends on the
  // moment of the show and isn't compared.
  Wait(4);
  std::vector<long> gaps;
  for (size_t i = 1; i < ads->loads.size(); i++) gaps.push_back(std::lround(ads->loads[i] - ads->loads[i - 1]));
  ASSERT_EQ(gaps.size(), 9U);
  EXPECT_EQ(std::vector(gaps.begin(), gaps.begin() + 7), (std::vector<long>{2, 4, 8, 16, 32, 64, 64}));
  EXPECT_EQ(gaps.back(), 2);
}

TEST_F(VideoAdServiceTest, TellsEachThingOnceToWhoeverShowedTheAd) {
  Init(false);
  EXPECT_FALSE(Show(true));
  Init();
  const auto watch = [&](bool isRewarded) {
    heard.clear();
    EXPECT_TRUE(Show(isRewarded));
    Wait(0.3);
    // While an ad is up, a second one is refused, and revenue reported for a banner must not reach
    // the callback of whoever showed this ad.
    if (ads->canDisplay) {
      EXPECT_FALSE(VideoAdService::Instance()->ShowAd(true, {}, "too early", nullptr));
      ads->onNotice.Raise(AdKind::Banner, AdNotice::RevenuePaid, {});
    }
    Wait(1);
    return heard;
  };
  EXPECT_EQ(watch(true), "display Rewarded reward dismiss ");
  EXPECT_EQ(watch(false), "Interstitial dismiss ");
  // ShowAd still returns true when the display fails, but no callback follows, so heard stays
  // empty.
  ads->canDisplay = false;
  EXPECT_EQ(watch(true), "");
}

class AdPacingTest : public ShopStage {};

TEST_F(AdPacingTest, InterstitialsWaitForEnoughMatchesAndForTheEndOfTheBreak) {
  StartPlayer();
  AdsManager& ads = *AdsManager::Instance();
  const auto now = [] { return static_cast<int64_t>(DataManager::Instance()->ServerTime()); };
  const auto shows = [&](int matches, int64_t breakEnd) {
    User().finishedMatchesCount = matches;
    DataManager::Instance()->userData->forcedAdBreak = breakEnd;
    ads.ShowInterstitial();
    Frames(3);
    return IsShown("PlaceholderAd");
  };
  // Nine matches are too few even without a break. With ten, a break ending this very second still
  // holds the ad back, and one that ended a second ago doesn't.
  EXPECT_FALSE(shows(9, 0));
  EXPECT_FALSE(shows(10, now()));
  const int64_t shownAt = now();
  EXPECT_TRUE(shows(10, shownAt - 1));
  EXPECT_EQ(DataManager::Instance()->userData->forcedAdBreak, shownAt + 300);
  EXPECT_EQ(Time::Scale(), 0);
  Wait(5.2);
  EXPECT_FALSE(IsShown("PlaceholderAd"));
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_EQ(SentEvents("ad_impression").size(), 1U);

  // The seconds are added to a break that is still running, hence the difference from before. A
  // price of 4.99 adds one day and 5.0 seven days, which pins the border between these two steps.
  for (const auto& [price, seconds] : {std::pair{0.99F, 0}, {4.99F, 86400}, {5.0F, 604800}, {99.0F, 2592000}}) {
    const int64_t before = DataManager::Instance()->userData->forcedAdBreak;
    ads.UpdateAdBreakTimer(EForcedAdBreakType::Purchase, price);
    EXPECT_EQ(DataManager::Instance()->userData->forcedAdBreak - before, seconds) << price;
  }
}

TEST_F(AdPacingTest, ABreakByAWrongDateIsNoLongerThanAnother) {
  constexpr double year = 365 * 24 * 3600.0;
  const auto secondsLeft = [] {
    // If the clock were put right by a year but the stored end were not, about a year and a day
    // would be left here instead of 86400 s.
    return static_cast<double>(DataManager::Instance()->userData->forcedAdBreak) - DataManager::Instance()->ServerTime();
  };
  Prepare({.finishedMatches = 20});
  SetDateError(year);
  for (const bool isOpenAllTheTime : {true, false}) {
    Backend().Fail("", {Fault::Refused});
    Start();
    Wait(1);
    AdsManager::Instance()->UpdateAdBreakTimer(EForcedAdBreakType::Purchase, 4.99F);
    // In the second round the game quits right after this, so the break has to come back from the
    // saved record.
    DataManager::Instance()->SaveUserData();
    if (!isOpenAllTheTime) End(Ending::Quit);
    Backend().Heal();
    if (!isOpenAllTheTime) Start();
    Wait(15);
    EXPECT_NEAR(secondsLeft(), 86400, 60);
    End(Ending::Quit);
  }
}

TEST_F(AdPacingTest, TheBannerStaysClearOfTheMatchAndGoesWithIt) {
  StartInLobby({.finishedMatches = 6});
  EXPECT_FALSE(IsShown("PlaceholderBanner"));
  StartMatch();
  ASSERT_TRUE(WaitFor("PlaceholderBanner"));
  const Rect banner = Find("PlaceholderBanner/Banner")->Rect().BoundsIn(Camera::View());
  EXPECT_FALSE(banner.Overlaps(Find("TopBar")->Rect().BoundsIn(Camera::View())));
  // 960 is the middle of a screen 1920 high. The world's origin moves off it by half the banner's
  // height, so a banner of 150 would shift it by 75.
  EXPECT_NEAR(std::abs(Camera::WorldToScreen({}).y - 960), banner.height / 2, 4);
  RestartManager::Instance()->RestartApp();
  Frames(3);
  EXPECT_FALSE(IsShown("PlaceholderBanner"));
}

TEST_F(AdPacingTest, TheBannerGoesWhereALateConfigurationWantsIt) {
  StartInLobby({.finishedMatches = 6});
  // Set after the lobby has opened, so a position read once at the start would be out of date.
  Config().isBannerOnTop = false;
  StartMatch();
  ASSERT_TRUE(WaitFor("PlaceholderBanner"));
  const Rect banner = Find("PlaceholderBanner/Banner")->Rect().BoundsIn(Camera::View());
  EXPECT_LT(banner.Max().y, 300);
  EXPECT_FALSE(banner.Overlaps(Find("TopBar")->Rect().BoundsIn(Camera::View())));
}

// The game restarts under the ad, as after a long pause.
TEST_F(AdPacingTest, AWatchedAdPaysItsBonusThoughTheGameHasBegunAnewUnderIt) {
  StartInLobby({.gems = 20});
  const auto option = std::make_shared<ChestVideoRewardData>();
  option->rewardType = RewardType::Gem;
  option->gemRewardAmount = 7;
  option->weight = 1;
  // With a single option the draw has only one outcome, so the bonus is known: 20 + 7 = 27 gems.
  Config().chestVideoRewardSettingsData->chestVideoRewardsData = {option};
  const auto prize = std::make_shared<RewardData>();
  prize->Init(RewardType::Coin, 100);
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(
      ChestRewardOpenDialog::ConstructParameters("fee_x2", {prize}, "game_reward", nullptr, nullptr, nullptr, true));
  ASSERT_TRUE(WaitFor("AdIcon"));
  Wait(0.6);
  TapAndWait("AdElements", PlaceholderAds::CountdownSeconds + 0.5);
  RestartManager::Instance()->RestartApp();
  Frames(2);
  Tap("CollectAdReward");
  // The reward is collected while the game is still loading, so it must be paid without the dialog
  // that asked for the ad.
  EXPECT_EQ(Scenes::ActiveName(), "Loading");
  ASSERT_TRUE(WaitUntil(IsInLobby));
  Wait(0.5);
  EXPECT_EQ(User().gems, 27);
  Wait(4);
  EXPECT_EQ(TextOf("LobbyMainView/Gems"), "27");
}

class PushTest : public AppTest {};

TEST_F(PushTest, StartsByThePresenceOfItsSwitchOnceTheGateIsOpen) {
  const auto push = std::make_shared<LocalPush>();
  Outside<Push>::Use(push);
  std::string heard;
  const auto init = [&](const OrderedMap<std::string, bool>& switches) {
    NotificationService::Instance()->Init(
        switches, [&](bool wasAsked) { heard += wasAsked ? "asked " : "failed "; },
        [&](Push&, const std::string& token) { heard += token; }, nullptr, {"news"});
    Wait(0.1);
  };
  // The switch is present but false, and its presence is what counts. Nothing is heard until the
  // cloud core is initialised below.
  init({{"firebase_cloud_messages_enabled", false}});
  EXPECT_EQ(heard, "");
  CloudCoreService::Instance()->Init();
  Wait(0.1);
  push->onToken.Raise("token ");
  EXPECT_EQ(push->topics, std::vector<std::string>{"news"});

  // The service is destroyed so that the next init begins afresh. Without the switch the token
  // must go unheard, which also requires that the destroyed service no longer listens.
  NotificationService::Instance()->Object().DestroyNow();
  init({});
  push->onToken.Raise("unheard ");
  push->works = false;
  init({{"firebase_cloud_messages_enabled", true}});
  EXPECT_EQ(heard, "asked token failed ");
}

}  // namespace
}  // namespace ludo
