/*
 * Checks that coins, gems and purchases stay right when the journal is too long to keep, the
 * network is away for months, or the account moves between phones and players. Tests fill the
 * journal with PlayMatches, end the game, change the network or the device, and compare the
 * balance with a sum worked out by hand. Further starts at the end show that nothing is paid
 * twice.
 */
#include "core/ui/view_manager.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/guid.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// Players who have played so much that their journal has forgotten its first entries.
class LongLifeTest : public GameStage {
 protected:
  // Writes one journal entry with its own id for each gain, then adds the total and saves once.
  // PlayMatches(300, 100) brings 30,000 coins, while with 0 coins the entries only push older ones
  // out.
  static void PlayMatches(int gains, int coins = 0) {
    for (int gain = 0; gain < gains; gain++) DataManager::Instance()->userData->List("prize-" + NewGuid(), {{"Coin", coins}});
    User().coins += gains * coins;
    DataManager::Instance()->SaveUserData();
  }
  void PlayMatchAndSpend(int gems) {
    // The gems change without an entry of their own, and the match that follows saves them.
    User().gems -= gems;
    PlayMatches(1);
    Wait(1);
  }
  // Takes the name of the store button to tap: "StorePay" pays at once, "StorePayLater" leaves the
  // order open. The pack is worth 150,000 coins.
  void BuyPack(const char* answer) {
    ViewManager::Instance()->Change<ShopView>();
    Wait(0.5);
    TapAndWait("ludo.coins.2");
    TapAndWait(answer, 2);
    if (IsShown("InfoDialog/Ok")) TapAndWait("InfoDialog/Ok");
    ViewManager::Instance()->Change<LobbyMainView>();
    Wait(1);
  }
  // For a phone whose account is now in use on another one. Confirming the message restarts the
  // game with a guest.
  void BeginAsGuest() {
    WaitFor("Logged Out", 30);
    Wait(1);
    Tap("InfoDialog/Ok");
    steps::WaitForRestart(*this);
    Wait(3);
  }
};

TEST_F(LongLifeTest, KeepsWhatIsDoneBeforeTheAccountIsHeardOf) {
  StartInLobby({.gems = 500});
  PlayMatches(600);
  PlayMatchAndSpend(0);
  End(Ending::Quit);
  Backend().Fail("get_user", {Fault::Refused});
  Start();
  // Three times 50 gems are spent while the account can't be fetched, so 500 must become 350 and
  // not be reset by the backend's older figure.
  for (int match = 0; match < 3; match++) PlayMatchAndSpend(50);
  Backend().Heal();
  Wait(20);
  EXPECT_EQ(User().gems, 350);
  Restart();
  EXPECT_EQ(User().gems, 350);
  EXPECT_EQ(Backend().Player(User().UserId)->Gems, 350);
}

TEST_F(LongLifeTest, KeepsMonthsWithoutANetwork) {
  StartInLobby({.gems = 500});
  PlayMatchAndSpend(0);
  End(Ending::Quit);
  SetOnline(false);
  Start();
  PlayMatches(3000);
  PlayMatchAndSpend(50);
  End(Ending::Quit);
  SetOnline(true);
  Start();
  EXPECT_EQ(User().gems, 450);
}

TEST_F(LongLifeTest, TheAccountHasEverythingAsSoonAsTheNetworkIsBack) {
  StartInLobby({.coins = 1000});
  End(Ending::Quit);
  SetOnline(false);
  Start();
  PlayMatches(1, 300);
  SetOnline(true);
  WaitUntil([] { return !GameData::IsOffline(); }, 15, "the account");
  // There is no restart and no further match, so the coins won offline must be sent as soon as the
  // account is there: 1000 + 300.
  Wait(0.3);
  EXPECT_EQ(Backend().Player(User().UserId)->Coins, 1300);
}

