/*
 * Plays log-in, log-out and account-conflict stories through the game's screens against a
 * simulated backend, then compares what the phone shows, what the player data holds and what the
 * backend has stored. The tests drive the taps through shared steps, and in between change the
 * network, the latency or the outcome of single requests. Restarts and kills separate what was
 * merely in memory from what has been kept. The second fixture builds on the first and begins with
 * a Google log-in that another device or server then makes worthless. A fault has to be set before
 * the step that sends its request.
 */
#include "accounts/social_handle_manager.h"
#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/view.h"
#include "core/util/time_stamp.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/prefs/preference_manager.h"
#include "services/startup/restart_manager.h"
#include "support/account_steps.h"
#include "support/test_backend.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

namespace steps = account_steps;

class AccountsTest : public GameStage {
 protected:
  // Without a network, Anna gets from 500 coins to 900, and to level 4. Both functions return her id.
  std::string PlayOffline() {
    StartInLobby({.level = 3, .coins = 500});
    steps::LogIn(*this, "Google", "Anna");
    // The id is copied while Anna is still logged in, because User() belongs to somebody else
    // after a log-out and the tests then need the id to look her up in the backend.
    const std::string id = User().UserId;
    SetOnline(false);
    // These values are set after the connection is gone, so the save below can reach the phone's
    // storage but not the backend, which still has 500 coins.
    User().coins = 900;
    User().level = 4;
    DataManager::Instance()->SaveUserData();
    return id;
  }
  // The network comes back for such a short time that the last save fails.
  void LogOutUnsaved() {
    // The fault is in place before the network returns, or a save could slip through in between.
    // For the same reason the network goes away again before the backend is healed.
    Backend().Fail("users/save_user", {Fault::Refused});
    SetOnline(true);
    steps::LogOut(*this, "Google");
    SetOnline(false);
    Backend().Heal();
    Wait(5);
    // The refused save may have reported errors, which are expected here. They are dropped so that
    // callers can later compare the list with an empty one.
    errors.clear();
  }
  std::string PlayAndLogOutUnsaved() {
    const std::string id = PlayOffline();
    LogOutUnsaved();
    // The log-out must go through although the save failed, or the tests built on this would still
    // be looking at Anna's own run.
    EXPECT_NE(User().UserId, id);
    return id;
  }
};

TEST_F(AccountsTest, TheFirstLogInWithFacebookPaysOnceAndLastsThroughRestarts) {
  StartInLobby({.level = 3, .coins = 500, .gems = 5});
  const std::string id = User().UserId;
  steps::OpenSheet(*this, "Facebook");
  steps::FillSheet(*this, "Anna B");
  WaitFor("LoginResult/Succeeded", 3);
  Wait(0.3);
  Tap("LoginResult/Ok");
  // The first Facebook log-in pays 3000 coins and 25 gems, so 500 coins become 3500 and 5 gems
  // become 30. The same sums are checked again after the kill, when they have to come from what
  // was kept.
  EXPECT_TRUE(IsShown("+3000"));
  EXPECT_TRUE(IsShown("+25"));
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "3 500");
  EXPECT_EQ(TextOf("Page/SocialNote"), Localize::GetText(LocalizeConst::LOGINSUCCEEDMESSAGE)) << "not still an invitation to log in";
  Kill();
  Wait(0.5);
  EXPECT_TRUE(steps::IsBound("Facebook"));
  EXPECT_EQ(User().playerName, "Anna B");
  EXPECT_EQ(User().coins, 3500);
  EXPECT_EQ(User().gems, 30);
  EXPECT_EQ(errors, std::vector<std::string>());

  // Logging out with the other provider leaves the account as it is.
  steps::LogOut(*this, "Facebook");
  EXPECT_FALSE(steps::IsBound("Facebook"));
  EXPECT_NE(User().UserId, id);
  EXPECT_EQ(User().level, 1);
  Kill();
  EXPECT_NE(User().UserId, id);
  // The guest who took over on this phone must not have overwritten the account: its coins stay in
  // the backend under the old id.
  EXPECT_EQ(Backend().Player(id)->Coins, 3500);
}

