/*
 * Lets a device fall behind the account on the backend and checks that the account's balances win,
 * while gains made without a network still reach it once. One fixture swaps in a folder copied
 * earlier; the other mostly fills the disk, so that gains reach the backend but not the files. The
 * tests then start the game with or without a network, play, and compare what the player has with
 * sums they keep themselves. The game has to be ended before its folder is replaced.
 */
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "lobby/main/lobby_main_view.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "screens/shop/shop_view.h"
#include "start_stage.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

const PreparedPlayer Grown{.level = 3, .exp = 7, .coins = 4321, .gems = 77, .cities = 2, .items = {{"dice_clay", 2}}};

// A phone that was restored from a backup.
class OlderCopyTest : public StartStage {
 protected:
  // Copies the folder between two runs, then lets the second run earn 50 coins, 100 gems and a
  // die. Putting the copy back leaves the device behind the account by exactly these gains.
  void SetUp() override {
    StartStage::SetUp();
    StartInLobby(Grown);
    DataManager::Instance()->SaveUserData();
    Wait(1);
    End(Ending::Quit);
    const std::filesystem::path copy = Folder().string() + ".copy";
    std::filesystem::copy(Folder(), copy, std::filesystem::copy_options::recursive);
    Start();
    ComeBackFromMatch({.coins = 50, .gems = 100, .items = {{"dice_clay", 1}}});
    Wait(1);
    belongings = Belongings();
    End(Ending::Quit);
    // The folder has to go first, because a directory can't be renamed onto one that still has
    // files on every platform.
    std::filesystem::remove_all(Folder());
    std::filesystem::rename(copy, Folder());
  }

  // Plays without a network for so long that the device has counted more saves than the backend.
  void PlayWithoutNetwork() {
    SetOnline(false);
    Start();
    // Without a real difference here, the later comparisons with the account would prove nothing.
    EXPECT_NE(Belongings(), belongings);
    for (int save = 0; save < 50; save++) DataManager::Instance()->SaveUserData();
  }

  std::string belongings;  // the belongings in the account
};

TEST_F(OlderCopyTest, TakesNothingFromTheAccount) {
  // The second start works with what the first one left on the disk, so a wrong save would show
  // there.
  for (int start = 0; start < 2; start++) {
    Start();
    EXPECT_EQ(Belongings(), belongings);
    DataManager::Instance()->SaveUserData();
    Wait(1);
    // 77 + 100 = 177 gems: the save made after starting from the copy with 77 must not lower the
    // account.
    EXPECT_EQ(Backend().Player(User().UserId)->Gems, Grown.gems + 100);
    End(Ending::Killed);
  }
}

TEST_F(OlderCopyTest, GivesWayAsSoonAsThereIsANetwork) {
  PlayWithoutNetwork();
  SetOnline(true);
  DataManager::Instance()->SaveUserData();
  Wait(12);
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_EQ(Belongings(), belongings);
  // Kill needs no Start after it, unlike End; the balances can be read at once.
  Kill();
  EXPECT_EQ(Belongings(), belongings);
}

TEST_F(OlderCopyTest, GivesWayAtTheNextStart) {
  PlayWithoutNetwork();
  End(Ending::Quit);
  SetOnline(true);
  for (int start = 0; start < 2; start++) {
    Start();
    EXPECT_EQ(Belongings(), belongings);
    End(Ending::Killed);
  }
}

// A device whose data is older than the account, because its disk was full or a backup was restored.
class StrayingCopyTest : public StartStage {
 protected:
  using Amounts = std::map<std::string, int>;

  // A map rather than a text, so that tests can add up differences per entry. Items the player
  // lacks are listed with 0, so looking up an earlier amount with at() finds them.
  static Amounts Had() {
    Amounts had{{"coins", User().coins}, {"gems", User().gems}, {"exp", User().exp}};
    for (const auto& [type, items] : Config().collectionItemsData)
      for (const auto& item : items) had[item->id] = CountOf(item->id);
    return had;
  }