TEST_F(LongLifeTest, AllThatAFormerPhoneHasWonInMonthsComesToTheNext) {
  OtherDevice tablet(*this);
  StartInLobby({.level = 5, .coins = 1000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  SetOnline(false);
  PlayMatches(300, 100);
  End(Ending::Quit);
  Start();
  for (int month = 0; month < 3; month++) PlayMatches(300, 100);
  End(Ending::Quit);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    steps::Restore(game, "Anna");
    PlayMatches(2, 50);
    game.Wait(1);
  });
  SetOnline(true);
  Launch();
  BeginAsGuest();
  tablet.Do([](GameStage& game) {
    for (int start = 0; start < 2; start++) {
      game.Restart();
      // The phone won 4 * 300 * 100 = 120,000 offline and the tablet 2 * 50 = 100, on top of the
      // first 1000.
      EXPECT_EQ(User().coins, 121'100);
    }
  });
}

TEST_F(LongLifeTest, APhoneFromTheDrawerPaysNothingTwice) {
  OtherDevice tablet(*this);
  StartInLobby({.level = 5, .coins = 1000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  BuyPack("StorePay");
  EXPECT_EQ(User().coins, 151'000);
  End(Ending::Quit);
  tablet.Do([](GameStage& game) {
    game.StartInLobby();
    steps::Restore(game, "Anna");
    // 1200 entries push the purchase out of the journal. When the old phone then reports it again,
    // the sum must not become 301,000.
    for (int save = 0; save < 2; save++) {
      PlayMatches(600);
      game.Wait(1);
    }
  });
  Launch();
  BeginAsGuest();
  tablet.Do([](GameStage& game) {
    game.Restart();
    EXPECT_EQ(User().coins, 151'000);
  });
}

// Some days can pass between an order and its payment, and the buyer may have left the phone by then.
TEST_F(LongLifeTest, WhatIsPaidLateIsTheBuyers) {
  for (const bool logsOut : {true, false}) {
    SCOPED_TRACE(logsOut ? "log-out" : "other device");
    OtherDevice tablet(*this);
    StartInLobby({.level = 5, .coins = 1000, .cities = 2});
    BuyPack("StorePayLater");
    steps::LogIn(*this, "Google", logsOut ? "Anna" : "Ben");
    EXPECT_EQ(User().coins, 1000);
    if (logsOut) steps::LogOut(*this, "Google");
    End(Ending::Quit);
    // The buyer's account moves to the tablet before the payment in the "other device" round, and
    // after it in the "log-out" round.
    const auto openOnTablet = [&] {
      tablet.Do([&](GameStage& game) {
        game.StartInLobby();
        steps::Restore(game, logsOut ? "Anna" : "Ben");
        game.Wait(1);
      });
    };
    if (logsOut) {
      Start();
    } else {
      openOnTablet();
      Launch();
      BeginAsGuest();
    }
    Wait(5);
    EXPECT_EQ(User().coins, 1000) << "of the guest";
    if (logsOut) openOnTablet();
    tablet.Do([](GameStage& game) {
      game.Restart();
      EXPECT_EQ(User().coins, 151'000);
    });
    End(Ending::Quit);
    // The next round needs a phone without any saved player, and the files can go only once the
    // game has ended.
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
}

TEST_F(LongLifeTest, APhoneThatIsLeftAgainAndAgainRemembersItsPlayerOnce) {
  StartInLobby({.level = 5});
  steps::LogIn(*this, "Google", "Anna");
  for (int i = 0; i < 3; i++) {
    steps::LogOut(*this, "Google");
    steps::DeclineTutorial(*this);
    steps::Restore(*this, "Anna");
  }
  // Three log-outs of the same player must leave one row, not three.
  EXPECT_EQ(CacheService::GetDbManager()->QueryRows("SELECT 1 FROM Partings").size(), 1U);
}

TEST_F(LongLifeTest, WhatIsPaidLateComesAtOnceToABuyerWhoIsBack) {
  StartInLobby({.level = 5, .coins = 1000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  BuyPack("StorePayLater");
  steps::LogOut(*this, "Google");
  steps::DeclineTutorial(*this);
  steps::Restore(*this, "Anna");
  EXPECT_EQ(User().coins, 1000);
  Kill();
  EXPECT_TRUE(WaitFor("Your purchase is here!", 3));
  // The message is never confirmed, so the purchase has to be saved by the time it is shown.
  Kill();
  Wait(1);
  EXPECT_EQ(User().coins, 151'000);
}

// A buyer without a log-in can't come back, so the next player on the phone gets the purchase.
TEST_F(LongLifeTest, WhatIsPaidLateGoesToTheNextProfileOnlyWhenItsBuyerIsGoneForGood) {
  steps::Somebody(Backend(), "Ben", 7).Bind("google");
  for (const bool hasLogin : {true, false}) {
    SCOPED_TRACE(hasLogin);
    StartInLobby({.level = 5, .coins = 1000, .cities = 2});
    if (hasLogin) steps::LogIn(*this, "Facebook", "Anna");
    const std::string buyer = User().UserId;
    BuyPack("StorePayLater");
    steps::Restore(*this, "Ben");
    const int coins = User().coins;
    for (int start = 0; start < 2; start++) {
      Kill();
      Wait(2);
      // With a log-in the purchase waits for its buyer in Late, and Ben gets nothing. Without one
      // Ben gets the 150,000, and the second start must not add them again.
      EXPECT_EQ(User().coins, coins + (hasLogin ? 0 : 150'000));
      EXPECT_EQ(Backend().Player(buyer)->Late.size(), hasLogin ? 1U : 0U);
    }
    End(Ending::Quit);
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
}

}  // namespace
}  // namespace ludo
