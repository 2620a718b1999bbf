/*
 * Plays the friends and referral tabs as a player does, by tapping named widgets, and compares
 * captions, coins and gems with what a simulated backend has granted. A typical test logs Anna in,
 * creates other accounts straight on the backend, opens a tab, taps and waits. Faults, latency, a
 * full disk or a lost network are usually set after the list has loaded, so that they hit the tap
 * and not the loading. A kill or restart then shows whether a reward was lost or paid twice.
 * User() and the singletons belong to whichever device is running, so ids and balances needed
 * later are copied into locals first.
 */
#include <nlohmann/json.hpp>

#include "accounts/deferred_deep_linking_manager.h"
#include "accounts/facebook_sign_in_social_service.h"
#include "accounts/social_handle_manager.h"
#include "core/util/time_stamp.h"
#include "data/content/built_in_content.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "net/backend/request_manager.h"
#include "net/images/asset_management_service.h"
#include "platform/device/device.h"
#include "platform/outside/attribution.h"
#include "platform/ui/button.h"
#include "platform/web/http.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"
#include "support/account_steps.h"
#include "support/probes.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Rows in FriendsTab carry Send and Collect, rows in ReferralTab carry Status and Claim. A person
// bound to "facebook" appears in the first, one who followed the invitation in the second, and
// somebody can be in both.
class FriendsScreenTest : public GameStage {
 protected:
  // The log-in itself pays 3000 coins, so a test starts from 4000 and not from 1000. Most tests
  // therefore read User().coins afterwards and compare against that.
  void StartLoggedIn() {
    StartInLobby({.level = 4, .coins = 1000});
    account_steps::LogIn(*this, "Facebook", "Anna");
  }
  // Adds friends with the names "Pal 0", "Pal 1" and so on, sorted by their ids.
  std::vector<account_steps::Somebody> AddFriends(int count) {
    std::vector<account_steps::Somebody> people;
    // emplace_back returns a reference to the stored element, so Bind acts on the person in the
    // vector and not on a copy.
    for (int i = 0; i < count; i++) people.emplace_back(Backend(), "Pal " + std::to_string(i), 2).Bind("facebook");
    return people;
  }
  // Adds a friend who has sent a gift, and has reached the level at which the player gets a reward for the invitation.
  account_steps::Somebody AddGenerousFriend(const std::string& name = "Pal") {
    // The level is taken from the config, so the invitation is earned whatever threshold is
    // configured.
    account_steps::Somebody pal(Backend(), name, Config().referralConfigData->level);
    pal.Bind("facebook");
    pal.FollowInvitation(User().referralCode);
    pal.SendGiftTo(User().UserId);
    return pal;
  }
  static std::string Row(const std::string& userId, const std::string& widget) { return account_steps::InRowOf(userId, widget); }
  // Opens the SendGift dialog and sends nothing yet. Its Confirm button carries the price or the
  // reason why no gift can go out, which is why several tests read its text here.
  void OpenGiftFor(const std::string& userId) {
    Tap(Row(userId, "Send"));
    Wait(0.3);
  }
  // Leaving for the other tab and coming back loads the list anew. It is needed after the backend
  // has changed without the running game taking part, for example when a friend has collected.
  void Refetch() {
    account_steps::OpenFriends(*this, "ReferralTab");
    account_steps::OpenFriends(*this);
  }
  // Two clicks in one frame, which is faster than any finger.
  static void DoubleTap(GameStage& device, const std::string& widget) {
    // A failed ASSERT leaves only this helper, and the calling test goes on.
    ASSERT_TRUE(device.IsShown(widget)) << widget;
    // Click() is called directly on the button because Tap could let a frame pass, and by then the
    // first click might have hidden the button.
    for (int i = 0; i < 2; i++) device.Get<Button>(widget).Click();
    device.Wait(0.5);
  }
};

