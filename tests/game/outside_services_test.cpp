/*
 * Runs the app's analytics, error reporting, remote values and attribution against local fakes,
 * and checks what reaches those fakes and when. The fixture installs the fakes, and a test then
 * sets their answers, calls the services and runs frames, because answers arrive only as frames
 * pass. Several services wait for one shared gate, CloudCoreService, so the tests look at the
 * state both before and after it opens.
 */
#include <gtest/gtest.h>

#include "data/data_manager.h"
#include "data/game_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/engine.h"
#include "platform/outside/analytics.h"
#include "platform/outside/attribution.h"
#include "platform/outside/cloud.h"
#include "platform/outside/error_monitor.h"
#include "services/analytics/analytic_events.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/mmp_service.h"
#include "services/cloud/ab_test_service.h"
#include "services/cloud/cloud_core_service.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {
namespace {

using Statuses = OrderedMap<std::string, bool>;

// One app life with outside services whose answers the test sets.
class OutsideServicesTest : public testing::Test {
 protected:
  OutsideServicesTest() {
    // Members are initialised before this body runs, so the fakes already exist. They are
    // installed before a test makes its first call to a service.
    Outside<Analytics>::Use(analytics);
    Outside<CloudRuntime>::Use(runtime);
    Outside<RemoteConfig>::Use(remote);
    Outside<ErrorMonitor>::Use(monitor);
    Outside<CrashLog>::Use(crashes);
    Outside<Attribution>::Use(attribution);
  }
  void Seconds(double seconds) {
    // A frame of 15'625 microseconds is 1/64 of a second. A part of a frame counts as a whole one:
    // 0.1 s is 6.4 frames, so 7 run.
    for (int i = 0; i < seconds * 64; i++) engine.RunFrame();
  }
  std::vector<std::string> EventNames() const {
    std::vector<std::string> names;
    for (auto& event : analytics->events) names.push_back(event.name);
    return names;
  }

