/*
 * Plays the configured tutorial to its end in several A/B variants: with wild taps, with kills
 * between the steps, and with the match declined. A Script holds the values of one variant, which
 * the fixture sets before the first start. The TutorialPlayer taps until a condition holds, and
 * the tests interrupt it at chosen points. ExpectPassed closes a run with the total of coins and
 * one more restart, after which no tutorial may be active and nothing may be paid again.
 */
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/prefs/preference_manager.h"
#include "support/game_stage.h"
#include "support/tutorial_player.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// The coins that a new player has, gets for the tutorial match, and gets with the first city.
constexpr int CoinsAtFirst = 1000, TutorialCoins = 1000, FirstCityCoins = 500;

struct Script {
  const char* name;
  int skipTutorial;
  bool hasBlocker;
};

class TutorialScriptTest : public GameStage, public testing::WithParamInterface<Script> {
 protected:
  // The values must be set before the start, which reads them.
  TutorialScriptTest() {
    SetAbValues({{"skipTutorial", GetParam().skipTutorial}, {"hasZumvekModeBlocker", GetParam().hasBlocker}});
    StartTheVariant();
  }
  // Long frames save time, but the remote values would come too late for the loading screen.
  void StartTheVariant() {
    clock->SetFrameMicros(20'000);
    Start();
    clock->SetFrameMicros(200'000);
    // The two flags add up to the variant's number: 0 sets neither, 1 sets one of them, 2 sets
    // both. This also shows that the remote values arrived in time.
    EXPECT_EQ(Config().IsSkipTutorial + Config().IsAutomaticDice, GetParam().skipTutorial);
    EXPECT_EQ(Config().HasZumvekModeBlocker, GetParam().hasBlocker);
  }
  // Starts through StartTheVariant, so that the loading screen gets its short frames again and the
  // variant is checked anew.
  void KillAndStart() {
    End(Ending::Killed);
    StartTheVariant();
  }
  // Covers the tests of the derived fixtures too, so their bodies needn't check the errors.
  void TearDown() override { EXPECT_EQ(errors, std::vector<std::string>{}); }

  bool PlayToTheResult() {
    return player.PlayUntil([&] { return IsShown("GameFinishDialog/Container"); });
  }
  // Replaces the training match, which journey_test.cpp plays.
  void WinAMatch() { ComeBackFromMatch({.coins = 10, .exp = 20}); }
  // Expects the total and the three keys, then restarts to show that both the coins and the end of
  // the tutorial were stored. Being able to reach the mode selection proves that nothing holds the
  // player back.
  void ExpectPassed(int coins) {
    EXPECT_EQ(User().coins, coins);
    EXPECT_EQ(CountOf(GameLobbyController::BlueKeyId), 3);
    KillAndStart();
    EXPECT_FALSE(TutorialManager::Instance()->IsTutorialActive());
    EXPECT_EQ(User().coins, coins);
    EXPECT_TRUE(player.PlayUntil([&] { return IsShown("SelectModeView/Start"); }));
  }

  TutorialPlayer player{*this};
};

TEST_P(TutorialScriptTest, PlaysEveryStepForSomebodyWhoTapsWildly) {
  player.wildTaps = 4;
  ASSERT_TRUE(PlayToTheResult());
  EXPECT_EQ(User().coins, CoinsAtFirst + TutorialCoins);
  EXPECT_EQ(User().gems, 20) << "nothing was rolled again";
  // What follows the result depends on the script: the lobby, or the dialog for name and picture.
  ASSERT_TRUE(player.PlayUntil([&] { return IsInLobby() || IsShown("UserInfoDialog/Container"); }));
  WinAMatch();
  ASSERT_TRUE(player.PlayToTheEnd());
  // 1000 + 1000 + 10 + 500 = 2510 coins.
  ExpectPassed(CoinsAtFirst + TutorialCoins + 10 + FirstCityCoins);
}

TEST_P(TutorialScriptTest, GoesOnAfterAKillInAnyStepAndPaysOnce) {
  // A copy, so the loop doesn't depend on the configuration object staying the same through its
  // many restarts.
  const DataList<TutorialStepData> steps = Config().tutorialData->steps;
  for (const auto& step : steps) {
    SCOPED_TRACE(step->stepName);
    // A kill during the match always starts it again from the beginning. So for the other scripts, a few of these steps are enough.
    const bool isInsideMatch = step->order > 1 && step->order < std::ssize(steps) - 4;
    // The variant with 2 is killed in each step of the match, the others where the order is a
    // multiple of 6.
    if (isInsideMatch && GetParam().skipTutorial != 2 && step->order % 6 != 0) continue;
    if (step->stepName == "unlockCity") {
      // Waits for the step before to be completed, which puts the kill at the end of the match,
      // while the prize is being handled.
      ASSERT_TRUE(player.PlayUntil([&] { return PreferenceManager::GetTutorialCompletedStepOrder() == step->order - 1; }));
      KillAndStart();  // between the winning move and its prize, or behind both
      ASSERT_TRUE(player.PlayUntil([&] { return IsInLobby() || IsShown("GameFinishDialog/Container"); }));
      KillAndStart();
      ASSERT_TRUE(IsInLobby());
      // Two kills around the result must still leave exactly one prize: 1000 + 1000.
      EXPECT_EQ(User().coins, CoinsAtFirst + TutorialCoins);
      WinAMatch();
    }
    // The player may already be past the step after a restart, so a higher order counts as well.
    ASSERT_TRUE(player.PlayUntil([&] { return PreferenceManager::GetTutorialReachedStepOrder() >= step->order; }));
    Frames(2);  // the database has written
    KillAndStart();
  }
  ASSERT_TRUE(player.PlayToTheEnd());
  ExpectPassed(CoinsAtFirst + TutorialCoins + 10 + FirstCityCoins);
}

INSTANTIATE_TEST_SUITE_P(All, TutorialScriptTest,
                         testing::Values(Script{"ShortD", 2, true}, Script{"E", 1, true}, Script{"A", 0, true}, Script{"C", 0, false}),
                         [](const auto& info) { return info.param.name; });

// A class of its own, because a parameterized suite runs each of its tests with all of its
// scripts, and this test needs a different choice.
class FirstFeeTest : public TutorialScriptTest {};

TEST_P(FirstFeeTest, TheMatchAfterTheTutorialCostsWhatItsButtonSays) {
  ASSERT_TRUE(player.PlayUntil([&] { return IsShown("UserInfoDialog/Container"); }));
  EXPECT_EQ(TextOf("UserInfoDialog/Select"), "Play\nEntry Fee : 100");
  Tap("UserInfoDialog/Select");
  // The coins fall below 2000 at the moment the entry fee is taken.
  ASSERT_TRUE(WaitUntil([] { return User().coins < CoinsAtFirst + TutorialCoins; }, 60, "the next match"));
  KillAndStart();
  // The kill during the match neither returns the fee nor takes it twice: 2000 - 100 = 1900.
  EXPECT_EQ(User().coins, CoinsAtFirst + TutorialCoins - 100);
}

INSTANTIATE_TEST_SUITE_P(All, FirstFeeTest, testing::Values(Script{"C", 0, false}), [](const auto& info) { return info.param.name; });

class DeclinedTutorialTest : public TutorialScriptTest {};

TEST_P(DeclinedTutorialTest, LeavesTheMatchOutAndStillOpensTheFirstCity) {
  player.declines = true;
  ASSERT_TRUE(player.PlayUntil([&] { return IsShown("QuestionDialog/No"); }));
  KillAndStart();  // the game must ask again
  ASSERT_TRUE(player.PlayUntil([&] { return IsShown("SelectModeView/Start"); }));
  KillAndStart();
  ASSERT_TRUE(IsInLobby());
  WinAMatch();
  ASSERT_TRUE(player.PlayToTheEnd());
  // Declining forgoes the tutorial's coins, so the total is 1000 + 10 + 500 = 1510.
  ExpectPassed(CoinsAtFirst + 10 + FirstCityCoins);
}

// The variants with 0 begin with the tutorial match and so have no question to decline.
INSTANTIATE_TEST_SUITE_P(All, DeclinedTutorialTest, testing::Values(Script{"ShortD", 2, true}, Script{"E", 1, true}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace ludo
