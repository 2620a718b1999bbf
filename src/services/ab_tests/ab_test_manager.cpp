/*
 * Enrols the player in A/B tests and applies their values to the game. InitABTests lists the
 * tests, each with a key, a default and a handler. Once the remote fetch has ended, well or badly,
 * and the configuration is there, StartABTests goes through the list. For an enrolled player it
 * calls the handlers, which read their value through the getters and pass it to the configuration
 * or to DataManager. The getters decide between the default and the remote value.
 */
#include "services/ab_tests/ab_test_manager.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "platform/outside/cloud.h"
#include "services/analytics/analytic_events.h"
#include "services/cloud/ab_test_service.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// Chooses the tutorial script again, in case the game has already chosen it by the default values while it was loading.
void ChooseTutorialAgain() {
  DataManager& data = *DataManager::Instance();
  // Once the loading scene is over the script is left alone, and without tutorialData there is
  // nothing to choose from.
  if (data.configData->tutorialData && !data.IsLoadingSceneCompleted) data.SetTutorialFile();
}

ConfigData& TestedConfig() { return *DataManager::Instance()->configData; }

// Needs the player's record to be loaded. If the configuration doesn't have the player's mode, the
// event still goes out, with an empty name.
AnalyticsParameterData GameModeParameter() {
  const DataManager& data = *DataManager::Instance();
  const auto mode = data.GetGameModeData(data.userData->gameModeId);
  return {AnalyticEvents::ParametrType::GameMode, mode ? mode->displayName : ""};
}

}  // namespace

void ABTestManager::InitABTests() {
  using Self = ABTestManager;
  auto add = [this](const char* name, const char* event, const char* key, Scalar value, void (Self::*handler)(const std::string&)) {
    // The default is copied into the test first and moved into the defaults after that; the other
    // order would leave the test with an emptied value. The bound handler keeps a pointer to this
    // manager, which must therefore outlive the list.
    ABTests.push_back({name, event, {{key, std::bind_front(handler, this), value}}});
    defaults[key] = std::move(value);
  };
  // A second call thus doesn't list the tests twice. The defaults need no clearing, as each key
  // overwrites its own entry.
  ABTests.clear();
  // The first text is the key of the stored enrolment, so renaming a test loses the players
  // already in it. The default must have the type that the handler reads: a text, a flag or a
  // whole number.
  add("ABTestForGameModeStarted", "ABtest_for_game_mode_started", DefaultGameModeKey, "Quick", &Self::SetABTestDataForGameMode);
  add("ABTestForPlayerModes", "ABtest_for_player_mode_zumvek_blocker", DefaultPlayerModeKey, "1 VS 1", &Self::SetABTestDataForPlayerMode);
  add("ABTestSimpleBoard", "ABtest_for_simple_board_started", IsSimpleBoardKey, false, &Self::SetABTestDataForSimpleBoard);
  add("ABTestForZumvekModeBlocker", "ABtest_for_zumvek_blocker", HasZumvekModeBlockerKey, true, &Self::SetABTestDataForZumvekModeBlocker);
  add("ABTestForPreDeployedTokens", "ABtest_for_pre_deployed_tokens_started", HasPreDeployedTokensKey, true,
      &Self::SetABTestDataPreDeployedTokens);
  add("ABTestForPreDeployedTokenPositions", "ABtest_for_predeployed_token_positions", PreDeployedTokenPositionsKey, false,
      &Self::SetABTestDataPreDeployedTokenPositions);
  add("ABTestForBotPersonalities", "ABtest_for_botPersonality_started", HasBotPersonalityKey, true, &Self::SetABTestDataBotPersonality);
  add("ABTestForGameLooping", "ABtest_for_game_looping", GameLoopingKey, 1, &Self::SetABTestDataForGameLoop);
  add("ABTestForSkipTutorial", "ABtest_for_skip_tutorial", SkipTutorialKey, 2, &Self::SetABTestDataForSkipTutorial);
  add("ABTestForAllGameModes", "ABTest_for_all_game_modes", GameModeKey, "Classic", &Self::SetABTestGameMode);
  add("ABTestForLeaderboardVariant", "ABtest_for_leaderboard_variant_started", LeaderboardVariantKey, "Default",
      &Self::SetABTestDataLeaderboardVariant);
  add("ABTestForCountDown", "ABTest_for_count_down_timer", ABTestForCountDownKey, 12, &Self::SetABTestCountDownTime);
  add("ABTestForBannerAdsPosition", "ABtest_for_banner_ads_position_started", BannerAdsPositionKey, true,
      &Self::SetABTestBannerAdsPosition);
}