TEST_F(FriendsScreenTest, AGiftGoesFromOneFriendToAnotherOnce) {
  StartLoggedIn();
  // Inside ben.Do, User() is Ben, so Anna's id has to be read before.
  const std::string annaId = User().UserId;
  std::string benId;
  OtherDevice ben(*this);
  ben.Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 4, .coins = 200});
    account_steps::OpenFriends(his);
    his.Tap("LoginOffer/LogIn");
    account_steps::FillSheet(his, "Ben");
    his.WaitFor(Row(annaId, "Send"), 3);
    his.Wait(0.5);
    EXPECT_EQ(his.TextOf("LoginRewardDialog/Amount"), "+3000");
    his.Tap("LoginRewardDialog/Ok");
    benId = User().UserId;
  });
  account_steps::OpenFriends(*this);
  OpenGiftFor(benId);
  EXPECT_EQ(TextOf("SendGift/Confirm/Caption"), "100");
  Tap("SendGift/Confirm");
  Wait(0.5);
  EXPECT_EQ(TextOf("Sent/Amount"), "1/10");
  OpenGiftFor(benId);
  // The caption follows the gift: "100" before sending, "Waiting\nFor Collect" until Ben takes it,
  // and "Collected" after that.
  EXPECT_EQ(TextOf("SendGift/Confirm"), "Waiting\nFor Collect");

  ben.Do([&](GameStage& his) {
    his.Restart();
    his.Wait(1);
    account_steps::OpenFriends(his);
    // Both clicks land before any answer can come, and the count of claimed_gift requests below
    // shows that they led to one request only.
    DoubleTap(his, Row(annaId, "Collect"));
    EXPECT_FALSE(his.IsShown(Row(annaId, "Collect")));
    his.Tap(Row(annaId, "Send"));
    his.Wait(0.3);
    his.Tap("SendGift/Confirm");
    his.Wait(0.5);
    his.Kill();
    his.Wait(1);
    account_steps::OpenFriends(his);
    // 200 at the start, 3000 for the log-in and 100 for the gift make 3300. A gift paid twice
    // would show as 3400, and the one Ben sent back must not lower the sum.
    EXPECT_EQ(User().coins, 200 + 3000 + 100);
    EXPECT_EQ(his.TextOf("Received/Amount"), "1/10");
    EXPECT_FALSE(his.IsShown(Row(annaId, "Collect")));
  });
  EXPECT_EQ(Backend().Asked("claimed_gift").size(), 1U);
  Refetch();
  EXPECT_TRUE(IsShown(Row(benId, "Collect"))) << "he has sent one back";
  OpenGiftFor(benId);
  EXPECT_EQ(TextOf("SendGift/Confirm"), "Collected");
  EXPECT_EQ(User().coins, 1000 + 3000) << "a gift costs nothing";
  EXPECT_EQ(errors, std::vector<std::string>());
}

// Ten is also the number of gifts that can be collected in a day, so the quota is used up exactly.
// The loop waits for no answer in particular, so claims may overlap, and each must still add its
// 100.
TEST_F(FriendsScreenTest, AQuickFingerCollectsTenGiftsInTenTaps) {
  StartLoggedIn();
  std::vector<account_steps::Somebody> pals = AddFriends(10);
  for (account_steps::Somebody& pal : pals) pal.SendGiftTo(User().UserId);
  account_steps::OpenFriends(*this);
  const int coins = User().coins;
  for (const account_steps::Somebody& pal : pals) {
    Tap(Row(pal.id, "Collect"));
    Wait(0.15);  // five taps a second
  }
  EXPECT_EQ(User().coins, coins + 10 * 100);
}

TEST_F(FriendsScreenTest, TheQuotasHoldGiftsBackUntilTheDayEnds) {
  // Moves the clock to 20 seconds before a midnight UTC. With 30,000 seconds of an 86,400-second
  // day gone, 172,800 - 30,000 - 20 = 142,780 seconds pass, which ends at 172,780. A single OneDay
  // would give a negative time in the last 20 seconds of a day.
  End(Ending::Quit, static_cast<double>(2 * OneDay - TimeStamp::SecondUTC() % OneDay - 20));
  StartLoggedIn();
  // The element is copied out of the temporary vector. A reference to it would dangle after this
  // statement.
  account_steps::Somebody pal = AddFriends(1)[0];
  pal.SendGiftTo(User().UserId);
  // Uses up both quotas without sending or collecting twenty gifts. It has to happen before the
  // list opens, so that the rows are built with nothing left.
  DataManager::Instance()->RemainSendGift = DataManager::Instance()->RemainCollectGift = 0;
  account_steps::OpenFriends(*this);
  EXPECT_FALSE(Get<Button>(Row(pal.id, "Collect")).IsInteractable());
  EXPECT_EQ(TextOf(Row(pal.id, "Limit")), "10");
  OpenGiftFor(pal.id);
  EXPECT_EQ(TextOf("SendGift/Confirm"), "Max Sent Reached");
  EXPECT_FALSE(Get<Button>("SendGift/Confirm").IsInteractable());

  // At most 20 seconds remain until midnight, so 22 are enough for the limit to vanish while the
  // list stays open.
  WaitUntil([&] { return !IsShown(Row(pal.id, "Limit")); }, 22);
  // The division drops the part of the day that has passed, so the result is the next midnight:
  // second 172,805 gives (2 + 1) * 86,400 = 259,200.
  EXPECT_EQ(DataManager::Instance()->EndTimeSendGiftToday, (TimeStamp::SecondUTC() / OneDay + 1) * OneDay);
  OpenGiftFor(pal.id);
  Tap("SendGift/Confirm");
  Tap(Row(pal.id, "Collect"));
  Wait(0.5);
  EXPECT_EQ(TextOf("Sent/Amount"), "1/10");
  EXPECT_EQ(TextOf("Received/Amount"), "1/10");
  Tap("HomeTab");
  EXPECT_TRUE(WaitUntil(IsDialogOpen<RewardDistributeDialog>)) << "the coins fly to their counter";
}