  static LudoGameController* Match() { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); }
  // Can be polled before there is a match: the cast gives null without a controller or with one of
  // another type, and the null check comes first.
  static bool IsMatchOn() { return Match() && Match()->IsGameStarted() && Match()->OwnerPlayer(); }

  // A failed ASSERT leaves only this function, not the test that called it.
  void BeginMatch() {
    StartMatch({.playersCount = 2});
    ASSERT_TRUE(WaitUntil(IsMatchOn, 30));
    Wait(1);
  }

  // Starts without a network, with a copy that lacks the account's last gains. Returns the account's balances.
  Amounts Stray(const PreparedPlayer& player) {
    // The first save is on the disk before it fills up, so only the later gains are missing there.
    // With Grown the copy keeps 77 gems while the account has 177. The network goes off before
    // Start, or the account could answer at once.
    StartInLobby(player);
    DataManager::Instance()->SaveUserData();
    Wait(1);
    SetDiskFull(true);
    ComeBackFromMatch({.coins = 50, .gems = 100});
    Wait(1);
    const Amounts account = Had();
    End(Ending::Killed);
    SetDiskFull(false);
    SetOnline(false);
    Start();
    return account;
  }
  // Deletes everything, so that the next player has a new device.
  void ForgetPlayer() {
    End(Ending::Killed);
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }

  // Returns the balances after the match.
  Amounts WinMatch() {
    // Needs a running match. The owner is entered as finished directly instead of playing, and the
    // balances are read once the finish dialog is there.
    Match()->CurrentRoom()->AddFinishedPlayer(Match()->OwnerPlayer()->SlotIndex);
    EXPECT_TRUE(WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 10));
    Frames(2);
    return Had();
  }
};

TEST_F(StrayingCopyTest, WhatItWinsWithoutANetworkReachesTheAccountOnce) {
  for (const bool isBackup : {false, true}) {
    SCOPED_TRACE(isBackup ? "backup" : "full disk");
    StartInLobby(Grown);
    DataManager::Instance()->SaveUserData();
    Wait(1);
    const Amounts atFirst = Had();
    const std::filesystem::path copy = Folder().string() + ".copy";
    if (isBackup) {
      End(Ending::Quit);
      std::filesystem::copy(Folder(), copy, std::filesystem::copy_options::recursive);
      Start();
    }
    // With a backup the disk does take the gains, but the folder is replaced below. Either way the
    // next start finds the balances of atFirst.
    SetDiskFull(!isBackup);
    ComeBackFromMatch({.coins = 50, .gems = 100, .items = {{"dice_clay", 1}}});
    Wait(1);
    Amounts expected = Had();
    End(Ending::Killed);
    SetDiskFull(false);
    if (isBackup) {
      std::filesystem::remove_all(Folder());
      std::filesystem::rename(copy, Folder());
    }

    SetOnline(false);
    Start();
    EXPECT_EQ(Had(), atFirst);
    for (int match = 0; match < 2; match++) {
      // Read before the match begins, so that whatever its start changes counts too. If coins go
      // from 4321 to 4521, expected grows by 200, on top of what the account already had.
      const Amounts before = Had();
      BeginMatch();
      for (const auto& [what, amount] : WinMatch()) expected[what] += amount - before.at(what);
      for (int save = 0; save < 20; save++) DataManager::Instance()->SaveUserData();  // together more saves than the account has had
      Kill();
    }
    // Used only when this match is won, two starts later.
    const Amounts before = Had();
    BeginMatch();
    End(Ending::Killed);

    // The disk can't store what the account adds now.
    SetDiskFull(true);
    SetOnline(true);
    Start();
    Wait(1);
    EXPECT_EQ(Had(), expected);
    End(Ending::Killed);
    SetDiskFull(false);
    SetOnline(false);
    Start();
    ASSERT_TRUE(WaitUntil(IsMatchOn, 30));
    // The full disk kept nothing of the merge, so this start had the copy's balances again and the
    // difference is the win alone. Otherwise the account's own gains would be counted twice.
    for (const auto& [what, amount] : WinMatch()) expected[what] += amount - before.at(what);
    Kill();
    End(Ending::Killed);

    SetOnline(true);
    int deaths = 0;
    // Each round dies at a later write and leaves its half-done files to the next, until one round
    // gets through.
    for (bool isDead = true; isDead; deaths++) {
      DieBeforeWrite(deaths + 1);
      Launch();
      WaitUntil([&] { return HasDied() || IsInLobby(); }, 30);
      Wait(1);
      isDead = HasDied();
      End(Ending::Killed);
    }
    // The last round, which survives, is counted too, so more than 2 means at least two real
    // deaths.
    EXPECT_GT(deaths, 2);
    for (int start = 0; start < 2; start++) {
      Start();
      Wait(1);
      EXPECT_EQ(Had(), expected);
      EXPECT_EQ(Backend().Player(User().UserId)->Coins, expected["coins"]);
      End(Ending::Killed);
    }
    ForgetPlayer();
  }
}