TEST_F(AccountsTest, ASlowLineOnlyDelaysALogOut) {
  StartInLobby({.level = 3, .coins = 500});
  steps::LogIn(*this, "Google", "Anna");
  const std::string id = User().UserId;
  // The latency goes up after the log-in, so that just the log-out is slowed down.
  Backend().latency = 4;
  Tap("TopBar/Settings");
  Wait(0.3);
  Tap("Accounts/Google/LogOut");
  Wait(0.3);
  Tap("LogoutQuestion/Confirm");
  ASSERT_TRUE(WaitUntil([] { return !IsInLobby(); }, 6, "the restart"));
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_NE(User().UserId, id);
}

// This type and the next are known to nobody but the test below. A log-out that cleared a fixed
// list of managers and services would miss them, and the former player's name would still be there
// for the guest.
struct NewManager : AManager<NewManager> {
  std::string player;
};
struct NewService : AService<NewService> {
  std::string player;
};

TEST_F(AccountsTest, ALogOutEndsAlsoManagersOfWhichNobodyHasHeard) {
  StartInLobby({.level = 4});
  steps::LogIn(*this, "Google", "Anna");
  NewManager::Instance()->player = NewService::Instance()->player = User().playerName;
  steps::LogOut(*this, "Google");
  EXPECT_EQ(NewManager::Instance()->player, "");
  EXPECT_EQ(NewService::Instance()->player, "");
}

TEST_F(AccountsTest, TheFirstLogInPaysThoughItsAnswerIsLostOnce) {
  StartInLobby({.level = 3, .coins = 500});
  // The last argument limits the fault to one request. The first sync takes effect in the backend
  // but its answer gets lost, so the game has to ask a second time. The reward must still come
  // once: 500 + 3000 = 3500, not 6500.
  Backend().Fail("account/sync", {Fault::LostAnswer}, 1);
  steps::LogIn(*this, "Facebook", "Anna");
  EXPECT_EQ(Backend().Asked("account/sync").size(), 2U);
  EXPECT_EQ(User().coins, 3500);
}

TEST_F(AccountsTest, ALogInThatARestartCutsShortCanBeRepeated) {
  StartInLobby({.level = 3, .coins = 500});
  const std::string id = User().UserId;
  steps::OpenSheet(*this, "Google");
  Backend().latency = 0.05;  // the answer to the save comes before the new run has loaded the player
  // The number of saves so far is noted before the sheet is filled in, so that the wait below ends
  // with the save that belongs to this log-in and not with an earlier one.
  const size_t saves = Backend().Asked("save_user_data").size();
  steps::FillSheet(*this, "Anna");
  ASSERT_TRUE(WaitUntil([&] { return Backend().Asked("save_user_data").size() > saves; }, 3));
  RestartManager::Instance()->RestartApp();  // as after a night
  steps::WaitForRestart(*this);
  EXPECT_EQ(errors, std::vector<std::string>());
  EXPECT_FALSE(steps::IsBound());
  Tap("TopBar/Settings");
  Wait(0.3);
  // No sheet is filled in this time: the tap alone must complete the log-in that the restart
  // interrupted. The coins stay at 500, since a Google log-in pays nothing.
  Tap("Accounts/Google/LogIn");
  Wait(3);
  EXPECT_TRUE(steps::IsBound());
  EXPECT_EQ(User().UserId, id);
  EXPECT_EQ(User().coins, 500);
}

TEST_F(AccountsTest, AKillBeforeTheAnswerLeavesTheFirstLogInsRewardToTheNextStart) {
  StartInLobby({.level = 3, .coins = 500, .gems = 5});
  Backend().Fail("account/sync", {Fault::LostAnswer}, 1);
  steps::OpenSheet(*this, "Facebook");
  steps::FillSheet(*this, "Anna");
  // The kill has to come after the backend has received the request, or there would be no reward
  // waiting for the next start.
  WaitUntil([&] { return !Backend().Asked("account/sync").empty(); }, 3);
  Kill(3 * OneDay);
  Wait(1);
  EXPECT_EQ(User().coins, 3500);
  WaitUntil([] { return !DialogManager::Instance()->IsAnyDialogOpen(); }, 5, "the end of the reward's flight");
  // Logging out and in again must not pay a second time. Each round ends with a kill, so the sums
  // of 3500 coins and 30 gems are also those of a fresh run.
  for (int again = 0; again < 2; again++) {
    SocialHandleManager::Instance()->Logout(ESocialType::FACEBOOK_SIGNIN);
    steps::LogIn(*this, "Facebook", "Anna");
    Kill();
    Wait(1);
    EXPECT_EQ(User().coins, 3500);
    EXPECT_EQ(User().gems, 30);
  }
}