TEST_F(FriendsScreenTest, AnOpenListOffersTheGiftsOfTheNextDay) {
  // The same sum as in the test above, but with 40 seconds left, as sending, claiming and
  // refetching must all happen before midnight.
  End(Ending::Quit, static_cast<double>(2 * OneDay - TimeStamp::SecondUTC() % OneDay - 40));
  StartLoggedIn();
  const account_steps::Somebody pal = AddFriends(1)[0];
  account_steps::OpenFriends(*this);
  OpenGiftFor(pal.id);
  Tap("SendGift/Confirm");
  Wait(0.5);
  // Speaks to the backend as the pal, who has no device of his own in this test.
  const auto ask = [&](const char* path, const nlohmann::json& request) {
    return nlohmann::json::parse(Backend().Call(pal.name, path, request.dump()).body);
  };
  // This is Anna's id at the log-in provider, which socialIds expects, while pal.id is an id of
  // the backend.
  const std::string anna = FacebookSignInSocialService::Instance().UserId();
  const nlohmann::json friends =
      ask("account/get_users_by_social", {{"provider", "facebook"}, {"userId", pal.id}, {"socialIds", {anna}}})["users"];
  // users[0] is Anna as the pal sees her, and receiveGift is the gift she has just sent. Claiming
  // it moves her button to "Collected", the state that must end with the day.
  ask("users/claimed_gift", {{"giftId", friends[0]["receiveGift"]["giftId"]}});
  Refetch();
  OpenGiftFor(pal.id);
  EXPECT_EQ(TextOf("SendGift/Confirm"), "Collected");

  // 42 seconds pass midnight for certain, since no more than 40 were left. There is no Refetch
  // afterwards, so the open list has to offer the new day's gift by itself.
  Wait(42);
  OpenGiftFor(pal.id);
  EXPECT_TRUE(Get<Button>("SendGift/Confirm").IsInteractable()) << TextOf("SendGift/Confirm");
}

TEST_F(FriendsScreenTest, AFriendWhoFollowedTheInvitationStaysInvited) {
  StartLoggedIn();
  account_steps::Somebody pal = AddFriends(1)[0];
  pal.FollowInvitation(User().referralCode);
  // Both lists deliver the same person under one id. Whichever is loaded last must keep the mark
  // that the other has set, so both flags are checked on the same entry.
  account_steps::OpenFriends(*this, "ReferralTab");
  account_steps::OpenFriends(*this);
  SocialHandleManager& accounts = *SocialHandleManager::Instance();
  EXPECT_TRUE(accounts.SocialUserData().At(pal.id)->IsReferralUser);
  EXPECT_TRUE(accounts.SocialUserData().At(pal.id)->FBUser);
}

TEST_F(FriendsScreenTest, ALogInThatFailsSaysSo) {
  StartInLobby({.level = 4});
  account_steps::OpenFriends(*this);
  // The network goes only after the screen is open, so the message comes from the log-in and not
  // from loading the list.
  SetOnline(false);
  Tap("LoginOffer/LogIn");
  ASSERT_TRUE(WaitFor("Login failed", 3));
  Wait(0.3);
  Tap("InfoDialog/Ok");
}

TEST_F(FriendsScreenTest, WithoutANetworkEachGiftSaysWhatItLacks) {
  StartLoggedIn();
  const account_steps::Somebody pal = AddGenerousFriend();
  // Both tabs are visited while there is a network, so that their rows exist when it goes.
  account_steps::OpenFriends(*this, "ReferralTab");
  account_steps::OpenFriends(*this);
  SetOnline(false);
  // Unlike Tap, this expects the "NO INTERNET" dialog after the tap and closes it, so that the
  // next button can be reached.
  const auto tap = [&](const std::string& widget) {
    Tap(widget);
    Wait(0.5);
    ASSERT_TRUE(IsShown("NO INTERNET")) << widget;
    Tap("ProblemExplanationDialog/Ok");
    Wait(0.5);
  };
  tap(Row(pal.id, "Collect"));
  OpenGiftFor(pal.id);
  tap("SendGift/Confirm");
  Tap("SocialFriendsView/ReferralTab");
  Wait(0.7);
  tap(Row(pal.id, "Claim"));
}

