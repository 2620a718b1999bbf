/*
 * Plays one account on two devices, where the tablet takes it over while the phone is offline or
 * closed, and checks that what the phone brings later counts once. Code in a Do block acts on the
 * tablet, and the static accessors and singletons follow the active device. In ReturnTest,
 * ComeBack plays the way given by the parameter, and the other tests take one fixed path. The
 * order is mostly the same: the phone gains something, the tablet restores the account, the phone
 * returns and is told, and the tablet's state is checked.
 */
#include "accounts/social_handle_manager.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "data/records/user_profile.h"
#include "game/accounts/purse.h"
#include "lobby/main/lobby_main_view.h"
#include "race/leader_board_manager.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// In microseconds, 86'400'000'000 for a day. The literal is too large for a 32-bit int, so the
// product is computed in 64 bits and doesn't overflow.
constexpr int64_t Day = 24 * 3'600'000'000;

// The ways in which the phone comes back after some days without a network. Meanwhile the tablet has opened the account.
enum class Return { Running, Started, KilledAtTheNews, KilledAsAGuest, Twice };
// The names appear in the names of the tests through EnumName. A new way has to be added here and
// to the values of the suite at the same time.
LUDO_ENUM_NAMES(Return, Running, Started, KilledAtTheNews, KilledAsAGuest, Twice)

class ReturnTest : public testing::TestWithParam<Return> {
 protected:
  static constexpr const char* LoggedOut = "Logged Out";

  static void Win(GameStage& game, const MatchPrize& prize) {
    game.ComeBackFromMatch(prize);
    game.TapThrough();
    game.Wait(1);
  }
  // Goes from the message to the lobby of a new guest. The phone has to be running and online,
  // since the message comes from the contact with the backend.
  static void BeginAsGuest(GameStage& game) {
    game.WaitFor(LoggedOut, 30);
    game.Wait(1);
    game.Tap("InfoDialog/Ok");
    steps::WaitForRestart(game);
    game.Wait(3);
  }

  // Expects a phone that is running offline, with the account already open on the tablet. Running
  // and Twice learn of that within the game, and the other ways at a new start.
  void ComeBack() {
    if (GetParam() == Return::Running || GetParam() == Return::Twice) {
      phone.SetOnline(true);
      phone.WaitFor(LoggedOut, 30);
      phone.Wait(1);
    } else {
      phone.End(GameStage::Ending::Quit);
      phone.SetOnline(true);
      // While saves are refused, the phone can't deliver its winnings that way. It has to carry
      // them past the change to a guest and the kill, and deliver them at the start after Heal.
      if (GetParam() == Return::KilledAsAGuest) phone.Backend().Fail("save_user", {Fault::Refused});
      phone.Launch();
    }
    if (GetParam() == Return::KilledAtTheNews) {
      phone.WaitFor(LoggedOut, 30);
      phone.Wait(1);
      // The phone isn't started again on this way. What it has won has to be with the account, or
      // on its way there, before the message is answered.
      return phone.End(GameStage::Ending::Killed);
    }
    if (GetParam() == Return::Twice) {
      // A tap beside the message closes it without Ok, so the phone plays on as the former device.
      // It wins 7 more coins offline, and the message comes a second time once the network is
      // back.
      phone.TapAt({20, 20});
      phone.SetOnline(false);
      Win(phone, {.coins = 7});
      phone.SetOnline(true);
    }
    BeginAsGuest(phone);
    if (GetParam() == Return::KilledAsAGuest) {
      phone.End(GameStage::Ending::Killed);
      phone.Backend().Heal();
      phone.Start();
      phone.Wait(3);
    }
  }

  GameStage phone;
  OtherDevice tablet{phone};
};