// The disk fills up during the first start with a network. So it has only the player without the id that the backend has given.
TEST_F(StrayingCopyTest, APlayerWhoBeganWithoutANetworkKeepsWhatOnlyTheAccountHas) {
  PreparedPlayer player = Grown;
  player.isOnline = false;
  StartInLobby(player);
  End(Ending::Quit);
  SetOnline(true);
  Launch();
  // Launch leaves the waiting to the test, which can thus fill the disk after this file is written
  // but before the first screen.
  ASSERT_TRUE(WaitUntil([this] { return exists(Folder() / "device_secret"); }));
  SetDiskFull(true);
  ASSERT_TRUE(WaitForFirstScreen());
  ComeBackFromMatch({.coins = 50, .gems = 100, .items = {{"dice_clay", 1}}});
  Wait(1);
  const Amounts account = Had();
  // The disk is not freed again, so these balances have to come from the account.
  for (int start = 0; start < 2; start++) {
    Kill();
    Wait(1);
    EXPECT_EQ(Had(), account);
    EXPECT_EQ(Backend().Player(User().UserId)->Coins, account.at("coins"));
  }
}

// The backend's answer may come while the match is being opened, or only when it is running.
TEST_F(StrayingCopyTest, GivesWayToTheAccountOnlyAfterTheMatchThatBeganMeanwhile) {
  for (const double secondsToAnswer : {0.04, 0.5, 2.0, 6.0}) {
    SCOPED_TRACE(secondsToAnswer);
    Amounts expected = Stray(Grown);
    const Amounts copy = Had();
    ASSERT_NE(copy, expected);

    TapAndWait("Play", 0.5);
    Backend().latency = secondsToAnswer;
    SetOnline(true);
    Tap("Start");
    // Longer than the slowest answer of 6 seconds, which therefore arrives before the latency is
    // lowered again.
    Wait(7);
    Backend().latency = 0.04;
    ASSERT_TRUE(WaitUntil(IsMatchOn, 30));
    // The same 12 seconds make the game give way in GivesWayAsSoonAsThereIsANetwork. Here the
    // match has to outlast them.
    Wait(12);
    ASSERT_TRUE(IsMatchOn());
    WinMatch();
    TappingPlayer anna(*this);
    ASSERT_TRUE(anna.PlayToLobby());
    EXPECT_GT(anna.taps["bonus card"], 0);
    // Only gains are carried over. If the copy had 4321 coins and ends with 4221, the account's
    // amount stays as it is; with 4521 it grows by 200.
    for (const auto& [what, amount] : Had()) expected[what] += std::max(0, amount - copy.at(what));
    Wait(11);
    ASSERT_TRUE(WaitForFirstScreen());
    EXPECT_EQ(Had(), expected);
    EXPECT_EQ(Backend().Player(User().UserId)->Coins, expected["coins"]);
    ForgetPlayer();
  }
}

TEST_F(StrayingCopyTest, TheDailyGiftWaitsForTheAccount) {
  Amounts expected = Stray({.level = 5});
  const auto openGift = [this] {
    ViewManager::Instance()->Change<ShopView>();
    Wait(0.5);
    TapAndWait("TakeGift");
  };
  openGift();
  EXPECT_TRUE(IsShown("NO INTERNET"));
  TapAndWait("Ok");
  ViewManager::Instance()->Change<LobbyMainView>();
  SetOnline(true);
  // Leaves time to take over the account, so that the gift is added to its coins and not to the
  // copy's.
  Wait(20);
  openGift();
  TapAndWait("ClaimGift", 2);
  expected["coins"] += Config().currentDailyGiftData->rewardAmount;
  for (int start = 0; start < 2; start++) {
    EXPECT_EQ(Had(), expected);
    Kill();
    Wait(3);
  }
}

TEST_F(StrayingCopyTest, AMatchThatTheAccountHasEndedPaysNoSecondTime) {
  StartInLobby(Grown);
  BeginMatch();
  // The disk already has the running match but misses its end, so the next start can win it again.
  // The account has paid by then, and its balances must stay.
  SetDiskFull(true);
  const Amounts paid = WinMatch();
  Wait(1);
  End(Ending::Killed);
  SetDiskFull(false);
  SetOnline(false);
  Start();
  ASSERT_TRUE(WaitUntil(IsMatchOn, 30)) << "the disk has its table";
  WinMatch();
  End(Ending::Killed);
  SetOnline(true);
  Start();
  EXPECT_EQ(Had(), paid);
}

}  // namespace
}  // namespace ludo
