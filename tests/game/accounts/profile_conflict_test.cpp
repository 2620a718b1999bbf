/*
 * Plays out what happens when a guest logs in to an account that already has a profile from
 * another device. The fixture leaves a test at the open conflict dialog, so its body begins with a
 * choice, a cancel or a kill. User() and the singletons speak for the device whose Do block is
 * running, and for this one outside such a block. The outcome is then checked in the running game,
 * again after a kill or restart, and where it matters in the player that the backend has stored.
 */
#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/ui/button.h"
#include "services/startup/restart_manager.h"
#include "support/account_steps.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// Anna's account has her profile from the old phone, and she logs in on this one, where a guest has played.
class ProfileConflictTest : public GameStage {
 protected:
  // The amounts are far apart, so a coin count tells which profile is loaded. The first test
  // compares the dialog with the same numbers written as text, "7777" and "111", which have to
  // change together with these.
  static constexpr int OldCoins = 7777, GuestCoins = 111;

  // The old phone logs in first, so that the account has a profile before the guest's log-in meets
  // it. Both ids are noted while their device is the active one, because User() answers for
  // another player afterwards.
  void SetUp() override {
    oldPhone.Do([&](GameStage& old) {
      old.StartInLobby({.level = 9, .coins = OldCoins, .cities = 2});
      steps::LogIn(old, "Google", "Anna");
      oldId = User().UserId;
    });
    // With so few matches, the next start would upload any profile that is in this device's cache.
    StartInLobby({.name = "Guest", .level = 3, .coins = GuestCoins, .finishedMatches = 1});
    guestId = User().UserId;
    LogInAgain();
  }
  // Leads from the lobby to the conflict dialog with no card chosen. Tests call it again to get
  // back there after a choice that failed.
  void LogInAgain() {
    steps::OpenSheet(*this, "Google");
    steps::FillSheet(*this, "Anna");
    WaitFor("ProfileConflictDialog/Confirm", 3);
    Wait(0.3);
  }
  // Checks the active device, so it also serves for the old phone inside a Do block. Id, name,
  // level, coins and city are compared together, so a mixture of both profiles fails. The
  // backend's copy counts as well: a guest's save that went to Anna's id would leave 111 there
  // instead of 7777.
  void ExpectOldProfileHere() {
    Wait(0.5);
    EXPECT_EQ(User().UserId, oldId);
    EXPECT_EQ(User().playerName, "Anna");
    EXPECT_EQ(User().level, 9);
    EXPECT_EQ(User().coins, OldCoins);
    EXPECT_EQ(User().lastUnlockedRoom->id, "city_accra");
    EXPECT_EQ(GameData::CurrentRoom()->id, "city_accra") << "the guest was in Lagos";
    EXPECT_EQ(Backend().Player(oldId)->Coins, OldCoins);
    EXPECT_TRUE(steps::IsBound());
    EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen()) << "no level is celebrated and paid again";
  }

  // Plays against the same backend as this device, which is how the two can meet over one account.
  OtherDevice oldPhone{*this};
  std::string oldId, guestId;
};

// Follows the takeover from both sides: this device has to get the profile, and the old phone has
// to lose it even though it goes on saving.
TEST_F(ProfileConflictTest, TheNewDeviceTakesTheAccountOverAndTheOldOneIsSignedOut) {
  EXPECT_EQ(TextOf("Remote/Coins"), "7777");
  EXPECT_EQ(TextOf("Current/Coins"), "111");
  EXPECT_EQ(TextOf("Remote/Status"), "Played 0m ago");
  steps::Choose(*this, "Remote");
  Wait(0.5);
  Tap("InfoDialog/Ok");
  steps::WaitForRestart(*this);
  ExpectOldProfileHere();
  EXPECT_EQ(errors, std::vector<std::string>());

  oldPhone.Do([&](GameStage& old) {
    // This save must not count for the account. If it did, the last check on this device would
    // find 1 coin instead of 7777.
    User().coins = 1;
    DataManager::Instance()->SaveUserData();
    old.WaitFor("Logged Out", 2);
    // Even after a restart, the old phone doesn't get its player back.
    old.End(Ending::Killed);
    old.Launch();
    old.WaitFor("Logged Out", 10);
    old.Wait(0.3);
    old.Tap("InfoDialog/Ok");
    old.WaitForFirstScreen();
    EXPECT_NE(User().UserId, oldId);
    EXPECT_FALSE(steps::IsBound());
  });
  // Restarting after the old phone's attempts makes this device load the profile afresh, so damage
  // done by them would show.
  Restart();
  ExpectOldProfileHere();
}