// --- values ---

bool ABTestManager::ShouldUseDefaultValue(const std::string& key) const {
  // Finds the test that owns the key, since the switch and the enrolment belong to the test and
  // not to the value.
  const auto test = std::ranges::find_if(ABTests, [&](const ABTestInfo& one) {
    return std::ranges::count(one.RemoteConfigParams, key, &RemoteConfigParamInfo::RemoteConfigKey);
  });
  // A key that belongs to no test uses its default. An enrolled player keeps the remote value
  // after the switch goes off: the first check is then false, but the second is true, so the
  // result is false.
  return test == ABTests.end() || !(test->IsEnabledFromBackend() || test->HasAlreadyBeenIncludedInABTest());
}

// Gives the default if it applies now, or null if the getter has to ask the service. An unknown
// key throws even when a remote value might exist, so each key has to be registered in InitABTests
// first.
const Scalar* ABTestManager::DefaultInForce(const std::string& key) const {
  const Scalar* value = defaults.Find(key);
  if (!value) throw MissingKeyError("No A/B test has the key " + key);
  return !remoteConfigFetchCompleted || ShouldUseDefaultValue(key) ? value : nullptr;
}

std::string ABTestManager::GetStringValue(const std::string& key) const {
  const Scalar* value = DefaultInForce(key);
  return value ? value->AsText().value_or("") : ABTestService::Instance()->GetString(key);
}

bool ABTestManager::GetBoolValue(const std::string& key) const {
  const Scalar* value = DefaultInForce(key);
  return value ? value->AsFlag() : ABTestService::Instance()->GetBool(key);
}

int64_t ABTestManager::GetLongValue(const std::string& key) const {
  const Scalar* value = DefaultInForce(key);
  return value ? value->AsInteger() : ABTestService::Instance()->GetLong(key);
}

// --- enrolment ---

void ABTestManager::OnABTestServiceInit() {
  // A failed fetch is followed up too. It enrols nobody, but players who are already enrolled
  // still need their handlers to run.
  ABTestService& service = *ABTestService::Instance();
  service.onRemoteConfigFetchSuccess.Add({this, [this] { StartABTestsIfConfigDataInited(true); }});
  service.onRemoteConfigFetchFail.Add({this, [this] { StartABTestsIfConfigDataInited(false); }});
}

void ABTestManager::OnDataFetched() {
  // Must come before the event, because the tests waiting for it read the switches as soon as they
  // start.
  SwitchOnTrials();
  onFetch.Raise();
}

// A developer can try out remote values on their own device. The backend doesn't have the tests of these values switched on, so this
// function switches them on.
void ABTestManager::SwitchOnTrials() {
  // One value on trial is enough to switch on its whole test. A test that the configuration
  // doesn't list has no switch to set, so it stays off.
  for (const ABTestInfo& test : ABTests)
    for (const RemoteConfigParamInfo& parameter : test.RemoteConfigParams)
      if (auto backendSwitch = test.ABTestConfigData(); backendSwitch && Outside<RemoteConfig>::Get().IsOnTrial(parameter.RemoteConfigKey))
        backendSwitch->ABTestValue = true;
}

void ABTestManager::StartABTestsIfConfigDataInited(bool fetchSuccess) {
  // Set before any test starts, and after a failed fetch as well. Otherwise the getters would give
  // the handlers the defaults, even for enrolled players.
  remoteConfigFetchCompleted = true;
  if (DataManager::Instance()->ConfigDataInited)
    StartABTests(fetchSuccess);
  else
    onFetch.Add({this, [this, fetchSuccess] { StartABTests(fetchSuccess); }});
}

void ABTestManager::StartABTests(bool fetchSucceed) {
  SendABTestInited(fetchSucceed);
  // The tests run in the order of the list, so where two handlers set the same thing, the later
  // test has the last word.
  for (const ABTestInfo& test : ABTests) StartABTestFor(fetchSucceed, test, DataManager::Instance()->IsLoadingSceneCompleted);
}