TEST_P(ReturnTest, BringsHomeWhatThePhoneHasWonOnce) {
  const std::string key = "key_green";  // the cities cost more than two of these
  phone.StartInLobby({.level = 1, .coins = 1000, .gems = 20, .cities = 2});
  steps::LogIn(phone, "Google", "Anna");
  const std::string id = GameStage::User().UserId;
  phone.Wait(1);
  phone.SetOnline(false);
  Win(phone, {.coins = 300, .gems = 2, .exp = 30, .items = {{key, 1}}});
  // The sums below depend on this: the phone has to have reached level 2 and opened its chest
  // before the tablet does the same.
  ASSERT_EQ(GameStage::User().level, 2);

  Purse expected;
  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    game.TapThrough();
    EXPECT_EQ(GameStage::User().coins, 1000);
    Win(game, {.coins = 50, .exp = 30, .items = {{key, 1}}});
    EXPECT_EQ(GameStage::User().level, 2) << "both have had its chest";
    expected = Purse::Of(GameStage::User());
  });
  ComeBack();
  // Just the match prizes of the phone are added, 300 or 300 + 7 coins, and not its chest for
  // level 2, because the tablet has had that one itself. The late 30 exp lift the tablet from
  // level 2 to 3.
  expected.coins += GetParam() == Return::Twice ? 307 : 300;
  expected.gems += 2;
  expected.exp += 30;
  expected.level++;
  for (const bool isFirst : {true, false})
    tablet.Do([&](GameStage& game) {
      // Level 3 is new to the account, so its chest is paid on top, once. The second round expects
      // the same purse after another restart, so a repeated gain or chest would show.
      if (isFirst)
        for (const auto& reward : ChestData::GetRewardsData(DataManager::Instance()->GetLevelUpDataByLevel(2)->chests)) {
          if (reward->rewardType == RewardType::Coin) expected.coins += reward->rewardValue;
          if (reward->rewardType == RewardType::Gem) expected.gems += reward->rewardValue;
        }
      game.Restart();
      game.TapThrough();
      game.Wait(1);
      EXPECT_EQ(Purse::Of(GameStage::User()), expected);
      EXPECT_EQ(GameStage::CountOf(key), 2);
      EXPECT_EQ(Purse::Of(*game.Backend().Player(id)), expected);
    });
}

// Keeps the phone's win and its delivery apart, so that a test can bring the tablet into a certain
// state in between.
class LateIncome : public testing::Test {
 protected:
  // The phone wins without a network. Then the tablet takes over the account.
  void WinBeforeTheTabletTakesOver(int exp = 0) {
    phone.StartInLobby({.level = 5, .coins = 1000, .gems = 20});
    steps::LogIn(phone, "Google", "Anna");
    phone.SetOnline(false);
    phone.ComeBackFromMatch({.coins = 300, .gems = 2, .exp = exp});
    phone.TapThrough();
    tablet.Do([](GameStage& game) {
      game.Start();
      game.Wait(3);
      steps::Restore(game, "Anna");
      game.TapThrough();
    });
  }
  // Returns while the message is still open. The winnings have to get to the account without an
  // answer to it.
  void BringItBack() {
    phone.SetOnline(true);
    phone.WaitFor("Logged Out", 30);
    phone.Wait(1);
  }
  static void ExpectCoins(GameStage& game, const std::string& coins) { EXPECT_EQ(game.TextOf("LobbyMainView/Coins"), coins); }

  GameStage phone;
  OtherDevice tablet{phone};
};

TEST_F(LateIncome, ShowsOnTheCountersOfALobbyThatIsOpenAlready) {
  WinBeforeTheTabletTakesOver();
  // The tablet starts offline, so its lobby opens with the old 1000 coins. The counters then have
  // to go to 1000 + 300 coins and 20 + 2 gems without a restart.
  tablet.Do([](GameStage& game) {
    game.End(GameStage::Ending::Quit);
    game.SetOnline(false);
    game.Start();
    game.TapThrough();
  });
  BringItBack();
  tablet.Do([](GameStage& game) {
    ExpectCoins(game, "1 000");
    game.SetOnline(true);
    game.Wait(15);
    ExpectCoins(game, "1 300");
    EXPECT_EQ(game.TextOf("LobbyMainView/Gems"), "22");
  });
}

