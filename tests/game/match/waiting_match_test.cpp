#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "online_stage.h"
#include "support/match_setup.h"

// A match that can't be reached has to wait, while its player is in the lobby or plays another match.

namespace ludo {
namespace {

class WaitingMatchTest : public OnlineStage {};

// Anna can't reach the service, and the match goes on without her.
TEST_F(WaitingMatchTest, WhoCantGoBackToAMatchYetPlaysSomethingElseMeanwhile) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4, .stakeSteps = 1}));
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());

  ASSERT_TRUE(PlayAgainstTheComputer());
  EXPECT_EQ(Match().LudoPlayers().size(), 2U);
  Wait(3);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the same match"));
  EXPECT_TRUE(Match().IsPlayWithBots());
  Quit();
  ASSERT_TRUE(TappingPlayer(*this).PlayToLobby());

  Rooms().isReachable = true;
  Tap("Sandbox");
  Wait(0.5);
  Tap("Multiplayer/Check");
  Tap("SettingsView/Play");
  Tap("Later");
  Tap("SettingsView/Close");
  Wait(1);
  Tap("Play");
  Tap("Later");
  EXPECT_TRUE(IsInLobby());
  Tap("Play");
  Tap("Continue");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the first match"));
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_EQ(Match().LudoPlayers().size(), 4U);
  EXPECT_EQ(User().coins, 800);
  ExpectARoundToBePlayed();
}

// The room only exists one frame later. That must not count as a lost connection.
TEST_F(WaitingMatchTest, WhoPressesBackBeforeAMatchOnThisDeviceIsThereStaysInIt) {
  StartInLobby({.level = 9});
  TapAndWait("FriendsAndLocal", 0.5);
  Tap("Bots");
  Tap("Start");
  ASSERT_TRUE(WaitUntil(Scenes::IsLoadRequested));
  Press(Key::Escape);
  ASSERT_TRUE(WaitUntil(IsStarted));
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
}

TEST_F(WaitingMatchTest, AMatchThatWaitsIsNotTakenForTheNextOne) {
  StartInLobby({.level = 9, .abValues = {{"gameLooping", 1}}});
  ASSERT_TRUE(Play({.playersCount = 4, .stakeSteps = 1}));
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;

  for (const char* answer : {"Later", "Continue"}) {
    SCOPED_TRACE(answer);
    StartMatch({.playersCount = 2, .gameType = EGameType::Training});
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
    ASSERT_NO_FATAL_FAILURE(Lose());
    Match().LudoPlayers().back()->Mute();  // muted players are stored with their match, and this match is over
    Tap("GameFinishDialog/PlayAgain");
    Wait(1);
    Tap(answer);
    if (answer == std::string("Later")) ASSERT_TRUE(WaitUntil(IsInLobby));
  }
  ASSERT_TRUE(WaitUntil([&] { return IsStarted() && Room()->Name() == name; }, 30, "the match that waited"));
  EXPECT_EQ(Match().LudoPlayers().size(), 4U);
  EXPECT_EQ(User().coins, 1000 - 200 - 2 * 100);
}

// The message about another log-in replaces the question whether to go back to the match. The player must still find a way out.
TEST_F(WaitingMatchTest, WhoClosesTheNewsOfAnotherLogInFindsAWayOut) {
  StartInLobby({.level = 9, .abValues = {{"gameLooping", 1}}});
  ASSERT_TRUE(Play());
  ASSERT_TRUE(LeaveUnreachableMatch());
  StartMatch({.playersCount = 2, .gameType = EGameType::Training});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
  ASSERT_NO_FATAL_FAILURE(Lose());
  Tap("GameFinishDialog/PlayAgain");
  ASSERT_TRUE(WaitFor("Later"));
  Backend().Fail("save_user_data", {Fault::Status, 440});
  DataManager::Instance()->SaveUserData();
  ASSERT_TRUE(WaitUntil([this] { return TextOf("InfoDialog/Description") == LocalizationService::MultipleLoginDetected; }));
  Backend().Heal();
  Wait(0.5);
  TapAt({30, 1890});
  Wait(0.5);
  ASSERT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  Tap("Exit");
  EXPECT_TRUE(WaitUntil(IsInLobby));
}

// Meanwhile Anna has won another match, and was in the middle of its result when the app died. The result of the first match must still be
// shown.
TEST_F(WaitingMatchTest, WhoseMatchHasEndedWithoutThemSeesItsResult) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4}));
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  StartMatch({.playersCount = 2, .gameType = EGameType::Training});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
  Room()->AddFinishedPlayer(Match().GetOwnerSlotIndex());
  ASSERT_TRUE(TappingPlayer(*this).PlayUntil([] { return DialogManager::Instance()->Get<ChestRewardOpenDialog>() != nullptr; }));
  Frames();
  End(Ending::Killed);
  ben->Do([](GameStage&) {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat->PlayerName != "Anna") Room()->AddFinishedPlayer(seat->SlotIndex);
  });
  Start();
  EXPECT_TRUE(WaitFor("GameFinishDialog/Container"));
}

// Only the region of Anna's match is down.
TEST_F(WaitingMatchTest, WhoCantGoBackToAMatchMayGiveItUpForAnother) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  for (const char* answer : {"Stay", "Quit"}) {
    Wait(0.5);
    Tap("Play");
    Tap("Quit");
    Wait(0.5);
    EXPECT_TRUE(IsShown(LocalizationService::DefaultQuitDescription));
    Tap(answer);
    EXPECT_EQ(User().lastUncompleteRoomId, answer == std::string("Stay") ? name : "");
  }
  Wait(0.5);
  ASSERT_TRUE(Play());
  EXPECT_NE(Room()->Name(), name);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  EXPECT_NE(Room()->Name(), name);
  EXPECT_EQ(User().coins, 800);
}

TEST_F(WaitingMatchTest, WhoGivesUpAFreeMatchIsNotWarnedOfALostFee) {
  StartInLobby({.level = 9});
  TapAndWait("Sandbox");
  Tap("Multiplayer/Check");
  Tap("SettingsView/Play");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  ASSERT_TRUE(LeaveUnreachableMatch());
  Wait(0.5);
  Tap("Play");
  TapAndWait("Quit", 0.5);
  EXPECT_TRUE(IsShown(LocalizationService::RoomQuitDescription));
}

// Rerolls are paid under the name that the match has in the player's journal. So the match needs one, however the player has come there.
TEST_F(WaitingMatchTest, WhoGivesUpAMatchMayComeBackByItsCode) {
  StartInLobby({.level = 9});
  const std::string code = MeetByCode({.name = "Ben", .level = 9});
  Tap("RoomCodeDialog/Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  Wait(0.5);
  JoinFriendsRoom(*this, code);
  for (int time = 0; time < 2; time++) {
    Wait(0.5);
    Tap("Quit");
  }
  Wait(0.5);
  Tap("Join");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the same match"));
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_NE(GameData::Match().tableId, "");
}

}  // namespace
}  // namespace ludo