TEST_F(FriendsScreenTest, RefusalsPayNothingAndAFailedSyncEnds) {
  StartLoggedIn();
  account_steps::Somebody pal = AddFriends(1)[0];
  pal.SendGiftTo(User().UserId);
  // Given without a count, this fault lasts until Heal(), so every attempt to look up friends
  // after the restart meets it. The status still has to become Synchronized.
  Backend().Fail("get_users_by_social", {Fault::Status, 500});
  Restart();
  WaitUntil([] { return SocialHandleManager::Instance()->SyncStatus() == EFriendSyncStatus::Synchronized; }, 10);
  Backend().Heal();
  Wait(1);
  account_steps::OpenFriends(*this);
  const int coins = User().coins;
  for (const auto& [status, message] :
       {std::pair(470, "Claim Gift Error!\nHas not gift! Please try later!"), {471, "Claim Gift Error!\nGift has claimed!"}}) {
    // The count of 1 refuses just the next request. The gift stays uncollected on the backend, so
    // the same button can be tapped again for the second status.
    Backend().Fail("claimed_gift", {Fault::Status, status}, 1);
    Tap(Row(pal.id, "Collect"));
    Wait(0.5);
    EXPECT_EQ(TextOf("InfoDialog/Description"), message);
    Tap("InfoDialog/Ok");
  }
  Backend().Fail("send_gift", {Fault::Status, 470}, 1);
  OpenGiftFor(pal.id);
  Tap("SendGift/Confirm");
  WaitFor("Send Gift Error!\nPlease try this later!", 1);
  EXPECT_EQ(User().coins, coins);
  // A refused gift uses up neither quota, so both counters stay at 0.
  EXPECT_EQ(TextOf("Sent/Amount"), "0/10");
  EXPECT_EQ(TextOf("Received/Amount"), "0/10");
}

TEST_F(FriendsScreenTest, WhatTheBackendGrantedIsPaidOnceThoughItsFirstAnswerIsLost) {
  StartLoggedIn();
  // Ben isn't bound to "facebook", so his row is found in ReferralTab only.
  account_steps::Somebody pal = AddFriends(1)[0], invited(Backend(), "Ben", Config().referralConfigData->level);
  pal.SendGiftTo(User().UserId);
  invited.FollowInvitation(User().referralCode);
  const int coins = User().coins;
  // With LostAnswer the backend does its work and the game hears nothing. The game has to ask
  // again, and the repeated request must pay what was granted the first time, once.
  for (const char* path : {"claimed_gift", "send_gift", "invitation_claimed"}) Backend().Fail(path, {Fault::LostAnswer}, 1);

  account_steps::OpenFriends(*this);
  OpenGiftFor(pal.id);
  Tap("SendGift/Confirm");
  Wait(1.5);
  EXPECT_EQ(TextOf("Sent/Amount"), "1/10");
  Tap(Row(pal.id, "Collect"));
  Wait(1.5);
  EXPECT_EQ(User().coins, coins + 100);
  account_steps::OpenFriends(*this, "ReferralTab");
  Tap(Row(invited.id, "Claim"));
  Wait(1.5);
  EXPECT_EQ(User().coins, coins + 100 + 2000);
}

TEST_F(FriendsScreenTest, WhatTheListShowsAsTakenHasBeenPaidThoughAllItsAnswersWereLost) {
  StartLoggedIn();
  account_steps::Somebody invited(Backend(), "Ben", Config().referralConfigData->level);
  invited.FollowInvitation(User().referralCode);
  const int coins = User().coins;
  Backend().Fail("invitation_claimed", {Fault::LostAnswer});
  account_steps::OpenFriends(*this, "ReferralTab");
  Tap(Row(invited.id, "Claim"));
  // Gives the game time to stop asking and show its dialog. At this point the backend has granted
  // the reward, but the player doesn't have it.
  Wait(30);
  Tap("ProblemExplanationDialog/Ok");
  EXPECT_EQ(User().coins, coins);
  Backend().Heal();
  // Loading the lists again tells the game that the reward counts as taken. It must be paid by
  // then, or the missing Claim button would leave the player with nothing.
  for (const char* tab : {"FriendsTab", "ReferralTab"}) account_steps::OpenFriends(*this, tab);
  EXPECT_FALSE(IsShown(Row(invited.id, "Claim")));
  EXPECT_EQ(User().coins, coins + 2000);
  Kill();
  Wait(1);
  EXPECT_EQ(User().coins, coins + 2000);
  errors.clear();
}