TEST_F(LateIncome, ComesAsSoonAsTheSettingsAskAboutTheAccountAndIsCelebratedThere) {
  WinBeforeTheTabletTakesOver(500);
  BringItBack();
  tablet.Do([](GameStage& game) {
    // The level is noted first, because the 500 exp can raise it by more than one. While the
    // settings are open, the coins are exactly 1000 + 300. The chests follow after closing,
    // together with the celebration.
    const int level = GameStage::User().level;
    game.Tap("TopBar/Settings");
    game.Wait(3);
    EXPECT_EQ(GameStage::User().coins, 1300);
    EXPECT_GT(GameStage::User().level, level);
    game.Tap("SettingDialog/Close");
    game.WaitFor("LevelUpDialog");
    game.TapThrough();
    EXPECT_EQ(DataManager::Instance()->userData->unclaimedLevel, 0);
    EXPECT_GT(GameStage::User().coins, 1300) << "the chests of the levels";
  });
}

// Even an empty gain must be kept in the journal. Otherwise the account could be asked for it again, or pay the prize of this match a
// second time.
TEST_F(LateIncome, IsRememberedThoughItWasNothing) {
  phone.StartInLobby({.coins = 1000});
  phone.SetOnline(false);
  // The account is made by hand and carries one gain with a name and no content. The kill follows
  // directly after it is received, so the entry has to be stored by then.
  UserDataModel account;
  const auto lost = std::make_shared<GainModel>();
  lost->Name = "prize-0123456789ab";
  account.Late = {lost};
  DataManager::Instance()->ReceiveLate(account);
  phone.Kill();
  EXPECT_TRUE(DataManager::Instance()->userData->journal.Has(lost->Name));
  EXPECT_EQ(GameStage::User().coins, 1000);
}

// The clock is set before the start, so that the game finds the race running. The race is joined
// before the log-in, so the account has it from the beginning.
void JoinRaceAsAnna(GameStage& phone) {
  phone.clock->SetUtc(Tuesday);
  phone.StartInLobby({.level = 6, .cities = 2});
  phone.WaitFor("JoinRace");
  phone.Wait(0.5);
  phone.Tap("JoinRace");
  phone.TapAndWait("SelectModeView/Close");
  steps::LogIn(phone, "Google", "Anna");
}

// The phone has 100 points online and 70 more offline. The tablet gets the account with 100 and
// adds 5, so the phone's 70 have to make it 175. The wins inside ComeBack bring no points, so this
// holds for all ways.
TEST_P(ReturnTest, BringsThePointsOfARaceToThatRaceOnce) {
  const auto points = [] { return LeaderBoardManager::Instance()->GetUserScore(); };
  const auto score = [](GameStage& game, int more) {
    LeaderBoardManager::Instance()->UpdateOwnerScore(more);
    Win(game, {.coins = 1});
  };
  JoinRaceAsAnna(phone);
  score(phone, 100);
  phone.SetOnline(false);
  score(phone, 70);
  EXPECT_EQ(points(), 170);

  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    game.TapThrough();
    EXPECT_EQ(points(), 100);
    score(game, 5);
  });
  ComeBack();
  for (int time = 0; time < 2; time++)
    tablet.Do([&](GameStage& game) {
      game.Restart();
      EXPECT_EQ(points(), 175);
    });
  // Two weeks later another race is running. Late points belong to the race in which they were
  // won, and must not be carried into this one.
  phone.clock->Advance(14 * Day);
  tablet.Do([&](GameStage& game) {
    game.Restart();
    EXPECT_EQ(points(), 0) << "in a later race";
  });
}

INSTANTIATE_TEST_SUITE_P(Ways, ReturnTest,
                         testing::Values(Return::Running, Return::Started, Return::KilledAtTheNews, Return::KilledAsAGuest, Return::Twice),
                         [](const auto& way) { return EnumName(way.param); });