TEST_F(AccountsTest, ALogOutLeavesInTheAccountWhatWasPlayedWithoutANetwork) {
  const std::string id = PlayOffline();
  // With the network back before the log-out, the log-out itself must deliver the 900 coins and
  // level 4 that the backend has not seen yet.
  SetOnline(true);
  steps::LogOut(*this, "Google");
  EXPECT_NE(User().UserId, id);
  EXPECT_EQ(Backend().Player(id)->Coins, 900);
  EXPECT_EQ(Backend().Player(id)->Level, 4);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(AccountsTest, WhatALogOutCouldNotSendGoesOutAtALaterStart) {
  const std::string id = PlayAndLogOutUnsaved();
  SetOnline(true);
  // The first start after the log-out gets unreadable answers to its save. What is waiting to be
  // sent must outlast that failed attempt, so that the next start, with a healed backend, can
  // deliver it.
  Backend().Fail("users/save_user", {Fault::Garbage});
  Kill();
  Wait(1);
  Backend().Heal();
  errors.clear();
  Kill();
  Wait(1);
  EXPECT_EQ(Backend().Player(id)->Coins, 900);
  EXPECT_EQ(Backend().Player(id)->Level, 4);
  EXPECT_EQ(User().coins, 1000) << "the new guest's";
  // Once delivered, the old player's progress must be forgotten. A further start that sent it
  // again would raise this count, and could overwrite newer progress in the account.
  const size_t sent = Backend().Asked("save_user_level").size();
  Kill();
  Wait(1);
  EXPECT_EQ(Backend().Asked("save_user_level").size(), sent) << "and only once";
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(AccountsTest, WhoLogsInAgainFindsWhatTheLogOutCouldNotSend) {
  const std::string id = PlayAndLogOutUnsaved();
  SetOnline(true);
  steps::DeclineTutorial(*this);
  // The phone has not been restarted since the log-out, so the log-in itself has to bring together
  // the backend's 500 coins and the 900 still waiting on the phone. The kill then shows that the
  // result was kept.
  steps::Restore(*this, "Anna");
  Kill();
  EXPECT_EQ(User().UserId, id);
  EXPECT_EQ(User().coins, 900);
  EXPECT_EQ(User().level, 4);
}

TEST_F(AccountsTest, WhoBeganWithoutANetworkFindsEverythingAgainAfterALogOut) {
  // This player begins without the backend, is bound to an account later, and then earns 79 coins
  // offline that the log-out fails to send. Afterwards everything must be there: 4321 + 79 = 4400.
  StartInLobby({.level = 6, .coins = 4321, .isOnline = false});
  SetOnline(true);
  steps::LogIn(*this, "Google", "Anna");
  SetOnline(false);
  ComeBackFromMatch({.coins = 79});
  TapThrough();
  LogOutUnsaved();
  SetOnline(true);
  Restart();
  Wait(3);
  steps::Restore(*this, "Anna");
  EXPECT_EQ(User().coins, 4400);
}

TEST_F(AccountsTest, ALateLogOutNeitherOverwritesAnotherDeviceNorSignsTheGuestOut) {
  const std::string id = PlayAndLogOutUnsaved();
  OtherDevice tablet(*this);
  // The tablet takes over the account while the phone still holds an unsent 900 coins. The late
  // save must then be given up, so the backend keeps the tablet's 500. The guest now on the phone
  // has nothing to do with that account and must not be told of a log-out.
  tablet.Do([](GameStage& other) {
    other.StartInLobby();
    steps::Restore(other, "Anna");
  });
  SetOnline(true);
  Kill();
  Wait(1);
  EXPECT_FALSE(IsShown("Logged Out"));
  EXPECT_EQ(Backend().Player(id)->Coins, 500);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(AccountsTest, AnAccountThatIsFarOnDoesNotBeginAgainOnANewDevice) {
  OtherDevice oldPhone(*this);
  oldPhone.Do([](GameStage& old) {
    old.StartInLobby({.level = 9, .coins = 7777, .cities = 2});
    // The number of matches is set before the log-in, which is the last step here that can carry
    // it to the backend.
    User().totalMatchesCount = 40;
    steps::LogIn(old, "Google", "Anna");
  });
  Start();
  steps::DeclineTutorial(*this);
  steps::Restore(*this, "Anna");
  Kill();
  Wait(2);
  // The new phone has no preferences of its own yet, so this one has to follow from the profile
  // that was restored. The kill before it makes sure that the next run sees it too.
  EXPECT_TRUE(PreferenceManager::GetHasUserEverWonGame()) << "or the cities look locked";
  EXPECT_FALSE(TutorialManager::Instance()->IsTutorialActive());
  EXPECT_FALSE(TutorialManager::ShouldPlayTrainingMatches());
  EXPECT_EQ(User().coins, 7777);
  Tap("Play");
  Wait(1);
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen()) << "nobody asks about the tutorial, or for a name";
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(AccountsTest, ALevelReachedOnOnePhoneIsPaidOnTheNext) {
  OtherDevice oldPhone(*this);
  oldPhone.Do([](GameStage& old) {
    old.StartInLobby({.level = 3, .coins = 500, .cities = 2});
    steps::LogIn(old, "Google", "Anna");
    old.ComeBackFromMatch({.exp = 60});
    EXPECT_EQ(User().level, 4);
    // The old phone stops at level 4 with the level's reward still unpaid, so the account arrives
    // on the new phone with 500 coins and a dialog to come.
    old.Frames(10);  // too short for the lobby to react
  });
  Start();
  steps::DeclineTutorial(*this);
  steps::Restore(*this, "Anna");
  EXPECT_EQ(User().coins, 500);
  ASSERT_TRUE(WaitUntil(IsDialogOpen<LevelUpDialog>));
  // The reward's dialogs are tapped away one after another. The limit of 60 taps, or 30 seconds of
  // game time, keeps the test from hanging if one of them won't close.
  for (int taps = 0; DialogManager::Instance()->IsAnyDialogOpen() && taps < 60; taps++) {
    TapAt({12, 900});
    Wait(0.5);
  }
  const int coins = User().coins;
  EXPECT_GT(coins, 500);
  // A payment that wasn't recorded would show the dialog again at the next start and raise the
  // coins once more.
  Kill();
  Wait(3);
  EXPECT_FALSE(IsDialogOpen<LevelUpDialog>());
  EXPECT_EQ(User().coins, coins);
}

TEST_F(AccountsTest, AClosedSheetOrAWrongPhraseBindsNothing) {
  steps::Somebody(Backend(), "Ben", 7).Bind("google");
  StartInLobby({.level = 3});
  steps::OpenSheet(*this, "Google");
  steps::FillSheet(*this, "Ben", "a wild guess");
  Wait(0.5);
  EXPECT_EQ(TextOf("LoginSheet/Problem"), "This name is taken, and the phrase doesn’t match.");
  // The phrase is shown masked, one star for each of the 12 characters in "a wild guess".
  EXPECT_EQ(TextOf("LoginSheet/Phrase/Text"), "************");
  Tap("LoginSheet/Close");
  Wait(0.5);
  EXPECT_FALSE(IsShown("LoginResult"));
  // A wrong phrase must be stopped at the sheet, before anything is asked of the game's own
  // backend.
  EXPECT_TRUE(Backend().Asked("account/").empty());

  const int coins = User().coins;
  steps::LogIn(*this, "Google", "Anna B");
  EXPECT_TRUE(steps::IsBound());
  EXPECT_EQ(User().coins, coins) << "only Facebook pays";
  // The account's name is "Anna B", but a Google log-in leaves the player's name alone. A first
  // log-in with Facebook takes the name over, as the first test shows.
  EXPECT_EQ(User().playerName, "Anna");
}

TEST_F(AccountsTest, ABindThatFailsSaysSoAndCanBeTriedAgain) {
  StartInLobby({.level = 3});
  // The first element spells out its type, from which the compiler deduces the type of the list;
  // the others can then be bare braces. The long wait below leaves time for the silent backend,
  // where no answer ever ends the request.
  for (const Fault fault : {Fault{Fault::Refused}, {Fault::Silent}, {Fault::Garbage}, {Fault::Status, 470}, {Fault::LostAnswer}}) {
    SCOPED_TRACE(fault.kind);
    Backend().Fail("account/sync", fault);
    steps::OpenSheet(*this, "Google");
    steps::FillSheet(*this, "Anna");
    ASSERT_TRUE(WaitFor("LoginResult/Failed", 62));
    // The phone must not remember a bond after a failure, even where the backend may have made one
    // and just its answer was lost. Otherwise the settings would offer a log-out instead of
    // another try.
    EXPECT_EQ(PreferenceManager::GetBindSocialStatus("KEY_GOOGLE_SIGNIN"), "None");
    Wait(0.3);
    Tap("LoginResult/Ok");
    Backend().Heal();
  }
  steps::LogIn(*this, "Google", "Anna");
  EXPECT_TRUE(steps::IsBound());
}

TEST_F(AccountsTest, ABindThatHasRunOutOfTimeGoesNoFurther) {
  StartInLobby();
  Backend().Fail("sign_out", {Fault::Refused});  // so the backend would still take the log-in
  // The log-in gets stuck once in each of its two requests, the save and then the sync. The fault
  // lasts for one request, so a later one would get through if the log-in wrongly went on.
  for (const std::string slowStep : {"save_user_data", "account/sync"}) {
    steps::OpenSheet(*this, "Google");
    Backend().Fail(slowStep, {Fault::Silent}, 1);
    steps::FillSheet(*this, "Anna");
    Wait(2);
    EXPECT_TRUE(IsShown("Google/LogIn/Waiting"));
    engine.SetSuspended(true);
    Frames();
    // The clock jumps while the game is suspended, as when the phone lies aside. When it wakes up,
    // the log-in's time is already over, and the game has to notice that by itself.
    clock->Advance(600 * 1'000'000LL);
    engine.SetSuspended(false);
    WaitFor("LoginResult/Failed");
    Wait(5);
    Tap("LoginResult/Ok");
    // This holds for the first round alone: a save that got no answer must not be followed by a
    // sync. In the second round the sync is the request that hangs, so it has been asked.
    if (slowStep == "save_user_data") EXPECT_EQ(Backend().Asked("account/sync").size(), 0U);
    Backend().Heal();
  }
  // The exchange empties the list while its lines are read. Other errors are accepted here, but
  // none may mention a 401.
  for (const std::string& line : std::exchange(errors, {})) EXPECT_EQ(line.find("401"), line.npos) << line;
}

TEST_F(AccountsTest, APlayerWhoBeganWithoutANetworkCanBind) {
  StartInLobby({.level = 6, .coins = 4321, .isOnline = false});
  Backend().Fail("get_user", {Fault::Refused});  // so that the device doesn't know which player the backend has
  SetOnline(true);
  steps::OpenSheet(*this, "Google");
  steps::FillSheet(*this, "Anna");
  ASSERT_TRUE(WaitFor("LoginResult/Failed", 62));
  // As long as the phone doesn't know its player in the backend, it must not bind the account to
  // anything. The log-in fails before the sync, and works once the backend answers again.
  EXPECT_TRUE(Backend().Asked("account/sync").empty());
  Wait(0.3);
  Tap("LoginResult/Ok");
  Backend().Heal();
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(steps::IsBound());
  EXPECT_EQ(Backend().Player(User().UserId)->Coins, 4321);
  EXPECT_EQ(Backend().Player(User().UserId)->Level, 6);
}

TEST_F(AccountsTest, ARunThatBeganWithoutANetworkIsWholeWhenItIsBack) {
  StartInLobby({.level = 5, .coins = 500});
  steps::LogIn(*this, "Facebook", "Anna");
  steps::Somebody pal(Backend(), "Pal", 2);
  pal.Bind("facebook");
  pal.SendGiftTo(User().UserId);
  const std::string code = User().referralCode;
  // The coins are noted after the log-in, so they already contain its reward, and the gift at the
  // end adds exactly 100.
  const int coins = User().coins;
  End(Ending::Quit);
  SetOnline(false);
  Start();
  Tap("TopBar/Settings");
  Wait(0.3);
  Tap("SettingDialog/Close");
  steps::OpenFriends(*this);
  EXPECT_FALSE(IsShown("LoginOffer/LogIn")) << "the player is logged in";
  EXPECT_TRUE(IsShown("Nobody/Retry"));
  SetOnline(true);
  // Nobody taps Retry: the running game has to notice the network by itself and fetch the player,
  // the friends and the gifts it missed at the start.
  Wait(12);
  EXPECT_EQ(User().referralCode, code);
  EXPECT_TRUE(steps::IsBound("Facebook"));
  EXPECT_EQ(TextOf("Received/Amount"), "0/10");
  Tap(steps::InRowOf(pal.id, "Collect"));
  Wait(0.5);
  EXPECT_EQ(User().coins, coins + 100);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(AccountsTest, ATakenOverProfileKeepsItsNameAndNoFormerLogIn) {
  steps::Somebody(Backend(), "Ben", 7).Bind("google");
  StartInLobby({.level = 3});
  steps::LogIn(*this, "Facebook", "Anna F");
  steps::Restore(*this, "Ben");
  // The first round looks at the profile right after the takeover, the second after a restart,
  // when the name and the bonds must still be Ben's.
  for (int start = 0; start < 2; start++) {
    Wait(1);
    EXPECT_EQ(User().playerName, "Ben");
    EXPECT_TRUE(steps::IsBound());
    EXPECT_FALSE(steps::IsBound("Facebook"));
    Restart();
  }
}

TEST_F(AccountsTest, AGuestDoesNotInheritTheMatchesOfWhoLoggedOut) {
  StartInLobby({.level = 9, .finishedMatches = 50});
  steps::LogIn(*this, "Google", "Anna");
  steps::LogOut(*this, "Google");
  // The kill makes the guest's values come from storage, where the former player's 50 matches
  // could have been left behind.
  Kill();
  EXPECT_EQ(User().totalMatchesCount, 0);
  EXPECT_EQ(User().level, 1);
}

TEST_F(AccountsTest, AChosenNameAndFaceStay) {
  StartInLobby({.level = 3});
  steps::LogIn(*this, "Facebook", "Anna F");
  // The name and the face are chosen after the log-in has brought its own. The restart must not
  // replace them with those of the account again.
  GameLobbyController::Instance()->ChangeUserInfo("Sunny", "avatars/penguin", false);
  Restart();
  Wait(2);
  EXPECT_EQ(User().playerName, "Sunny");
  EXPECT_EQ(User().userAvatarUrl, "avatars/penguin");
}

TEST_F(AccountsTest, AConflictCanBeLeftAndComesBackAtTheFirstTap) {
  steps::Somebody(Backend(), "Ben", 7).Bind("facebook");
  StartInLobby({.name = "Guest", .level = 3});
  // An ASSERT leaves just the function it stands in, here the lambda, so the test goes on after a
  // failure in it. It also needs a function that returns nothing.
  const auto meetBen = [this] {
    ASSERT_TRUE(WaitFor("ProfileConflictDialog/Confirm", 5));
    Wait(0.3);
  };
  steps::OpenSheet(*this, "Facebook");
  steps::FillSheet(*this, "Ben");
  meetBen();
  Kill();
  // No sheet is filled in after the kill. The tap on the log-in alone must bring the conflict
  // back, and closing it must leave the guest unbound and unrenamed.
  steps::OpenSheet(*this, "Facebook");
  meetBen();
  Tap("ProfileConflictDialog/Close");
  Wait(0.5);
  EXPECT_FALSE(IsShown("ProfileConflictDialog/Confirm"));
  EXPECT_FALSE(steps::IsBound("Facebook"));
  EXPECT_EQ(User().playerName, "Guest");
}

TEST_F(AccountsTest, WhoIsInAMatchWhenTheAccountTurnsOutToHaveAPlayerStaysAsTheyWere) {
  steps::Somebody(Backend(), "Ben", 7).Bind("facebook");
  StartInLobby({.name = "Guest", .level = 4});
  steps::OpenSheet(*this, "Facebook");
  // Slow answers give the player time to close the settings and start a match while the log-in is
  // still under way. The conflict then turns up in the middle of the match and must neither
  // interrupt it nor change the player.
  Backend().latency = 4;
  steps::FillSheet(*this, "Ben");
  Wait(5);
  Tap("SettingDialog/Close");
  Wait(0.5);
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("PlayerModes/Bots");
  Wait(0.5);
  Tap("Start");
  Wait(30);
  EXPECT_EQ(Scenes::ActiveName(), "Ludo");
  EXPECT_FALSE(steps::IsBound("Facebook"));
  EXPECT_EQ(User().playerName, "Guest");
  EXPECT_EQ(errors, std::vector<std::string>());
}

// The first lobby after a log-out, or on a new phone, must react to taps.
TEST_F(AccountsTest, TheFirstLobbyIsAlive) {
  steps::Somebody(Backend(), "Ben", 7).Bind("google");
  Start();
  Wait(3);
  Tap("TopBar/Settings");
  Wait(0.5);
  EXPECT_FALSE(IsShown("TutorialBubble/Container")) << "it would cover the dialog";
  Tap("SettingDialog/Close");
  Wait(0.5);
  EXPECT_TRUE(IsShown("TutorialBubble/Container"));
  for (const auto& [button, view] : {std::pair("FriendsAndLocal", "LocalMultiplayerView"), {"Sandbox", "SettingsView"}}) {
    Tap(button);
    Wait(0.5);
    // One of these buttons may first ask a question, which is declined so that the view itself
    // opens. Escape then leads back to the lobby for the next button.
    if (IsShown("QuestionDialog/No")) Tap("QuestionDialog/No");
    Wait(0.5);
    EXPECT_EQ(ClassNameOf(*ViewManager::Instance()->CurrentView()), view);
    Press(Key::Escape);
    Wait(0.5);
  }
  End(Ending::Quit);
  // Without its folder the phone is like a new one. The game has to be ended first, so that no
  // running game keeps the old player in memory or writes it back.
  std::filesystem::remove_all(Folder());
  std::filesystem::create_directory(Folder());
  Start();
  Wait(3);
  steps::Restore(*this, "Ben");
  EXPECT_EQ(User().playerName, "Ben");
}

// In these tests the device believes that a log-in leads to its player, but it doesn't.
class LostLoginTest : public AccountsTest {
 protected:
  static constexpr int Coins = 5000;

  void SetUp() override {
    // The backend is set before the first start, so that the player and the log-in are created in
    // the one that the tests can later leave and return to.
    UseBackend(backend);
    StartInLobby({.level = 5, .coins = Coins, .cities = 2});
    steps::LogIn(*this, "Google", "Anna");
  }
  // Anna logs in on a new tablet, and keeps what she has begun there.
  void GiveLoginToAnotherProfile() {
    tablet.Do([](GameStage& game) {
      game.StartInLobby({.name = "Tablet", .level = 2});
      steps::OpenSheet(game, "Google");
      steps::FillSheet(game, "Anna");
      // The conflict is settled in favour of the tablet's own profile. The log-in now leads there,
      // while the profile with 5000 coins stays on this phone without one.
      steps::Choose(game, "Current");
      game.WaitFor("LoginResult/Succeeded", 3);
    });
  }
  // The player still has everything here, and can make it safe again with a log-in.
  void ExpectToBeOfferedTheLogin() {
    EXPECT_FALSE(steps::IsBound());
    EXPECT_EQ(User().coins, Coins);
    // Some tests arrive here with the settings already open, so they are opened only when needed.
    if (!IsShown("SettingDialog/Container")) Tap("TopBar/Settings");
    Wait(0.5);
    EXPECT_EQ(TextOf("Page/SocialNote"), Localize::GetText(LocalizeConst::SOCIALMESSAGE));
    EXPECT_FALSE(IsShown("Accounts/Google/LogOut"));
    EXPECT_TRUE(IsShown("Accounts/Google/LogIn"));
  }

  // The test keeps its own hold on the backend, so that its players outlast a change to another
  // one.
  const std::shared_ptr<TestBackend> backend = std::make_shared<TestBackend>();
  OtherDevice tablet{*this};
};

TEST_F(LostLoginTest, AStartFindsThatAnotherProfileHasIt) {
  GiveLoginToAnotherProfile();
  Restart();
  Wait(1);
  ExpectToBeOfferedTheLogin();
  steps::OpenSheet(*this, "Google");
  steps::FillSheet(*this, "Anna");
  // Choosing the current profile takes the log-in back from the tablet. The 5000 coins must
  // survive the exchange and the restart after it.
  steps::Choose(*this, "Current");
  ASSERT_TRUE(WaitFor("LoginResult/Succeeded", 3));
  Restart();
  Wait(1);
  EXPECT_TRUE(steps::IsBound());
  EXPECT_EQ(User().coins, Coins);
}

TEST_F(LostLoginTest, ARunThatBeganWithoutANetworkFindsItToo) {
  GiveLoginToAnotherProfile();
  End(Ending::Quit);
  SetOnline(false);
  Start();
  Wait(1);
  EXPECT_TRUE(steps::IsBound()) << "nobody has been asked";
  SetOnline(true);
  // The game gets time to notice the network and ask about the log-in on its own. Until then it
  // has to go on believing in it.
  Wait(12);
  ExpectToBeOfferedTheLogin();
}

TEST_F(LostLoginTest, TheSettingsAndTheWayOutAskFirst) {
  Tap("TopBar/Settings");
  Wait(0.5);
  GiveLoginToAnotherProfile();
  // The settings were opened while the log-in was still good, so they offer a log-out. Confirming
  // it must first ask the backend; a log-out now would leave the 5000 coins without a way back.
  Tap("Accounts/Google/LogOut");
  Wait(0.3);
  Tap("LogoutQuestion/Confirm");
  Wait(1);
  ExpectToBeOfferedTheLogin();
}

TEST_F(LostLoginTest, TheWayOutSaysThatThePlayerIsElsewhereAndNothingElse) {
  Tap("TopBar/Settings");
  Wait(0.5);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    // Here the tablet takes over the player itself, not just the log-in. The account is therefore
    // in good hands there, and the phone has to say so rather than blame the network.
    steps::Restore(game, "Anna");
  });
  Tap("Accounts/Google/LogOut");
  Wait(0.3);
  Tap("LogoutQuestion/Confirm");
  ASSERT_TRUE(WaitFor("Logged Out", 5));
  Wait(1);
  EXPECT_FALSE(IsShown("NO INTERNET"));
}

// Without a network, the game can't know whether the player could log in again.
TEST_F(LostLoginTest, OfflineNothingIsPromisedAndNobodyLogsOut) {
  SetOnline(false);
  // Being offline concerns this phone alone; the tablet still reaches the backend and takes the
  // log-in away unnoticed.
  GiveLoginToAnotherProfile();
  Tap("TopBar/Settings");
  Wait(0.3);
  EXPECT_EQ(TextOf("Page/SocialNote"), "NO INTERNET");
  Tap("Accounts/Google/LogOut");
  Wait(0.3);
  Tap("LogoutQuestion/Confirm");
  WaitFor("ProblemExplanationDialog/Ok", 2);
  Wait(0.3);
  Tap("ProblemExplanationDialog/Ok");
  Wait(0.3);
  Tap("SettingDialog/Close");
  SetOnline(true);
  Wait(0.3);
  Tap("TopBar/Settings");
  Wait(1);
  // Opening the settings with a network is enough for the loss to be found. The refused log-out
  // must have left the player and the coins in place.
  ExpectToBeOfferedTheLogin();
  Restart();
  EXPECT_EQ(User().coins, Coins);
}

TEST_F(LostLoginTest, AnotherServerKnowsNothingOfItAndTheFirstOneStillDoes) {
  End(Ending::Quit);
  // A new backend knows neither the player nor the log-in, so the phone must drop its belief in
  // the bond but keep the progress. Back at the first one, the same log-in must lead to the same
  // player without a conflict.
  UseBackend(std::make_shared<TestBackend>());
  Start();
  Wait(1);
  ExpectToBeOfferedTheLogin();
  End(Ending::Quit);
  UseBackend(backend);
  Start();
  Wait(1);
  steps::LogIn(*this, "Google", "Anna");
  EXPECT_TRUE(steps::IsBound());
  EXPECT_EQ(User().coins, Coins);
}

}  // namespace
}  // namespace ludo
