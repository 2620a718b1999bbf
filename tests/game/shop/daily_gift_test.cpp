/*
 * Checks that the daily gift is paid once a day, whatever happens to the clock, the network, the
 * backend or the running game. The tests claim it through the shop's widgets or by a direct call,
 * then move the time or restart the game. They compare the balance with the starting coins plus
 * whole gifts, and the button's text with the state expected for that day. Several tests depend on
 * the exact order in which the connection, the date and the start of the game are changed.
 */
#include "core/util/time_stamp.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"
#include "shop_stage.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

class DailyGiftTest : public ShopStage {
 protected:
  static constexpr int Gift = 350;

  void OpenGift() {
    OpenShop();
    TapAndWait("TakeGift");
  }
  // Lets this time pass in one long frame.
  void Skip(double seconds) {
    // The clock counts in microseconds, hence the factor 1e6. The wait afterwards gives the game
    // frames in which to notice the jump.
    clock->Advance(static_cast<int64_t>(seconds * 1e6));
    Wait(2.2);
  }
};

TEST_F(DailyGiftTest, IsGivenOnceADayAndCountsDownToMidnight) {
  StartPlayer();
  OpenGift();
  EXPECT_NE(TextOf("DailyGiftItem/Info/Text").find(">390<"), std::string::npos) << "the next level's gift";
  Tap("ClaimGift");
  // A second claim is started right after the tap, without waiting for the first. Together they
  // may pay one gift and send one event.
  Shop().DailyGiftItemClicked(Config().currentDailyGiftData, false).RunWithoutAwait();
  Wait(4);
  EXPECT_EQ(User().coins, Coins + Gift);
  EXPECT_EQ(TextOf("TakeGift"), "Claimed");
  EXPECT_NEAR(DataManager::Instance()->userData->DailyGiftRemainingTime(), Util::GetRemainingTimeInSecondsTillEndOfDay(), 3);
  EXPECT_EQ(SentEvents("shop_daily_gift_collect").size(), 1U);

  Skip(DataManager::Instance()->userData->DailyGiftRemainingTime());
  TapAndWait("TakeGift");
  TapAndWait("ClaimGift");
  EXPECT_EQ(User().coins, Coins + 2 * Gift);
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(DailyGiftTest, CountsUpToTheNewBalanceWithoutAStepBack) {
  StartPlayer();
  OpenGift();
  const auto shown = [this] {
    std::string digits = TextOf("ShopView/Coins/Amount");
    // The label groups its digits, as in "1 350", and stoi would stop at the gap and return 1.
    std::erase_if(digits, [](char one) { return one < '0' || one > '9'; });
    return std::stoi(digits);
  };
  Tap("ClaimGift");
  int steps = 0;
  for (int frame = 0, last = shown(); frame < 300; frame++) {
    Frames();
    const int now = shown();
    ASSERT_GE(now, last);
    // exchange stores the new value and returns the old one, so steps grows by one in each frame
    // that changed the number. More than ten such frames prove a gradual count and not a single
    // jump.
    steps += std::exchange(last, now) != now;
  }
  EXPECT_EQ(shown(), Coins + Gift);
  EXPECT_GT(steps, 10);
}

TEST_F(DailyGiftTest, IsNotOfferedAgainWhenTheAppDiesBeforeTheBackendHeardOfIt) {
  StartPlayer();
  OpenGift();
  Backend().Fail("claimDailyGift", {Fault::Silent});
  Tap("ClaimGift");
  // The backend hasn't answered the claim, so the gift and its state must come back from what the
  // game saved itself.
  Kill();
  OpenShop();
  EXPECT_EQ(TextOf("TakeGift"), "Claimed");
  EXPECT_EQ(User().coins, Coins + Gift);
  Kill(24 * 3600);
  OpenShop();
  EXPECT_EQ(TextOf("TakeGift"), "Free");
}

// The claim waits until the disk has saved. By then there is another player's record, which has no id yet.
TEST_F(DailyGiftTest, IsClaimedForNobodyElseWhenTheGameBeginsAnewMeanwhile) {
  StartPlayer();
  OpenShop();
  Shop().DailyGiftItemClicked(Config().currentDailyGiftData, false).RunWithoutAwait();
  // The restart follows at once, while the claim just started is still under way. The gift must
  // still reach this player, once and without an error.
  RestartManager::Instance()->RestartApp();
  Frames(3);
  ASSERT_TRUE(WaitUntil(IsInLobby));
  OpenShop();
  EXPECT_EQ(User().coins, Coins + Gift);
  EXPECT_EQ(TextOf("TakeGift"), "Claimed");
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(DailyGiftTest, IsThereEachDayForWhoStartsWithoutANetwork) {
  StartPlayer();
  int coins = Coins;
  for (int day = 0; day < 3; day++) {
    SCOPED_TRACE("day " + std::to_string(day));
    SetOnline(true);
    Wait(12);
    OpenGift();
    TapAndWait("ClaimGift", 2);
    // The assignment inside the check also raises the expected balance for the following days.
    EXPECT_EQ(User().coins, coins += Gift);
    EXPECT_EQ(TextOf("TakeGift"), "Claimed");
    // One hour here and 23 more below make up a day: the first start falls on the day of the
    // claim, the second on the next one.
    End(Ending::Quit, 3600);
    SetOnline(false);
    Start();
    OpenShop();
    EXPECT_EQ(TextOf("TakeGift"), "Claimed") << "on the same day";
    End(Ending::Quit, 23 * 3600);
    Start();
  }
  OpenShop();
  EXPECT_EQ(TextOf("TakeGift"), "Free");
}

TEST_F(DailyGiftTest, GoesByTheServersDayOnceTheNetworkIsBack) {
  constexpr double day = 24 * 3600;
  StartPlayer();
  OpenGift();
  TapAndWait("ClaimGift", 2);
  const struct {
    // No gift is taken between the cases, so both refer to the claim above. First, an hour later,
    // the phone is three days ahead and offers a gift that the server's day refuses. Then, after
    // another day, a phone one day behind still sees the day of the claim, although a new gift is
    // due.
    double secondsAway, dateError;
    const char *offline, *online;
  } cases[] = {{3600, 3 * day, "Free", "Claimed"}, {day, -day, "Claimed", "Free"}};
  for (const auto& one : cases) {
    SCOPED_TRACE("the phone is ahead by " + std::to_string(one.dateError) + " s");
    End(Ending::Quit, one.secondsAway);
    SetOnline(false);
    SetDateError(one.dateError);
    Start();
    OpenShop();
    EXPECT_EQ(TextOf("TakeGift"), one.offline);
    ViewManager::Instance()->Change<LobbyMainView>();
    SetOnline(true);
    Wait(15);
    EXPECT_FALSE(GameData::IsOffline());
    EXPECT_NEAR(DataManager::Instance()->ServerTime(), static_cast<double>(TimeStamp::SecondUTC()), 3);
    OpenShop();
    EXPECT_EQ(TextOf("TakeGift"), one.online);
  }
}

TEST_F(DailyGiftTest, ComesOnceADayWhateverThePhoneSaysWhileTheBackendIsDown) {
  StartPlayer();
  const auto takeWhatIsOffered = [this] {
    OpenGift();
    // Whether a gift is offered at a given start is left open; what counts is that all the
    // attempts together pay exactly one.
    if (IsShown("ClaimGift")) TapAndWait("ClaimGift", 2);
  };
  Backend().Fail("", {Fault::Refused});
  for (const double dateError : {24 * 3600.0, 0.0}) {
    SetDateError(dateError);
    Restart(60);
    takeWhatIsOffered();
  }
  Backend().Heal();
  for (int start = 0; start < 2; start++) {
    Restart(60);
    takeWhatIsOffered();
    EXPECT_EQ(User().coins, Coins + Gift);
  }
}

// The countdown and the day of the gift use the same clock, however late the answers arrive by which it is set.
TEST_F(DailyGiftTest, IsGivenAsSoonAsItIsFree) {
  // The int64_t comes first because 86340 s times 1,000,000 is far beyond 32 bits.
  clock->SetUtc(clock->Utc() + int64_t{24 * 3600 - 60} * 1'000'000);
  StartPlayer();
  OpenGift();
  Backend().latency = 3;
  TapAndWait("ClaimGift", 10);
  // Only the claim meets the slow answers. From here on the taps follow quickly, so the gift is
  // claimed about as soon as the button says it is free.
  Backend().latency = 0.04;
  ASSERT_TRUE(WaitUntil([this] { return TextOf("TakeGift") == "Free"; }, 120));
  Tap("TakeGift");
  Wait(0.2);
  Tap("ClaimGift");
  Wait(1);
  EXPECT_EQ(User().coins, Coins + 2 * Gift);
}

// The first attempts to claim the gift find no connection.
TEST_F(DailyGiftTest, LeavesTheNextDaysWhenItsClaimArrivesAfterMidnight) {
  StartPlayer();
  OpenGift();
  constexpr int64_t day = int64_t{24 * 3600} * 1'000'000;
  // Moves to two seconds before midnight UTC. At 10:00:00 the remainder is 36000 s, so the clock
  // advances by 86400 - 2 - 36000 = 50398 s, to 23:59:58.
  clock->Advance(day - 2'000'000 - clock->Utc() % day);
  // Three refusals push the successful claim past midnight. It must still count for the old day,
  // or the new day's gift would be lost.
  Backend().Fail("claimDailyGift", {Fault::Refused}, 3);
  TapAndWait("ClaimGift", 10);
  EXPECT_EQ(User().coins, Coins + Gift);
  EXPECT_EQ(TextOf("TakeGift"), "Free");
  Restart();
  OpenShop();
  TapAndWait("TakeGift");
  TapAndWait("ClaimGift", 2);
  for (int start = 0; start < 2; start++) {
    Restart();
    OpenShop();
    EXPECT_EQ(TextOf("TakeGift"), "Claimed");
    EXPECT_EQ(User().coins, Coins + 2 * Gift);
    // The backend's own balance is compared too, so a gift kept only on the device would be
    // noticed.
    EXPECT_EQ(Backend().Player(User().UserId)->Coins, Coins + 2 * Gift);
  }
}

TEST_F(DailyGiftTest, ALongerCountdownOfTheBackendRunsToItsEnd) {
  StartPlayer();
  DataManager::Instance()->userData->SetDailyGiftRemainingTime(2);
  TimerService::Instance()->SetUpDailyGiftTimer();
  // The timer was set up for 2 s, and the remaining time is raised afterwards. After 3 s it must
  // still be running, and after 5 s the 4 s are over.
  DataManager::Instance()->userData->SetDailyGiftRemainingTime(4);
  Wait(3);
  EXPECT_GT(DataManager::Instance()->userData->DailyGiftRemainingTime(), 0);
  Wait(2);
  EXPECT_LE(DataManager::Instance()->userData->DailyGiftRemainingTime(), 0);
}

TEST_F(DailyGiftTest, OnlyAWholeAdDoublesIt) {
  StartPlayer();
  OpenGift();
  TapAndWait("DoubleGift");
  TapAndWait("CloseAd");
  EXPECT_TRUE(IsShown("ClaimGift")) << "the tap on the ad is no tap outside the dialog";
  EXPECT_EQ(User().coins, Coins);

  // The 5.2 s let the ad run to its end, unlike the first one, which was closed early and paid
  // nothing.
  TapAndWait("DoubleGift", 5.2);
  TapAndWait("CollectAdReward", 0.2);
  EXPECT_EQ(TextOf("Doubled/Amount"), "350");
  // This tap beside the dialog comes while the amount is still rising from 350 to 700, and it must
  // not close the dialog.
  TapAt({10, 10});
  Wait(1.3);
  EXPECT_TRUE(IsShown("Doubled/Amount"));
  EXPECT_EQ(TextOf("Doubled/Amount"), "700");
  Wait(5);
  EXPECT_EQ(User().coins, Coins + 2 * Gift);

  Skip(DataManager::Instance()->userData->DailyGiftRemainingTime());
  TapAndWait("TakeGift");
  EXPECT_TRUE(IsShown("ClaimGift")) << "the next day's gift has its buttons again";
}

TEST_F(DailyGiftTest, ShowsInTheLobbyWhenItsAdHasOutlastedTheShop) {
  StartPlayer();
  OpenGift();
  Tap("DoubleGift");
  DialogManager::Instance()->Hide<DailyGiftItemPreviewDialog>();  // closed with the back key before the ad is shown
  ViewManager::Instance()->Change<LobbyMainView>();
  ASSERT_TRUE(WaitFor("CollectAdReward", 10));
  TapAndWait("CollectAdReward", 6);
  EXPECT_EQ(User().coins, Coins + 2 * Gift);
  // 1 700 is the starting 1000 coins plus twice 350, so the lobby's label has to follow a gift
  // that was begun in the shop.
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "1 700");
}

TEST_F(DailyGiftTest, WaitsForTheNetwork) {
  StartPlayer();
  OpenGift();
  SetOnline(false);
  TapAndWait("ClaimGift");
  EXPECT_TRUE(IsShown("NO INTERNET"));
  // The first notice has to be closed, or the second check would find it again and prove nothing.
  TapAndWait("Ok");
  TapAndWait("TakeGift");
  TapAndWait("DoubleGift");
  EXPECT_TRUE(IsShown("NO INTERNET")) << "before the ad";
  EXPECT_EQ(User().coins, Coins);
  EXPECT_EQ(TextOf("TakeGift"), "Free");
}

TEST_F(DailyGiftTest, IsNotLostWithTheNetworkOnceTheAdForItHasBeenWatched) {
  StartPlayer();
  OpenGift();
  TapAndWait("DoubleGift", 5.2);
  SetOnline(false);
  TapAndWait("CollectAdReward", 8);
  EXPECT_EQ(User().coins, Coins + 2 * Gift);
  SetOnline(true);
  // There is no wait after the network returns, so the game dies at once and the doubled gift must
  // already be saved.
  Kill();
  OpenShop();
  EXPECT_EQ(User().coins, Coins + 2 * Gift);
  EXPECT_EQ(TextOf("TakeGift"), "Claimed");
}

}  // namespace
}  // namespace ludo