// The player closes the message that the account is open on another device, and still buys something.
TEST(FormerDevice, SellsForTheAccount) {
  GameStage phone;
  OtherDevice tablet{phone};
  phone.StartInLobby({.level = 5, .cities = 2});
  steps::LogIn(phone, "Google", "Anna");
  phone.Wait(1);
  phone.End(GameStage::Ending::Quit);
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
  });
  phone.Launch();
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.TapAt({20, 20});
  phone.WaitForFirstScreen();
  // Opening the shop brings the message up again, so it is tapped away a second time before the
  // purchase.
  ViewManager::Instance()->Change<ShopView>();
  phone.WaitFor("Logged Out", 30);
  phone.Wait(0.5);
  phone.TapAt({20, 20});
  phone.Wait(0.5);
  phone.TapAndWait("ludo.coins.2");
  phone.TapAndWait("StorePay", 2);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);
  // The purchase belongs to the account, though it was made on the former device. The new guest
  // has just the 1000 coins of a beginner, and the tablet gets the 150'000 at its next start.
  EXPECT_EQ(GameStage::User().coins, 1000) << "of the guest";
  tablet.Do([](GameStage& game) {
    game.Restart();
    EXPECT_EQ(GameStage::User().coins, 1000 + 150'000);
  });
}

// Both devices show the race's result at the same time.
TEST(FormerDevice, ClaimsThePrizeOfARaceInVain) {
  GameStage phone;
  const auto claim = [](GameStage& game) {
    game.WaitFor("RacePlay");
    // A tap during this block would be lost, so the button is used after it has gone.
    game.WaitUntil([&] { return !game.IsShown("PreventTouch"); });
    game.Wait(0.5);
    EXPECT_EQ(game.TextOf("RacePlay"), "Claim");
    game.Tap("RacePlay");
  };
  JoinRaceAsAnna(phone);
  LeaderBoardManager::Instance()->UpdateOwnerScore(1000);
  phone.clock->Advance(6 * Day);  // the next race has begun
  phone.Wait(3);
  // The coins are noted before either device claims, so both are measured against the same amount.
  const int coins = GameStage::User().coins, prize = 150'000;
  OtherDevice tablet{phone};
  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    claim(game);
    EXPECT_EQ(GameStage::User().coins, coins + prize);
  });
  claim(phone);
  // The phone doesn't know yet that the tablet was first, so it shows the prize as well. The
  // account must have it once in the end: `coins` + 150'000, not + 300'000.
  EXPECT_EQ(GameStage::User().coins, coins + prize);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);
  tablet.Do([&](GameStage& game) {
    game.Restart();
    EXPECT_EQ(GameStage::User().coins, coins + prize);
  });
}

// The phone gets its account back together with what it has won meanwhile, but then can't reach the backend.
TEST(LatePoints, StayThoughTheyCameToAStartWithoutANetwork) {
  GameStage phone;
  OtherDevice tablet{phone};
  JoinRaceAsAnna(phone);
  // These 70 points are won without a network, so the tablet restores the account without them.
  // The phone delivers them before it becomes a guest.
  phone.SetOnline(false);
  LeaderBoardManager::Instance()->UpdateOwnerScore(70);
  phone.ComeBackFromMatch({.coins = 1});
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
  });
  phone.SetOnline(true);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);

  steps::OpenSheet(phone, "Google");
  steps::FillSheet(phone, "Anna");
  steps::Choose(phone, "Remote");
  phone.Wait(0.5);
  // The faults start after the account has come back to the phone and before the restart, so that
  // start has just what is stored on the device.
  for (const char* path : {"get_user", "config", "save_user"}) phone.Backend().Fail(path, {Fault::Refused});
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  // This match changes and saves the profile while the backend refuses, and the kill then ends the
  // game. The late points have to survive both.
  phone.ComeBackFromMatch({.coins = 1});
  phone.End(GameStage::Ending::Killed);
  phone.Backend().Heal();
  phone.Start();
  // Zero would mean that they were lost on the way, and 140 that they were counted twice.
  EXPECT_EQ(LeaderBoardManager::Instance()->GetUserScore(), 70);
}

}  // namespace
}  // namespace ludo