// The game asks a silent backend again, and restarts meanwhile, as after a night.
TEST_F(FriendsScreenTest, WhatTheListShowsAsTakenHasBeenPaidThoughTheGameHasRestarted) {
  StartLoggedIn();
  const account_steps::Somebody pal = AddGenerousFriend();
  const int coins = User().coins;
  account_steps::OpenFriends(*this);
  // Silent means that the backend never receives the request, so nothing is granted yet. Only the
  // first request is lost, and the one repeated after the restart gets an answer.
  Backend().Fail("claimed_gift", {Fault::Silent}, 1);
  Tap(Row(pal.id, "Collect"));
  Wait(1);
  RestartManager::Instance()->RestartApp();
  account_steps::WaitForRestart(*this);
  // The silent request counts as asked too, so a size of 2 means that the restarted game has sent
  // one more without a tap.
  ASSERT_TRUE(WaitUntil([&] { return Backend().Asked("claimed_gift").size() == 2; }, 30, "the second request"));
  account_steps::OpenFriends(*this);
  Wait(1);
  EXPECT_FALSE(IsShown(Row(pal.id, "Collect")));
  EXPECT_EQ(User().coins, coins + 100);
}

TEST_F(FriendsScreenTest, ARowThatIsBehindTheBackendPaysNothingAndLosesItsButton) {
  StartLoggedIn();
  account_steps::Somebody invited(Backend(), "Ben", Config().referralConfigData->level);
  invited.FollowInvitation(User().referralCode);
  account_steps::OpenFriends(*this, "ReferralTab");
  const int coins = User().coins;
  // The backend says that this reward is taken already. The row gives way without paying, and
  // errors stays empty because such an answer is no malfunction.
  Backend().Fail("invitation_claimed", {Fault::Status, 471});
  Tap(Row(invited.id, "Claim"));
  Wait(1);
  EXPECT_FALSE(IsShown(Row(invited.id, "Claim")));
  EXPECT_EQ(User().coins, coins);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(FriendsScreenTest, ARewardForWhichTheDiskHasNoRoomIsKeptByTheBackend) {
  StartLoggedIn();
  account_steps::Somebody invited(Backend(), "Ben", Config().referralConfigData->level);
  invited.FollowInvitation(User().referralCode);
  // The 2000 for the invitation are included from here on, so the checks below all compare with
  // the same sum.
  const int coins = User().coins + 2000;
  account_steps::OpenFriends(*this, "ReferralTab");
  SetDiskFull(true);
  Tap(Row(invited.id, "Claim"));
  Wait(1);
  EXPECT_EQ(User().coins, coins);
  SetDiskFull(false);
  // The killed game couldn't save the reward, so the first start shows that it isn't lost, and the
  // second that it isn't added again.
  for (int start = 0; start < 2; start++) {
    Kill();
    Wait(1);
    EXPECT_EQ(User().coins, coins);
  }
}

TEST_F(FriendsScreenTest, WhatWasAskedForBeforeAKillIsPaidOnceOrStaysOnOffer) {
  StartLoggedIn();
  // Both totals run through all three rounds. Each round adds 2100 coins and 30 gems, so after the
  // third they are 6300 and 90 higher.
  int coins = User().coins, gems = User().gems;
  // The backend has granted the claim, has never received it, or something else has answered instead of the backend.
  for (const Fault::Kind fault : {Fault::LostAnswer, Fault::Silent, Fault::Garbage}) {
    account_steps::Somebody pal(Backend(), "Pal " + std::to_string(fault), Config().referralConfigData->level);
    pal.Bind("facebook");
    pal.FollowInvitation(User().referralCode);
    pal.SendGiftTo(User().UserId);
    // "claimed" is part of both "claimed_gift" and "invitation_claimed", so one call covers the
    // gift and the invitation.
    Backend().Fail("claimed", {fault});
    account_steps::OpenFriends(*this, "ReferralTab");
    Tap(Row(pal.id, "Claim"));
    // A silent backend gives no answer to complain about, so that round goes on without waiting
    // for the dialog.
    if (fault != Fault::Silent && WaitFor("ProblemExplanationDialog/Ok", 15)) Tap("ProblemExplanationDialog/Ok");
    account_steps::OpenFriends(*this);
    Tap(Row(pal.id, "Collect"));
    SetOnline(false);
    // The first start after three days is still offline, so nothing can be settled in it. Only the
    // Kill() after the network returns lets the game reach the healed backend.
    Kill(3 * OneDay);
    Backend().Heal();
    SetOnline(true);
    Kill();
    // After a lost answer the backend has granted both rewards, and they must arrive without
    // another tap. In the other rounds nothing was granted, so the coins are unchanged and both
    // buttons must still work.
    if (fault != Fault::LostAnswer) {
      EXPECT_EQ(User().coins, coins);
      account_steps::OpenFriends(*this, "ReferralTab");
      Tap(Row(pal.id, "Claim"));
      Wait(1);
      account_steps::OpenFriends(*this);
      Tap(Row(pal.id, "Collect"));
      Wait(1);
    }
    coins += 100 + 2000, gems += 30;
    for (int start = 0; start < 2; start++) {
      Kill();
      Wait(1);
      EXPECT_EQ(User().coins, coins) << fault;
      EXPECT_EQ(User().gems, gems) << fault;
      EXPECT_EQ(TextOf("LobbyMainView/Gems"), std::to_string(gems));
    }
  }
}

// The phone has a network, but the backend is down.
TEST_F(FriendsScreenTest, WhoeverTapsForAGiftHearsWhenThereIsNoAnswer) {
  StartLoggedIn();
  const account_steps::Somebody pal = AddGenerousFriend();
  const std::pair<const char*, std::vector<std::string>> taps[] = {{"ReferralTab", {Row(pal.id, "Claim")}},
                                                                   {"FriendsTab", {Row(pal.id, "Collect")}},
                                                                   {"FriendsTab", {Row(pal.id, "Send"), "SendGift/Confirm"}}};
  for (const auto& [tab, buttons] : taps) {
    account_steps::OpenFriends(*this, tab);
    // The empty path matches every request. It is set after the tab has opened, so that there is a
    // row to tap, and is healed before the next tab is loaded.
    Backend().Fail("", {Fault::Refused});
    for (const std::string& button : buttons) Tap(button);
    EXPECT_TRUE(WaitFor("ProblemExplanationDialog/NoInternet", 15)) << buttons.front();
    Tap("ProblemExplanationDialog/Ok");
    Backend().Heal();
  }
  errors.clear();
}

TEST_F(FriendsScreenTest, ASlowServerLeavesNoTapUnanswered) {
  StartLoggedIn();
  const account_steps::Somebody pal = AddGenerousFriend();
  Refetch();
  for (const char* button : {"Collect", "Send", "Claim"}) {
    account_steps::OpenFriends(*this, button == std::string("Claim") ? "ReferralTab" : "FriendsTab");
    // Three seconds are long enough to see the waiting mark after two frames, and the Wait(4)
    // below outlasts them.
    Backend().latency = 3;
    Tap(Row(pal.id, button));
    if (IsShown("SendGift/Confirm")) Tap("SendGift/Confirm");
    Frames(2);
    EXPECT_TRUE(IsShown(Row(pal.id, button + std::string("/Waiting")))) << button;
    Backend().latency = 0;
    Wait(4);
    EXPECT_FALSE(IsShown(Row(pal.id, button + std::string("/Waiting")))) << button;
  }
}

// The phone has a network, and Anna has friends, but the backend doesn't tell who they are.
TEST_F(FriendsScreenTest, AListThatCannotBeLoadedClaimsNothingAndCanBeAskedForAgain) {
  StartLoggedIn();
  account_steps::Somebody pal = AddFriends(15)[0];
  pal.FollowInvitation(User().referralCode);
  for (const char* path : {"login/friends", "get_invited_users"}) Backend().Fail(path, {Fault::Refused});
  // The restart drops the lists that were loaded before the fault, so both tabs have to ask and
  // fail.
  Restart();
  Wait(1);
  for (const char* tab : {"FriendsTab", "ReferralTab"}) {
    account_steps::OpenFriends(*this, tab);
    Wait(5);
    EXPECT_TRUE(IsShown("The list couldn’t load")) << tab;
    // The texts for an empty list would be untrue here, as Anna has fifteen friends and one
    // invited player.
    EXPECT_FALSE(IsShown("Friends who play will show up here") || IsShown("You haven't referred anyone yet")) << tab;
  }
  Backend().Heal();
  // The loop ended on ReferralTab, so Retry loads that list, and the pal's Status is looked for
  // first.
  Tap("Nobody/Retry");
  Wait(0.5);
  EXPECT_TRUE(IsShown(Row(pal.id, "Status")));
  account_steps::OpenFriends(*this);
  EXPECT_TRUE(IsShown(Row(pal.id, "Send")));
  errors.clear();
}

TEST_F(FriendsScreenTest, ARewardThatComesOnceThePlayerHasLeftShowsOnTheCounters) {
  StartLoggedIn();
  for (const auto& [name, way, counter] :
       {std::tuple("Pal", "Items/HomeTab", "LobbyMainView/Coins"), {"Pia", "Items/ShopTab", "ShopView/Coins"}}) {
    // Each way of leaving needs a new friend, because the rewards of the first have been taken.
    const account_steps::Somebody pal = AddGenerousFriend(name);
    for (const auto& [tab, button] : {std::pair("ReferralTab", "Claim"), {"FriendsTab", "Collect"}}) {
      account_steps::OpenFriends(*this, tab);
      const int coins = User().coins;
      Backend().latency = 1;
      Tap(Row(pal.id, button));
      Tap(way);
      Wait(0.7);
      // The answer takes one second, so after 0.7 the player has left the tab and nothing is paid
      // yet. Without this check the reward could have come before the screen changed.
      ASSERT_EQ(User().coins, coins);
      Wait(2);
      Backend().latency = 0;
      EXPECT_GT(User().coins, coins);
      EXPECT_EQ(TextOf(counter), Util::NumberToFormattedTextWithSpace(User().coins)) << button << ", " << way;
    }
  }
}

TEST_F(FriendsScreenTest, WhoeverHasNoFriendsThereYetCanInviteThemOnBothTabs) {
  StartLoggedIn();
  for (const char* tab : {"FriendsTab", "ReferralTab"}) {
    account_steps::OpenFriends(*this, tab);
    EXPECT_TRUE(IsShown("Invitation/Invite")) << tab;
    EXPECT_FALSE(IsShown("Quotas")) << tab;
  }
  // The temporary goes at the end of the statement, but the account it has created stays on the
  // backend.
  account_steps::Somebody(Backend(), "Pal", 3).Bind("facebook");
  Refetch();
  account_steps::OpenFriends(*this);
  EXPECT_TRUE(IsShown("Quotas"));
  EXPECT_FALSE(IsShown("Invitation/Invite"));
}

TEST_F(FriendsScreenTest, ALongListCanBeSearchedAndTheSearchStaysWithinReach) {
  StartLoggedIn();
  // Fourteen friends are one too few for the search bar, and Zola is the fifteenth.
  const auto people = AddFriends(14);
  account_steps::OpenFriends(*this);
  EXPECT_FALSE(IsShown("SearchBar"));
  account_steps::Somebody(Backend(), "Zola", 2).Bind("facebook");
  Refetch();
  Tap("SearchBar/Search");
  Type("zola");
  EXPECT_TRUE(IsShown("No friends found"));
  // Selecting everything makes the next text replace the old one. "l 12" is found in the middle of
  // "Pal 12" and not in "Pal 13".
  Press(Key::SelectAll);
  Type("l 12");
  EXPECT_TRUE(IsShown(Row(people[12].id, "Send")));
  EXPECT_FALSE(IsShown(Row(people[13].id, "Send")));
  Refetch();
  EXPECT_TRUE(IsShown("SearchBar"));
}

TEST_F(FriendsScreenTest, AnInvitedPlayerReachesTheLevelAndTheInviterIsPaidOnce) {
  // Nobody logs in here, so there is no log-in reward, and the final 3000 coins are these 1000
  // plus 2000 for the invitation.
  StartInLobby({.level = 4, .coins = 1000, .gems = 0});
  account_steps::OpenFriends(*this, "ReferralTab");
  EXPECT_TRUE(IsShown("You haven't referred anyone yet"));
  Tap("Invitation/Invite");
  Wait(0.3);
  const std::string link = Device::ClipboardText();

  std::string benId;
  OtherDevice ben(*this);
  ben.Do([&](GameStage& his) {
    // The link has to be in place before Start(), as the game looks for it when it is opened.
    LocalAttribution::OpenAppWith(link);
    his.Start();
    his.Wait(0.5);
    benId = User().UserId;
  });
  // Anna now opens her own link at each start. The one submit_invitation counted below is Ben's.
  onEveryLife = [&] { LocalAttribution::OpenAppWith(link); };
  Restart();
  Wait(1);
  EXPECT_EQ(Backend().Asked("submit_invitation").size(), 1U) << "nobody invites themselves";
  account_steps::OpenFriends(*this, "ReferralTab");
  EXPECT_TRUE(IsShown(Row(benId, "Status")));
  EXPECT_FALSE(IsShown(Row(benId, "Claim")));

  ben.Do([&](GameStage& his) {
    // Ben's level is raised by hand and sent to the backend. The call isn't awaited, so the short
    // wait lets it arrive before Anna's game restarts.
    User().level = Config().referralConfigData->level;
    RequestManager::SaveUserLevelAsync().RunWithoutAwait();
    his.Wait(0.3);
  });
  Restart();
  Wait(1);
  account_steps::OpenFriends(*this);
  EXPECT_TRUE(IsShown("ReferralTab/Badge"));
  account_steps::OpenFriends(*this, "ReferralTab");
  DoubleTap(*this, Row(benId, "Claim"));
  Kill();
  Wait(1);
  account_steps::OpenFriends(*this, "ReferralTab");
  EXPECT_FALSE(IsShown(Row(benId, "Claim")));
  EXPECT_EQ(User().coins, 3000);
  EXPECT_EQ(User().gems, 30);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(FriendsScreenTest, AnInvitationIsKeptUntilTheBackendHasAnswered) {
  // Each entry is a way in which a first launch can go wrong. It leaves the game running with a
  // backend that answers again, so the checks after it are the same for all.
  const std::pair<const char*, std::function<void(GameStage&)>> firstLaunches[] = {
      {"each answer takes six seconds",
       [](GameStage& his) {
         his.Backend().latency = 6;
         his.Start();
         his.Wait(40);
       }},
      {"the request fails",
       [](GameStage& his) {
         his.Backend().Fail("submit_invitation", {Fault::Status, 500});
         his.Start();
         his.Wait(1);
         his.Backend().Heal();
         his.Restart();
       }},
      {"killed before the answer",
       [](GameStage& his) {
         his.Backend().Fail("submit_invitation", {Fault::Silent});
         his.Start();
         // The backend is healed before the kill, so the next start can deliver the invitation
         // that was kept.
         his.Backend().Heal();
         his.Kill();
       }},
  };
  const account_steps::Somebody anna(Backend(), "Anna", 4);
  const std::string code = *Backend().Player(anna.id)->UserReferralCode->ReferralCode;
  for (const auto& [trouble, launch] : firstLaunches) {
    SCOPED_TRACE(trouble);
    // A new device in each round makes every launch a first one.
    OtherDevice ben(*this);
    ben.Do([&](GameStage& his) {
      LocalAttribution::OpenAppWith("https://link?referrer=" + code + "&from=" + anna.id);
      launch(his);
      his.Wait(1);
      Backend().latency = 0;
      const HttpResponse invited = Backend().Call(anna.name, "users/get_invited_users?userId=" + anna.id);
      EXPECT_NE(invited.body.find(User().UserId), std::string::npos) << invited.body;
      // Once the backend has answered, the kept invitation must be forgotten, so another start may
      // not raise this number.
      const size_t asked = Backend().Asked("submit_invitation").size();
      his.Restart();
      his.Wait(1);
      EXPECT_EQ(Backend().Asked("submit_invitation").size(), asked) << "it has been answered";
    });
  }
  errors.clear();
}

Task<HttpResponse> NoPicture() {
  // Yielding first means that the answer comes after the call has returned, as it would from a
  // network.
  co_await Yield();
  co_return HttpResponse{.error = "There is no picture"};
}

// Pictures of real log-in providers, whose addresses the stand-ins never use.
TEST_F(FriendsScreenTest, PicturesComeFromTheLogInProvidersAndNotFromAnybodyElse) {
  StartLoggedIn();
  std::vector<std::string> asked;
  Http::SetRoute([&](const HttpRequest& request) {
    asked.push_back(request.url);
    return NoPicture();
  });
  std::vector<std::string> faces;
  const auto content = ReadBuiltInContent();
  for (const std::string& host : content->accountPictureHosts) faces.push_back(host + "/face.png");
  ASSERT_FALSE(faces.empty());
  for (const std::string& face : faces) AssetManagementService::Instance()->LoadImage(face, {}, false, false);
  AssetManagementService::Instance()->LoadImage("https://stranger.example/face.png", {}, false, false);
  Wait(0.2);
  // The route sees every request of the game, so all but the pictures are dropped. Comparing with
  // the whole list then also proves that the stranger's host was never asked.
  std::erase_if(asked, [](const std::string& url) { return !url.ends_with("/face.png"); });
  EXPECT_EQ(asked, faces);
}

TEST_F(FriendsScreenTest, LinksWaitForTheEndOfLoadingAndComeNewestFirst) {
  DeferredDeepLinkingManager& links = *DeferredDeepLinkingManager::Instance();
  std::vector<std::string> codes;
  links.OnDeeplinkEvent.AddOnce(
      [&](DeferredDeepLinkingManager&, const DeeplinksData& link) { codes.push_back(link.Params.At("referral")); });
  // Only the first and last texts are objects with a referring_user_id. The three between must be
  // dropped without disturbing the others.
  for (const char* passthrough : {R"({"referring_user_id": "old"})", "", "[1]", "null", R"({"referring_user_id": "new"})"})
    links.OnDeepLinkResolved("https://link", passthrough, false);
  Frames(3);
  EXPECT_TRUE(codes.empty());
  // Until this flag is set the links are held back. Then the newest comes first and alone, and the
  // older one follows in a later frame.
  DataManager::Instance()->IsLoadingSceneCompleted = true;
  Frames();
  EXPECT_EQ(codes, std::vector<std::string>{"new"});
  Frames(3);
  EXPECT_EQ(codes, (std::vector<std::string>{"new", "old"}));
}

}  // namespace
}  // namespace ludo
