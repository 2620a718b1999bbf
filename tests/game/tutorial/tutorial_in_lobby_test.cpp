#include "../lobby/lobby_stage.h"
#include "core/managers/startup_service.h"
#include "data/game_data.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/animation/skeleton.h"
#include "support/probes.h"
#include "support/tutorial_player.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// The tutorial opens the first city while the lobby also has other things to present.
class TutorialInLobby : public LobbyStage {
 protected:
  TutorialInLobby() { player.declines = true; }

  void DeclineTheMatch() {
    ASSERT_TRUE(player.PlayUntil([&] { return IsShown("SelectModeView/Start"); }));
  }

  TutorialPlayer player{*this};
};

TEST_F(TutorialInLobby, TheFirstCityComesBeforeTheSecondAndEachPaysOnce) {
  Start();
  DeclineTheMatch();
  ComeBackFromMatch({.items = {{BlueKey, 5}}});
  ASSERT_TRUE(player.PlayToStep("firstCity"));
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "lagos");
  Wait(1);
  Tap("LobbyMainView/Ok");
  TapThrough();
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
  EXPECT_EQ(User().coins, 1000 + 500 + 3000);
  EXPECT_EQ(CountOf(BlueKey), 3) << "those of the first city's chest";
}

// Most players win their first match, and the city then opens at once. The match's prize doesn't fly to the counters in the lobby, but the
// city's gift does.
TEST_F(TutorialInLobby, TheGiftOfTheFirstCityFliesInAfterTheFirstMatchToo) {
  Start();
  DeclineTheMatch();
  StartMatch();
  ComeBackFromMatch({.coins = 1000});
  ASSERT_TRUE(player.PlayToStep("firstCity"));
  Wait(1);
  Tap("LobbyMainView/Ok");
  EXPECT_TRUE(WaitUntil(IsDialogOpen<RewardDistributeDialog>));
}

// The city must stay locked while the first new level is celebrated.
TEST_F(TutorialInLobby, TheFirstCityIsLockedUntilItsKeyComes) {
  Start();
  DeclineTheMatch();
  StartMatch();
  ComeBackFromMatch({.coins = 1000, .exp = 20});
  const auto expectLock = [&] {
    EXPECT_TRUE(IsShown("Lagos/Lock"));
    EXPECT_FALSE(IsShown("RoomName/Panel"));
    EXPECT_FALSE(IsShown("Lagos/Panels/Fee"));
  };
  expectLock();
  ASSERT_TRUE(WaitUntil(IsDialogOpen<LevelUpDialog>));
  expectLock();
  for (int frame = 0; IsDialogOpen<LevelUpDialog>() && frame < 3600; frame++) {
    if (frame % 20 == 0) Input::FeedPress({540, 200}), Input::FeedRelease({540, 200});
    Frames();
  }
  EXPECT_EQ(TutorialPlayer::Step(), "cityAppears") << "not even one frame shows the bare lobby";
  ASSERT_TRUE(player.PlayToStep("firstCity"));
  EXPECT_FALSE(IsShown("Lagos/Lock"));
  EXPECT_TRUE(IsShown("Lagos/Panels/Fee"));
  Wait(1);
  Tap("LobbyMainView/Ok");
  EXPECT_TRUE(IsShown("RoomName/Panel"));
}

// The backend knows that the gift was given, but the device has forgotten that it has shown the city.
TEST_F(TutorialInLobby, TheFirstCityPaysOnceThoughAFullDiskForgetsIt) {
  Start();
  DeclineTheMatch();
  SetDiskFull(true);
  for (int life = 0; life < 2; life++) {
    ComeBackFromMatch({});
    ASSERT_TRUE(player.PlayToStep("firstCity"));
    Wait(1);
    EXPECT_EQ(User().coins, 1000 + 500);
    Kill();
    EXPECT_EQ(User().coins, 1000 + 500);
  }
}

TEST_F(TutorialInLobby, AnAccountFromAnotherDeviceIsShownTheFirstCityUndisturbedAndPaidNothing) {
  StartInLobby({.level = 4, .cities = 3, .isTutorialPassed = false, .hasWon = false});
  DeclineTheMatch();
  OpenTheRace();
  ComeBackFromMatch({});
  WaitFor("JoinRace");
  EXPECT_EQ(TutorialPlayer::Step(), "");
  Press(Key::Escape);
  WaitUntil([] { return TutorialPlayer::Step() == "firstCity" || DialogManager::Instance()->IsAnyDialogOpen(); });
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  EXPECT_EQ(GameData::CurrentRoom()->roomName, "lagos");
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "dakar");
  EXPECT_EQ(User().coins, 1000);
}

// Some of these taps on Play come just when the lobby comes to rest, because the race drops its invitation.
TEST_F(TutorialInLobby, TheFirstCityWaitsForWhoeverIsOnTheWayToAMatch) {
  StartInLobby({.level = 4, .isTutorialPassed = false, .hasWon = false});
  DeclineTheMatch();
  OpenTheRace();
  for (const double delay : {0.0, 0.3, 0.5, 0.6, 0.7}) {
    SCOPED_TRACE(delay);
    ComeBackFromMatch({});
    Wait(delay);
    Tap("LobbyMainView/Play");
    ASSERT_TRUE(WaitFor("SelectModeView/Start", 3));
    EXPECT_EQ(TutorialPlayer::Step(), "");
  }
  TapAndWait("SelectModeView/Close");
  WaitFor("JoinRace");
  Press(Key::Escape);
  WaitUntil([] { return TutorialPlayer::Step() == "firstCity"; });
}

TEST_F(TutorialInLobby, WhoLeavesTheFirstMatchStillFindsTheCities) {
  Start();
  DeclineTheMatch();
  StartupService::Instance()->SetNextView("SelectModeView");
  Scenes::Load("MainScreen");
  Wait(3);
  Tap("SelectModeView/Close");
  Wait(3);
  EXPECT_EQ(Get<Skeleton>("Lagos/Island").color.a, 1);
  EXPECT_TRUE(IsShown("LobbyMainView/RoomName"));
}

TEST_F(TutorialInLobby, AMatchToWhichAStartLeadsIsNotTakenForTheTutorials) {
  Start();
  DeclineTheMatch();
  PreferenceManager::SetTutorialCompletedStepOrder(22);  // as if the app had been killed while the first city appeared
  StartMatch();
  ASSERT_TRUE(WaitUntil([] { return User().HasUncompleteGame(); }));
  Wait(1);
  Kill();
  ASSERT_FALSE(IsInLobby());
  Wait(3);
  EXPECT_EQ(TutorialPlayer::Step(), "");
  EXPECT_TRUE(TutorialManager::Instance()->WorldTouchesEnabled());
  Scenes::Load("MainScreen");
  EXPECT_TRUE(player.PlayToStep("firstCity"));
}

// The A/B test that begins with the tutorial match may end while a player is in the middle of the tutorial.
TEST_F(TutorialInLobby, NobodyIsLeftInFrontOfTheFirstCity) {
  SetAbValues({{"skipTutorial", 0}});
  Start();
  ASSERT_TRUE(player.PlayUntil([] { return User().coins > 1000; }));
  Kill();
  ASSERT_TRUE(player.PlayUntil([] { return GameStage::IsInLobby() && !TutorialPlayer::Step().empty(); }));
  End(Ending::Killed);
  SetAbValues({});
  Start();
  EXPECT_TRUE(player.PlayUntil([&] { return IsShown("SelectModeView/Start"); }));
}

}  // namespace
}  // namespace ludo
