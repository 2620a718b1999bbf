/*
 * Checks how the values of A/B tests reach the game's settings, either from a file in the data
 * folder or from a remote configuration fetched while loading. Settings are taken over at a start,
 * so each change of a value is followed by a new run. The second test sends one player through six
 * runs in a row, and the order of these runs matters, because being enrolled in one decides what
 * the later ones show.
 */
#include "data/models/config_document.h"
#include "data/records/config_data.h"
#include "platform/outside/cloud.h"
#include "platform/storage/files.h"
#include "support/game_stage.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

using ABTestsTest = GameStage;

TEST_F(ABTestsTest, EachCanBeTriedFromTheFileInTheDataFolder) {
  auto settings = [] {
    const ConfigData& config = Config();
    std::string text = config.GetDefaultGameModeName() + ", " + config.leaderboardVariant + ", ";
    for (const auto& mode : config.playerModesData)
      if (mode->isDefault) text += mode->displayName + ", ";
    // Each flag adds one letter in this order. The default "nynyyyy" thus means no simple board, a
    // blocker, no big shift, and yes to the other four.
    for (const bool flag : {config.useSimpleBoard, config.HasZumvekModeBlocker, config.preDeployedTokenBigShift, config.hasBotPersonality,
                            config.IsGameLooping, config.IsSkipTutorial, config.isBannerOnTop})
      text += flag ? "y" : "n";
    return text + ", " + std::to_string(DataManager::Instance()->CountDownTime);
  };
  StartInLobby();
  EXPECT_EQ(settings(), "Quick, Default, 1 VS 1, nynyyyy, 12");
  // The default is read instead of assumed; the test then sets the opposite and expects a change.
  const bool hadPreDeployedTokens = Config().hasPreDeployedTokens;
  // The numbers 0 are there on purpose: a flag may be given as a number as well as a boolean, and
  // both end up as "n".
  std::map<std::string, Scalar> values = {{"defaultGameMode", "Zumvek"},
                                          {"defaultPlayerMode", "4 Players"},
                                          {"isSimpleBoard", true},
                                          {"hasZumvekModeBlocker", false},
                                          {"preDeployedTokens", !hadPreDeployedTokens},
                                          {"predeployedTokenPositions", true},
                                          {"botPersonality", false},
                                          {"gameLooping", 0},
                                          {"skipTutorial", 0},
                                          {"leaderboardVariant", "Short"},
                                          {"countDownTimer", 5},
                                          {"bannerAdsPosition", false}};
  SetAbValues(values);
  Restart();
  EXPECT_EQ(settings(), "Zumvek, Short, 4 Players, ynynnnn, 5");
  EXPECT_NE(Config().hasPreDeployedTokens, hadPreDeployedTokens);
  // The values still contain defaultGameMode with Zumvek, so this shows that gameMode takes
  // precedence.
  values["gameMode"] = "Classic";
  SetAbValues(values);
  Restart();
  EXPECT_EQ(Config().GetDefaultGameModeName(), "Classic");
  EXPECT_EQ(errors, std::vector<std::string>());

  // A file that can't be parsed costs one error, and the built-in values apply again, 12 seconds
  // instead of 5.
  ReplaceFile(Folder() / LocalRemoteConfig::FileName, "{");
  Restart();
  EXPECT_EQ(DataManager::Instance()->CountDownTime, 12);
  EXPECT_EQ(errors.size(), 1U);
}

TEST_F(ABTestsTest, APlayerIsEnrolledWhileLoadingAndStaysAsLongAsTheTestIsListed) {
  // On lists the test as running, Off lists it as stopped, and Gone removes it from the
  // configuration.
  enum class Switch { On, Off, Gone };
  using Fetch = RemoteConfig::FetchStatus;
  const struct {
    const char* what;
    Switch backend;
    Fetch fetch;
    double fetchSeconds;
    size_t activations;
    int countDown;
  } runs[] = {{"not running", Switch::Off, Fetch::Success, 0, 0, 12},     {"nothing fetched", Switch::On, Fetch::Failure, 0, 0, 12},
              {"fetched too late", Switch::On, Fetch::Success, 2, 0, 12}, {"enrolled", Switch::On, Fetch::Success, 0, 1, 7},
              {"still in it", Switch::Off, Fetch::Success, 2, 0, 7},      {"no longer listed", Switch::Gone, Fetch::Success, 0, 0, 12}};
  // The player is prepared once, outside the loop, so that the enrolment of the fourth run is
  // still stored in the fifth.
  Prepare({});
  for (const auto& run : runs) {
    SCOPED_TRACE(run.what);
    const auto config = ReadConfigDocument();
    auto& tests = config->ConfigModel->ABtestConfig.Edit();
    // Other tests are removed too, so that the countdown's is the only one that can enrol the
    // player.
    std::erase_if(tests, [&](const auto& test) { return test->ABTestKey != "ABTestForCountDown" || run.backend == Switch::Gone; });
    for (const auto& test : tests) test->ABTestValue = run.backend == Switch::On;
    UseBackend(std::make_shared<TestBackend>(*config));
    const auto remote = std::make_shared<LocalRemoteConfig>();
    remote->answer = run.fetch;
    remote->answerSeconds = run.fetchSeconds;
    remote->remoteValues["countDownTimer"] = 7;
    Outside<RemoteConfig>::Use(remote);
    Start();
    // A fetch that takes 2 seconds has answered by now. It is reported as a success, yet it must
    // not change the countdown of a run that went on without it.
    Wait(run.fetchSeconds);
    EXPECT_EQ(SentEvents("ABtest_inited").at(0)["fetch_succeed"], run.fetch == Fetch::Success ? "True" : "False");
    EXPECT_EQ(SentEvents("ABTest_for_count_down_timer").size(), run.activations);
    EXPECT_EQ(DataManager::Instance()->CountDownTime, run.countDown);
    End(Ending::Quit);
  }
}

}  // namespace
}  // namespace ludo
