/*
 * Tests what becomes of the players when the backend's data folder is replaced by an earlier copy
 * of itself. BackUp has to come before the play that is to be forgotten, and SetServerBack after
 * it. Devices keep their own storage meanwhile, so they can know more than the server, and the
 * tests follow how that difference comes back. Most end in ExpectToPlay, which wants the same
 * coins on the device and in the backend.
 */
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
#include "data/records/user_profile.h"
#include "platform/base/guid.h"
#include "platform/ui/button.h"
#include "support/account_steps.h"
#include "support/temporary_folder.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// The server goes back to an older backup, or a power cut takes its last moments, after players have changed phones. No player may be
// locked out, or have less than their newest device has saved.
class SetBackTest : public GameStage {
 protected:
  // The backend gets a folder on disk here, before a device starts, because going back in time is
  // done by copying that folder.
  void SetUp() override { UseBackend(std::make_shared<TestBackend>(server.path)); }
  // The refusals that these tests cause are logged as errors.
  void TearDown() override {
    std::erase_if(errors, [](const std::string& line) { return line.find("403") != line.npos; });
  }

  // Without options, the copy takes the files directly in the folder and no subfolders. It throws
  // when a file is already in the backup, so a test can back up once.
  void BackUp() { std::filesystem::copy(server.path, backup.path); }
  // Sets the server back. Each device notices that at its next start.
  void SetServerBack() { UseBackend(std::make_shared<TestBackend>(backup.path)); }

  void BeginWithAccount(int coins) {
    StartInLobby({.name = "Anna", .level = 5, .coins = coins, .cities = 2});
    steps::LogIn(*this, "Google", "Anna");
  }
  // Ends with the phone quit and the account in the backup with exactly `coins`. What happens
  // later is unknown to that copy.
  void BackUpWithAccount(int coins) {
    BeginWithAccount(coins);
    End(Ending::Quit);
    BackUp();
  }
  static void Win(GameStage& game, int coins) {
    game.ComeBackFromMatch({.coins = coins});
    game.TapThrough();
    game.Wait(1);
  }
  // Logs in to Anna's account on this device, and wins `coins` there.
  static void TakeAccountAndWin(GameStage& game, int coins) {
    steps::Restore(game, "Anna");
    game.Wait(1);
    Win(game, coins);
  }
  // With "Current" the device keeps its profile and goes on running, so the result and the
  // settings have to be closed by hand. Another card is taken for "Remote", where the app restarts
  // by itself after Ok. Both ways end in the lobby.
  static void LogInAndChoose(GameStage& game, const std::string& card) {
    steps::OpenSheet(game, "Google");
    steps::FillSheet(game, "Anna");
    steps::Choose(game, card);
    if (card == "Current") {
      game.WaitFor("LoginResult/Succeeded", 3);
      game.Wait(0.3);
      game.Tap("LoginResult/Ok");
      game.Wait(0.3);
      game.Tap("SettingDialog/Close");
    } else {
      game.Wait(0.5);
      game.Tap("InfoDialog/Ok");
      steps::WaitForRestart(game);
    }
    game.Wait(1);
  }
  // Starts this device after the account has been opened on another one.
  void StartAsGuest() {
    Launch();
    // The condition also acts: while it is polled, it accepts a consent form that is in the way of
    // the message.
    const auto isTold = [this] {
      if (IsShown("ConsentForm/Accept")) Get<Button>("ConsentForm/Accept").Click();
      return IsShown("Logged Out");
    };
    WaitUntil(isTold, 30, "the message");
    Wait(1);
    Tap("InfoDialog/Ok");
    steps::WaitForRestart(*this);
    Wait(3);
  }
  // Has to be called while `game` is the active device, because User() isn't bound to the
  // parameter. A failed ASSERT leaves just this helper, and the calling test goes on.
  static void ExpectToPlay(GameStage& game, int coins) {
    game.Wait(1);
    EXPECT_FALSE(GameData::IsOffline());
    EXPECT_EQ(User().coins, coins);
    const auto kept = game.Backend().Player(User().UserPublicId());
    ASSERT_TRUE(kept) << "rooms and chat wouldn't know the player";
    EXPECT_EQ(kept->Coins, coins);
  }

  TemporaryFolder server, backup;
  OtherDevice tablet{*this};
};

// The backup knows the phone with 1500 coins and nothing of the tablet, which has 1500 + 400 =
// 1900. The tablet keeps its coins but loses the binding, and "Current" ties Anna's log-in to it
// again. The phone then starts unbound with its old 1500, and gets the 1900 by choosing "Remote".
TEST_F(SetBackTest, ADeviceThatTheServerDoesNotKnowYetGoesOnWithAllThatItHas) {
  BackUpWithAccount(1500);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    TakeAccountAndWin(game, 400);
    EXPECT_EQ(User().coins, 1900);
    game.End(Ending::Quit);
  });
  SetServerBack();
  tablet.Do([](GameStage& game) {
    game.Start();
    ExpectToPlay(game, 1900);
    EXPECT_FALSE(steps::IsBound());
    LogInAndChoose(game, "Current");
    game.Restart();
    EXPECT_TRUE(steps::IsBound());
    ExpectToPlay(game, 1900);
  });
  // The phone hasn't been used since.
  Start();
  ExpectToPlay(*this, 1500);
  EXPECT_FALSE(steps::IsBound());
  LogInAndChoose(*this, "Remote");
  ExpectToPlay(*this, 1900);
}