  // Declared first, so the engine is destroyed after the members below.
  Engine engine{std::make_shared<VirtualClock>(15'625)};
  std::shared_ptr<LocalAnalytics> analytics = std::make_shared<LocalAnalytics>();
  std::shared_ptr<LocalCloudRuntime> runtime = std::make_shared<LocalCloudRuntime>();
  std::shared_ptr<LocalRemoteConfig> remote = std::make_shared<LocalRemoteConfig>();
  std::shared_ptr<LocalErrorMonitor> monitor = std::make_shared<LocalErrorMonitor>();
  std::shared_ptr<LocalCrashLog> crashes = std::make_shared<LocalCrashLog>();
  std::shared_ptr<LocalAttribution> attribution = std::make_shared<LocalAttribution>();
  const UserMainProperties ann{"7", "3", "Ann"};
};

TEST_F(OutsideServicesTest, TheGateOpensOnceAndKeepsItsVisitors) {
  std::string calls;
  const auto note = [&calls](char c) { return [&calls, c] { calls += c; }; };
  CloudCoreService* cloud = CloudCoreService::Instance();
  runtime->answer = CloudRuntime::Status::OutOfDate;
  // The first callback is for success, the second for failure. After a failure the success
  // callbacks stay queued, so 'a' and 'b' still run when a later check succeeds.
  cloud->Init(note('a'), note('x'));
  cloud->Init(note('b'), note('y'));
  cloud->OnInit.Add({this, note('c')});
  EXPECT_EQ(calls, "");
  Seconds(0.1);
  EXPECT_EQ(calls, "xy");
  EXPECT_EQ(cloud->InitState(), EInitState::Failed);

  runtime->answer = CloudRuntime::Status::Available;
  {
    // A callback isn't called when its owner has been destroyed.
    SceneObject& visitor = SceneObject::New("Visitor");
    // This call starts a second check. It succeeds, so 'z' isn't called, and '!' is skipped
    // because its owner is gone.
    cloud->Init({&visitor, note('!')}, note('z'));
    visitor.DestroyNow();
  }
  Seconds(0.1);
  EXPECT_EQ(calls, "xyabc");
  cloud->Init(note('d'), note('w'));
  // No frame has run since the call: once the gate is open, Init calls back at once.
  EXPECT_EQ(calls, "xyabcd");
  // The first two calls shared one check, the third made another, and the last needed none.
  EXPECT_EQ(runtime->checks, 2);
}

TEST_F(OutsideServicesTest, TheFetchOfRemoteValuesAlwaysEnds) {
  struct Broken : LocalRemoteConfig {
    // This isn't a coroutine, so the exception leaves the call itself and not the task that it
    // would have returned.
    Task<> SetDefaults(OrderedMap<std::string, Scalar>) override { throw DataError("no defaults"); }
  };
  using FetchStatus = RemoteConfig::FetchStatus;
  const OrderedMap<std::string, Scalar> defaults = {{"mode", "1 VS 1"}, {"time", 12}, {"loop", true}};
  for (const char* way : {"fetched", "nothing fetched", "runtime missing", "broken"}) {
    SCOPED_TRACE(way);
    const bool succeeds = way == std::string("fetched");
    remote = way == std::string("broken") ? std::make_shared<Broken>() : std::make_shared<LocalRemoteConfig>();
    remote->answer = succeeds ? FetchStatus::Success : FetchStatus::Failure;
    remote->remoteValues = {{"time", "20"}, {"loop", "false"}};
    // The loop has replaced the fake, so the new one must be installed again.
    Outside<RemoteConfig>::Use(remote);
    runtime->answer = way == std::string("runtime missing") ? CloudRuntime::Status::Missing : CloudRuntime::Status::Available;
    // An open gate would not ask the runtime again, and the round with the missing runtime would
    // then test nothing.
    if (CloudCoreService* cloud = CloudCoreService::InstanceIfAny()) cloud->Object().DestroyNow();

    std::string raised;
    ABTestService* service = ABTestService::Instance();
    service->Init(defaults, 20);
    // Adding the handlers after Init is early enough, because no result comes before the next
    // frame.
    service->onRemoteConfigFetchSuccess.Add({this, [&raised] { raised += "success"; }});
    service->onRemoteConfigFetchFail.Add({this, [&raised] { raised += "fail"; }});
    EXPECT_FALSE(service->InitEnded());
    Seconds(0.2);
    EXPECT_TRUE(service->InitEnded());
    EXPECT_EQ(raised, succeeds ? "success" : "fail");
    if (succeeds) {
      // Init takes seconds, the fake records milliseconds.
      EXPECT_EQ(remote->fetchTimeout, 20'000);
      // Nothing remote was set for "mode", so its default holds. The other two defaults, 12 and
      // true, give way to remote texts that are read as a number and as a flag.
      EXPECT_EQ(service->GetString("mode"), "1 VS 1");
      EXPECT_EQ(service->GetLong("time"), 20);
      EXPECT_FALSE(service->GetBool("loop"));
    }
    // The next round needs a new service whose Init has not ended yet.
    service->Object().DestroyNow();
  }
}

TEST_F(OutsideServicesTest, EventsWaitForTheGateAndForTheSwitch) {
  // Events sent before the first Init, or while the switch is off, are dropped. Those sent after
  // it is turned on wait in order until the gate opens.
  AnalyticEvents::SendEvent("too early");
  AnalyticsService::Instance()->Init({}, ann);
  AnalyticEvents::SendEvent("switched off");
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, ann);
  AnalyticEvents::SendEvent("first", {{"flag", true}, {"share", 0.5F}, {"none", MaybeText()}});
  AnalyticEvents::SendEvent("second");
  EXPECT_TRUE(analytics->events.empty());
  Seconds(0.1);
  EXPECT_EQ(EventNames(), (std::vector<std::string>{"first", "second"}));
  EXPECT_EQ(analytics->userId, "7");
  EXPECT_EQ(analytics->userProperties.Get("level"), "3");
  const LocalAnalytics::Event& first = analytics->events[0];
  EXPECT_EQ(first["flag"] + "," + first["share"] + "," + first["none"], "True,0.5,");
  // The caller didn't pass FPS; it is added to the event in second place.
  EXPECT_EQ(first.parameters[1].first, "FPS");

  AnalyticsService::Instance()->Init({}, {"8", "4", "Bo"});
  // The gate is open by now, so new user data arrives without a frame.
  EXPECT_EQ(analytics->userId, "8");
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", false}}, ann);
  AnalyticEvents::SendEvent("switched off again");
  EXPECT_EQ(analytics->events.size(), 2U);
  EXPECT_FALSE(analytics->isCollecting);
}

TEST_F(OutsideServicesTest, ASwitchTurnedOffBeforeTheGateOpensStaysOff) {
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, ann);
  // The last setting before the opening counts, not the first.
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", false}}, ann);
  Seconds(0.1);
  EXPECT_FALSE(analytics->isCollecting);
}

TEST_F(OutsideServicesTest, ErrorsReachTheServicesThatAreSwitchedOn) {
  ErrorReportingService::Notify("too early");
  ErrorReportingService::Instance()->Init({{"bugsnag_enabled", false}, {"crashlytics_enabled", true}}, ann);
  ErrorReportingService::Notify(DataError("one"));
  Seconds(0.1);
  EXPECT_EQ(crashes->exceptions, std::vector<std::string>{"one"});
  EXPECT_EQ(crashes->customKeys.Get("name"), "Ann");
  EXPECT_TRUE(monitor->reports.empty());

  // A new service starts without the old switches. The crash log stays off in this half, since the
  // next Init doesn't name it, and its count remains 1.
  ErrorReportingService::Instance()->Object().DestroyNow();
  ErrorReportingService::Instance()->Init({{"bugsnag_enabled", true}}, ann);
  ErrorReportingService::Notify(DataError("two"), ann, {{"coins", 5}}, {{"url", "a"}});
  ErrorReportingService::Notify(DataError("three"), UserMainProperties{"7", "3", "Anna"}, {}, {{"url", "b"}});
  // This overrules the switch that Init has turned on, so "four" goes nowhere.
  ErrorReportingService::Instance()->disableAllServices = true;
  ErrorReportingService::Notify(DataError("four"));
  ASSERT_EQ(monitor->reports.size(), 2U);
  EXPECT_EQ(crashes->exceptions.size(), 1U);
  const auto& [message, user, metadata] = monitor->reports[1];
  EXPECT_EQ(message + " " + user.name, "three Anna");
  // The coins passed with "two" are still there, though "three" passed none. The url has been
  // replaced.
  EXPECT_EQ(metadata, (LocalErrorMonitor::Metadata{{"user", {{"level", "3"}, {"coins", 5}}}, {"customProperties", {{"url", "b"}}}}));
}

TEST_F(OutsideServicesTest, AttributionCarriesEventsOutAndLinksIn) {
  MMPService* service = MMPService::Instance();
  std::string links;
  service->OnDeepLinkResolved.Add({this, [&links](std::string link, std::string passthrough, bool) { links += link + passthrough + ";"; }});
  service->Init({{"singular_enabled", false}}, ann);
  AnalyticEvents::SendMMPEvent("nobody hears");
  // While the switch is off, the task has already failed when the call returns.
  EXPECT_TRUE(MMPService::CreateShortenedLink("https://l/", "Ann", "7").IsFaulted());
  EXPECT_TRUE(attribution->reports.empty());

  service->Init({{"singular_enabled", true}}, ann);
  AnalyticEvents::SendMMPEvent("tutorial_Complete");
  EXPECT_EQ(attribution->reports, (std::vector<std::string>{"start", "event tutorial_Complete"}));
  // Links that are resolved before the next frame wait, and then arrive in their order.
  attribution->ResolveLink("a", "1", false);
  attribution->ResolveLink("b", "2", true);
  EXPECT_EQ(links, "");
  Task<std::string> link = MMPService::CreateShortenedLink("https://l/", "Ann", "7");
  EXPECT_FALSE(link.IsCompleted());
  Seconds(0.1);
  EXPECT_EQ(links, "a1;b2;");
  EXPECT_EQ(link.Result(), "https://l/?referrer=7&from=Ann");

  attribution->shortLinkError = "no network";
  link = MMPService::CreateShortenedLink("https://l/", "Ann", "7");
  Seconds(0.1);
  EXPECT_TRUE(link.IsFaulted());
  attribution->answerSeconds = 1000;
  link = MMPService::CreateShortenedLink("https://l/", "Ann", "7");
  // The fake would answer after 1000 seconds, but the service gives up within 20.1 and cancels the
  // task.
  Seconds(20.1);
  EXPECT_TRUE(link.IsCancelled());
}

}  // namespace
}  // namespace ludo