void ABTestManager::StartABTestFor(bool fetchSucceed, const ABTestInfo& aBTestInfo, bool isLoadingSceneCompleted) {
  // New players join only while the game is still loading, so that it doesn't change under them
  // later. If the fetch succeeds after loading, a new player falls through to the return and no
  // handler runs, while an enrolled player still gets the values.
  if (fetchSucceed && !isLoadingSceneCompleted && aBTestInfo.ShouldBeIncludedInABTest()) {
    SendABTestStart(aBTestInfo.ActivationEvent);
    // From the next start on, this entry makes ShouldBeIncludedInABTest false, so the activation
    // event isn't sent again.
    CacheService::SaveABTestStartInfo(aBTestInfo.ABTestName, aBTestInfo.IsEnabledFromBackend());
  } else if (!aBTestInfo.HasAlreadyBeenIncludedInABTest()) {
    return;
  }
  // Runs at each start and not just at enrolment, because the enrolment is what gets saved here,
  // not the values.
  for (const RemoteConfigParamInfo& parameter : aBTestInfo.RemoteConfigParams)
    if (parameter.Handler) parameter.Handler(parameter.RemoteConfigKey);
}

void ABTestManager::SendABTestInited(bool fetchSucceed) {
  AnalyticEvents::SendEvent(AnalyticEvents::ABTestInited,
                            {GameModeParameter(), {AnalyticEvents::ParametrType::FetchSucceed, fetchSucceed}});
}

void ABTestManager::SendABTestStart(const std::string& eventName) { AnalyticEvents::SendEvent(eventName, {GameModeParameter()}); }

// --- what each test changes ---

void ABTestManager::SetABTestDataForGameMode(const std::string& key) { DataManager::Instance()->SetDefaultGameMode(GetStringValue(key)); }
void ABTestManager::SetABTestDataForPlayerMode(const std::string& key) {
  DataManager::Instance()->SetDefaultPlayerMode(GetStringValue(key));
}
void ABTestManager::SetABTestDataForSimpleBoard(const std::string& key) { TestedConfig().useSimpleBoard = GetBoolValue(key); }
void ABTestManager::SetABTestDataForZumvekModeBlocker(const std::string& key) {
  // The value has to be in place first, since the script is then chosen again with it.
  TestedConfig().HasZumvekModeBlocker = GetBoolValue(key);
  ChooseTutorialAgain();
}
void ABTestManager::SetABTestDataPreDeployedTokens(const std::string& key) { TestedConfig().hasPreDeployedTokens = GetBoolValue(key); }
void ABTestManager::SetABTestDataPreDeployedTokenPositions(const std::string& key) {
  TestedConfig().preDeployedTokenBigShift = GetBoolValue(key);
}
void ABTestManager::SetABTestDataBotPersonality(const std::string& key) { TestedConfig().hasBotPersonality = GetBoolValue(key); }
void ABTestManager::SetABTestDataForGameLoop(const std::string& key) { DataManager::Instance()->SetGameLoop(GetLongValue(key)); }
void ABTestManager::SetABTestDataForSkipTutorial(const std::string& key) {
  // The running script was chosen for the present variant, so the variant can't change now.
  if (DataManager::Instance()->IsLoadingSceneCompleted && TutorialManager::Instance()->IsTutorialActive()) return;
  // Before loading is over, the script can still follow the new variant, so it is chosen again
  // right after the change.
  DataManager::Instance()->SetSkipTutorial(GetLongValue(key));
  ChooseTutorialAgain();
}
// Sets the same default mode as SetABTestDataForGameMode. For a player in both tests this one
// prevails, as its test is listed later.
void ABTestManager::SetABTestGameMode(const std::string& key) { DataManager::Instance()->SetDefaultGameMode(GetStringValue(key)); }
void ABTestManager::SetABTestDataLeaderboardVariant(const std::string& key) { TestedConfig().leaderboardVariant = GetStringValue(key); }
void ABTestManager::SetABTestCountDownTime(const std::string& key) { DataManager::Instance()->SetABTestCountDownTime(GetLongValue(key)); }
void ABTestManager::SetABTestBannerAdsPosition(const std::string& key) { TestedConfig().isBannerOnTop = GetBoolValue(key); }

}  // namespace ludo