TEST_F(SetBackTest, ALogOutKeepsItsPromiseAfterwards) {
  BackUpWithAccount(1500);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    TakeAccountAndWin(game, 400);
    // The save is refused during the log-out, and the backup has just 1500. So the 1900 that the
    // next log-in has to show can come from the tablet alone.
    game.Backend().Fail("users/save_user", {Fault::Refused});
    steps::LogOut(game, "Google");
    game.Backend().Heal();
    game.End(Ending::Quit);
  });
  SetServerBack();
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    LogInAndChoose(game, "Remote");
    ExpectToPlay(game, 1900);
  });
}

// After the backup, the server believes that the player is still on the tablet.
TEST_F(SetBackTest, ADeviceThatHadTheAccountTwiceBringsItBack) {
  BeginWithAccount(1500);
  End(Ending::Quit);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    TakeAccountAndWin(game, 400);
    game.End(Ending::Quit);
  });
  // In this copy the tablet holds the account with 1900 coins. The phone takes it back and wins
  // 100, which makes 2000, but for the restored server the phone is still the former device. That
  // is why it is told "Logged Out" a second time, and still has to bring the 2000.
  BackUp();
  StartAsGuest();
  TakeAccountAndWin(*this, 100);
  EXPECT_EQ(User().coins, 2000);
  End(Ending::Quit);
  SetServerBack();
  StartAsGuest();
  LogInAndChoose(*this, "Remote");
  ExpectToPlay(*this, 2000);
}

// The server has never heard that the phone had more.
TEST_F(SetBackTest, TheFormerDeviceBringsWhatTheServerHasForgotten) {
  // The server remembers 2500, while five wins take the phone to 7500. The tablet continues from
  // 2500 and gets to 2800. When the phone returns, its forgotten 5000 have to be added, not put in
  // place of the tablet's coins: 2800 + 5000 = 7800.
  BackUpWithAccount(2500);
  Start();
  for (int match = 0; match < 5; match++) Win(*this, 1000);
  ExpectToPlay(*this, 7500);
  End(Ending::Quit);
  SetServerBack();
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    TakeAccountAndWin(game, 300);
    EXPECT_EQ(User().coins, 2800);
  });
  StartAsGuest();
  tablet.Do([](GameStage& game) {
    // The second start shows that the 5000 aren't added again.
    for (int start = 0; start < 2; start++) {
      game.Restart();
      ExpectToPlay(game, 7800);
    }
  });
}

TEST_F(SetBackTest, AnInvitedFriendIsPaidForOnce) {
  StartInLobby({.level = 5, .coins = 1000});
  steps::Somebody ben(Backend(), "Ben", 9);
  ben.FollowInvitation(User().referralCode);
  End(Ending::Quit);
  BackUp();
  int coins = 0;
  // In the second round the restored server no longer knows of the claim and offers it again. The
  // coins noted in the first round have to stay the same.
  for (int time = 0; time < 2; time++) {
    Start();
    Wait(1);
    steps::OpenFriends(*this, "ReferralTab");
    TapAndWait(steps::InRowOf(ben.id, "Claim"), 1);
    EXPECT_FALSE(IsShown(steps::InRowOf(ben.id, "Claim")));
    if (time == 0) coins = User().coins;
    // Empty gains under fresh names change no coins, but they lengthen the list of what has been
    // received. The paid invitation has to be remembered past a thousand of them.
    for (int gain = 0; gain < 1000; gain++) DataManager::Instance()->userData->List("prize-" + NewGuid(), {});
    Restart();
    EXPECT_EQ(User().coins, coins);
    End(Ending::Quit);
    SetServerBack();
  }
  // Without this, the test would also pass if the invitation had never been paid.
  EXPECT_GT(coins, 1000);
}

TEST_F(SetBackTest, ARunningGameStartsAnewInTheLobby) {
  BeginWithAccount(1500);
  BackUp();
  tablet.Do([this](GameStage& game) {
    game.StartInLobby();
    TakeAccountAndWin(game, 400);
    // The server changes under the running tablet, which has 1900 coins. The save of 1910 after
    // the new connection is what it then has to carry over to a server that knows 1500.
    SetServerBack();
    game.Backend().Connect();
    User().coins += 10;
    DataManager::Instance()->SaveUserData();
    game.Wait(10);
    ExpectToPlay(game, 1910);
  });
}

TEST_F(SetBackTest, WhoeverLosesTheDevicesSecretKeepsAllElse) {
  StartInLobby({.level = 5, .coins = 1500, .cities = 2});
  End(Ending::Quit);
  std::filesystem::remove(Folder() / "device_secret");
  // The secret is removed while the game isn't running. The second start follows a kill, so
  // whatever takes the secret's place at the first one has to be stored by then.
  for (int start = 0; start < 2; start++) {
    Start();
    ExpectToPlay(*this, 1500);
    End(Ending::Killed);
  }
}

}  // namespace
}  // namespace ludo