// The old phone has been logged in to Google before. After the sign-out its sheet has to offer the
// sign-in button again instead of going on with that earlier log-in.
TEST_F(ProfileConflictTest, TheGuestAfterAnAccountIsAskedWhoLogsIn) {
  steps::Choose(*this, "Remote");
  Wait(0.5);
  Tap("InfoDialog/Ok");
  oldPhone.Do([&](GameStage& old) {
    RestartManager::Instance()->RestartApp();  // as after a long pause
    old.WaitFor("Logged Out", 10);
    old.Tap("InfoDialog/Ok");
    old.WaitForFirstScreen();
    old.Wait(3);
    steps::OpenSheet(old, "Google");
    EXPECT_TRUE(old.WaitFor("LoginSheet/SignIn", 2));
  });
}

// The choice counts from the moment the message is shown, not from its Ok, so a game that is
// killed in between has to come back as Anna.
TEST_F(ProfileConflictTest, AKillAtTheReloadMessageKeepsTheChosenProfile) {
  steps::Choose(*this, "Remote");
  Wait(0.5);
  DataManager::Instance()->SaveUserData();  // the guest's game runs on behind the message
  Wait(0.3);
  Kill();
  ExpectOldProfileHere();
  Restart();
  ExpectOldProfileHere();
}

TEST_F(ProfileConflictTest, TheGuestsChoicesGoWithTheGuestAndThePhonesStay) {
  // The values set here differ from Anna's, since the checks below would otherwise pass without
  // any change. Play setup, fee and match count belong to the player and have to go. Music and
  // installation id belong to the phone and have to stay.
  UserData& guest = *DataManager::Instance()->userData;
  guest.SetPlaySetupWithMultiplier(EGameType::Multiplayer, 4, PlayerModeType::FourPlayers, "mode_classic", "fee_x2", "", false);
  // Sixty makes the guest's count recognisable. Anna's own count isn't fixed by this test, so the
  // check below asks just for fewer than 60.
  for (int match = 0; match < 60; match++) guest.IncreasePlayedMatchesCount();
  PreferenceManager::SetMusicOn(false);
  const std::string phone = PreferenceManager::GetInstallationId();
  steps::Choose(*this, "Remote");
  Wait(0.5);
  Kill();
  ExpectOldProfileHere();
  const UserData& anna = *DataManager::Instance()->userData;
  EXPECT_EQ(anna.gameModeId, "mode_quick");
  EXPECT_EQ(anna.playerMode, PlayerModeType::TwoPlayer);
  EXPECT_EQ(PreferenceManager::GetFeeMultiplier(), "");
  EXPECT_LT(anna.finishedMatchesCount, 60);
  EXPECT_FALSE(PreferenceManager::IsMusicOn());
  EXPECT_EQ(PreferenceManager::GetInstallationId(), phone);
}

TEST_F(ProfileConflictTest, WhoHasTakenTheAccountOverNeedsNoBackendToPlay) {
  steps::Choose(*this, "Remote");
  Wait(0.5);
  ASSERT_FALSE(CacheService::CheckUserExists()) << "the guest is gone";
  // The faults begin after the choice has been answered and before the restart. From here on,
  // Anna's profile has to come from what the device has stored.
  for (const char* path : {"get_user", "config", "save_user"}) Backend().Fail(path, {Fault::Refused});
  Tap("InfoDialog/Ok");
  steps::WaitForRestart(*this);
  EXPECT_EQ(User().playerName, "Anna");
  // The win makes 7777 + 23 = 7800 coins while the backend refuses saves, so the device alone
  // knows of it. After Heal, the restart has to send 7800 up and not load the backend's 7777 over
  // it.
  ComeBackFromMatch({.coins = 23});
  Kill();
  EXPECT_EQ(User().coins, OldCoins + 23);
  Backend().Heal();
  Restart();
  EXPECT_EQ(User().coins, OldCoins + 23);
  Wait(1);
  EXPECT_EQ(Backend().Player(oldId)->Coins, OldCoins + 23);
}

