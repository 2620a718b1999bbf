#include "services/analytics/analytic_events.h"

#include <gtest/gtest.h>

#include "core/util/time_stamp.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/engine.h"
#include "platform/outside/analytics.h"
#include "platform/outside/attribution.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/mmp_service.h"

namespace ludo {
namespace {

// A player whose events reach the analytics service.
class AnalyticEventsTest : public testing::Test {
 protected:
  AnalyticEventsTest() {
    Outside<Analytics>::Use(analytics);
    Outside<Attribution>::Use(attribution);
    AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, {});
    MMPService::Instance()->Init({{"singular_enabled", true}}, {});
    for (int i = 0; i < 10; i++) engine.RunFrame();
    data.userData = std::make_shared<UserData>();
  }
  const LocalAnalytics::Event& Sent() {
    AnalyticEvents::SendEvent("test");
    return analytics->events.back();
  }
  // What the game reports in the next second of play.
  std::string Milestones(double time) {
    // Earlier events are dropped, so the result holds just what this one call has reported, with a
    // space after each name. An empty string means no report.
    analytics->events.clear();
    AnalyticEvents::CheckTimerEvents(time);
    std::string names;
    for (auto& event : analytics->events) names += event.name + " ";
    return names;
  }

  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>();
  Engine engine{clock};
  DataManager& data = *DataManager::Instance();
  std::shared_ptr<LocalAnalytics> analytics = std::make_shared<LocalAnalytics>();
  std::shared_ptr<LocalAttribution> attribution = std::make_shared<LocalAttribution>();
};

TEST_F(AnalyticEventsTest, PlayerComesAfterTheCallersParameters) {
  data.userData->coins = 7;
  AnalyticEvents::SendSpendEvent("Gem", "Gem", 3, 12, AnalyticEvents::ParametersValue::Reroll, "m1", "normal");
  std::string names;
  for (auto& [name, value] : analytics->events.back().parameters) names += name + " ";
  // The names are joined in the order they were sent, so this fixes the order as well as the set:
  // the caller's parameters first, the player's balances and totals last.
  EXPECT_EQ(names,
            "KavrinR_RealR_FreeR_DeviceR FPS class type delta count source match_id connection_type game_total gameCustom_total island_max "
            "sc_total sc_balance gems_accumulated hc_balance xp_balance player_level games_finished_total gamesCustom_finished_total ");
  EXPECT_EQ(analytics->events.back()["sc_balance"], "7");
  EXPECT_EQ(analytics->events.back()["source"], "Re-roll");
}

TEST_F(AnalyticEventsTest, CustomMatchesAreCountedByKind) {
  struct Case {
    int friends, bots, finishedFriends, finishedBots;
    const char *total, *finished;
  };
  const Case cases[] = {{0, 0, 0, 0, " ", " "},
                        {3, 0, 2, 0, "friends 3", "friends 2"},
                        {0, 5, 0, 5, "bots 5", "bots 5"},
                        {3, 5, 0, 4, "friends/bots 3,5", "friends/bots 0,4"},
                        {0, 0, 0, 4, " ", " "}};
  // The totals choose the form, and the finished counts follow it. With totals 3 and 5, finished 0
  // and 4 become "friends/bots 0,4". With no custom match in the totals, four finished ones still
  // give a single space.
  for (const Case& one : cases) {
    UserData& user = *data.userData;
    user.totalMatchesWithFriendsCount = one.friends;
    user.totalMatchesWithBotsCount = one.bots;
    user.finishedMatchesWithFriendsCount = one.finishedFriends;
    user.finishedMatchesWithBotsCount = one.finishedBots;
    EXPECT_EQ(Sent()["gameCustom_total"], one.total);
    EXPECT_EQ(Sent()["gamesCustom_finished_total"], one.finished);
  }
}

TEST_F(AnalyticEventsTest, BothIslandsTravelInOneParameter) {
  EXPECT_EQ(Sent()["island_max"], R"({"island_max":0,"island_selected":0})");
  auto& rooms = data.configData->roomsData;
  rooms = {std::make_shared<RoomData>(), std::make_shared<RoomData>(), std::make_shared<RoomData>()};
  data.userData->lastUnlockedRoom = rooms[2];
  GameData::CurrentRoom() = rooms[1];
  EXPECT_EQ(Sent()["island_max"], R"({"island_max":2,"island_selected":1})");
  // This room is not in roomsData, so it has no index and is sent as -1. The unlocked room keeps
  // its index 2.
  GameData::CurrentRoom() = std::make_shared<RoomData>();
  EXPECT_EQ(Sent()["island_max"], R"({"island_max":2,"island_selected":-1})");
}

TEST_F(AnalyticEventsTest, RewardsTellTheNewBalance) {
  data.userData->gems = 12;
  RewardData gems;
  gems.rewardType = RewardType::Gem;
  gems.rewardValue = 2;
  AnalyticEvents::SendRewardEvent(gems, "Gem", AnalyticEvents::ParametersValue::DailyGift, "", "");
  const LocalAnalytics::Event& sent = analytics->events.back();
  EXPECT_EQ(sent.name, "ge_reward_earned");
  // The delta is the reward of 2, but the count is the 12 gems the player already holds, not 14.
  // The caller must therefore add the reward before it sends the event.
  EXPECT_EQ(sent["class"] + " " + sent["type"] + " " + sent["delta"] + " " + sent["count"], "Gem Gem 2 12");
}

TEST_F(AnalyticEventsTest, MilestonesAreReportedOnce) {
  auto milestones = std::make_shared<MMPEventsData>();
  milestones->FirstSessionTimeListMMP = {5, 10};
  milestones->DayZeroPlayTimeListMMP = {5, 7.5};
  milestones->DayXReached = {1, 7};
  data.configData->MMPEventsData = milestones;
  // The first launch is set to the present, so the player is on day zero until the clock moves.
  PreferenceManager::SetFirstAppLaunchTime(TimeStamp::Second());

  // The lists are in minutes and the time is in seconds: 5 is due at 300 and 7.5 at 450. At 299
  // nothing is due yet.
  EXPECT_EQ(Milestones(299), "");
  data.isFirstSession = true;
  EXPECT_EQ(Milestones(300), "first_session_Duration_5m ");
  EXPECT_EQ(attribution->reports.back(), "event first_session_Duration_5m");
  EXPECT_EQ(Milestones(301), "d0_playtime_5 ");
  EXPECT_EQ(Milestones(301), "");
  EXPECT_EQ(Milestones(451), "d0_playtime_7.5 ");
  // The clock counts in microseconds, so this is one full day of 86,400 seconds.
  clock->Advance(int64_t{86'400} * 1'000'000);
  // Without its stored mark, the milestone looks as if it had not been reported. Just the change
  // of day can hold it back now.
  PreferenceManager::Store().Delete("d0_playtime_5");  // now it is too late to report this one
  EXPECT_EQ(Milestones(452), "D1_reached ");
}

}  // namespace
}  // namespace ludo