TEST_F(ProfileConflictTest, AChoiceThatDoesNotReachTheBackendChangesNothing) {
  Backend().Fail("get_user", {Fault::Refused});
  steps::Choose(*this, "Remote");
  ASSERT_TRUE(WaitFor("LoginResult/Failed", 10));
  // The overlay has to go after a failure too, or it would keep covering the screen.
  EXPECT_FALSE(IsShown("LoadingOverlayDialog/Container"));
  Backend().Heal();
  // The first round kills the game after the failed choice. The second one logs in again, says
  // yes, and kills the game with no wait after the click, so the answer has no time to be taken
  // in. Both have to end with the unbound guest and 111 coins.
  for (const bool isKilled : {false, true}) {
    if (isKilled) {
      LogInAgain();
      Tap("ProfileConflictDialog/Remote");
      Tap("ProfileConflictDialog/Confirm");
      Get<Button>("InfoDialog/Ok").Click();
    }
    Kill();
    EXPECT_FALSE(steps::IsBound());
    EXPECT_EQ(User().UserId, guestId);
    EXPECT_EQ(User().coins, GuestCoins);
  }
  steps::OpenSheet(*this, "Google");  // the log-in itself is still valid after the kill
  steps::Choose(*this, "Remote");
  Wait(0.5);
  Tap("InfoDialog/Ok");
  steps::WaitForRestart(*this);
  ExpectOldProfileHere();
}

TEST_F(ProfileConflictTest, AfterAChoiceWhoseAnswerWasLostTheGuestIsStillPaidForInvitations) {
  steps::Somebody invited(Backend(), "Ben", Config().referralConfigData->level);
  invited.FollowInvitation(User().referralCode);
  Backend().Fail("get_user", {Fault::LostAnswer});
  steps::Choose(*this, "Remote");
  ASSERT_TRUE(WaitFor("LoginResult/Failed", 10));
  Backend().Heal();
  Wait(0.3);
  // The result and the settings lie over the lobby, so both are closed before the friends are
  // opened. The claim then has to make 111 + 2000 = 2111 coins.
  Tap("LoginResult/Ok");
  Wait(0.3);
  Tap("SettingDialog/Close");
  Wait(0.3);
  steps::OpenFriends(*this, "ReferralTab");
  Tap(steps::InRowOf(invited.id, "Claim"));
  Wait(0.5);
  EXPECT_EQ(User().coins, GuestCoins + 2000);
}

TEST_F(ProfileConflictTest, NothingHappensBeforeYesAndThenThisDevicesProfileIsTheAccounts) {
  Tap("ProfileConflictDialog/Remote");
  Tap("ProfileConflictDialog/Confirm");
  Wait(0.3);
  Tap("InfoDialog/Cancel");
  EXPECT_EQ(PreferenceManager::GetUserId(), guestId);
  EXPECT_TRUE(CacheService::CheckUserExists());
  // The requests are checked too, because the local values alone wouldn't show a request that was
  // sent without need.
  EXPECT_TRUE(Backend().Asked("account/overwrite").empty());

  // The first try fails without a connection. When the dialog is shown again, no card is picked.
  Backend().Fail("account/overwrite", {Fault::Refused});
  steps::Choose(*this, "Current");
  WaitFor("LoginResult/Failed", 10);
  Backend().Heal();
  Wait(0.3);
  Tap("LoginResult/Ok");
  LogInAgain();
  EXPECT_FALSE(Get<Button>("ProfileConflictDialog/Confirm").IsInteractable());
  steps::Choose(*this, "Current");
  WaitFor("LoginResult/Succeeded", 3);
  // Killing the game right after the success shows that the binding is stored by then. Anna's
  // log-in now leads to the guest's id and 111 coins.
  Kill();
  Wait(0.5);
  EXPECT_TRUE(steps::IsBound());
  EXPECT_EQ(User().UserId, guestId);
  EXPECT_EQ(User().coins, GuestCoins);

  // A third device is the witness for what the backend holds: its own conflict dialog has to name
  // the account's profile "Guest" and no longer "Anna".
  OtherDevice tablet(*this);
  tablet.Do([](GameStage& third) {
    third.StartInLobby({.level = 2});
    steps::OpenSheet(third, "Google");
    steps::FillSheet(third, "Anna");
    third.WaitFor("ProfileConflictDialog/Confirm", 3);
    EXPECT_EQ(third.TextOf("Remote/Name"), "Guest");
  });
}

TEST_F(ProfileConflictTest, AKillBeforeTheChoiceLeavesBothProfiles) {
  Kill();
  EXPECT_FALSE(steps::IsBound());
  EXPECT_EQ(User().coins, GuestCoins);
  // The old phone has to be the owner still, with 7777 coins after a restart, as an open dialog
  // decides nothing.
  oldPhone.Do([&](GameStage& old) {
    old.Restart();
    ExpectOldProfileHere();
  });
}

}  // namespace
}  // namespace ludo
