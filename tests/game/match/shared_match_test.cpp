#include "app_match_stage.h"
#include "data/records/user_profile.h"
#include "match/controller/match_end.h"
#include "support/account_steps.h"
#include "support/tapping_player.h"

// One account on two devices, and a match whose prize both of them could be paid.

namespace ludo {
namespace {

namespace steps = account_steps;

// When the phone gets a network again. It has credited the prize, but hasn't left the room.
enum class News { BeforeTheTabletGoesBack, AfterTheTabletIsPaid, AfterMoreMatches, Never };
LUDO_ENUM_NAMES(News, BeforeTheTabletGoesBack, AfterTheTabletIsPaid, AfterMoreMatches, Never)

class SharedMatchTest : public AppMatchStage, public testing::WithParamInterface<News> {
 protected:
  void BringPhoneBack() {
    SetOnline(true);
    Launch();
    WaitFor("Logged Out", 30);
    Wait(1);
    Tap("InfoDialog/Ok");
    steps::WaitForRestart(*this);
    Wait(3);
  }
  static void PlayToLobby(GameStage& device) {
    TappingPlayer player(device);
    player.takesBonusCards = false;
    ASSERT_TRUE(player.PlayToLobby());
    device.TapThrough();
  }

  OtherDevice tablet{*this};
};

TEST_P(SharedMatchTest, PaysTheAccountOnce) {
  StartInLobby({.level = 9, .coins = 1000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(Play({.playersCount = 4}));
  Wait(2);
  // Anna's device only gives up her seat after it has saved the prize. With a full disk it keeps the seat, which proves what she has won.
  SetDiskFull(true);
  Backend().Fail("users/save", {Fault::Refused});
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Wait(1);
  SetOnline(false);
  SetDiskFull(false);
  Wait(3);
  Backend().Heal();
  const int coins = User().coins, exp = User().exp;
  EXPECT_GT(coins, 1000);
  End(Ending::Killed);

  tablet.Do([&](GameStage& device) {
    device.Start();
    device.Wait(3);
    if (GetParam() == News::BeforeTheTabletGoesBack) Rooms().isReachable = false;
    steps::Restore(device, "Anna");
    if (GetParam() == News::BeforeTheTabletGoesBack) {
      device.WaitFor("Later");
      device.Tap("Later");
      device.WaitUntil(IsInLobby);
      EXPECT_EQ(User().coins, 800);
      Rooms().isReachable = true;
      return;
    }
    PlayToLobby(device);
    EXPECT_EQ(User().coins, coins);
    if (GetParam() == News::AfterMoreMatches)
      for (int i = 0; i < 2; i++) {
        Choose(device);
        device.Tap("Start");
        ASSERT_TRUE(device.WaitUntil(IsStarted, 30, "the start"));
        Room()->AddFinishedPlayer(Match().LudoPlayers()[1]->SlotIndex);
        PlayToLobby(device);
      }
  });
  const int later = tablet.Ask([] { return User().coins; });
  if (GetParam() != News::Never) BringPhoneBack();
  for (int time = 0; time < 2; time++)
    tablet.Do([&](GameStage& device) {
      device.Restart();
      PlayToLobby(device);
      EXPECT_EQ(User().coins, GetParam() == News::BeforeTheTabletGoesBack ? coins : later);
      if (GetParam() != News::AfterMoreMatches) EXPECT_EQ(User().exp, exp);
    });
  errors.clear();  // errors about the refused requests
}

INSTANTIATE_TEST_SUITE_P(NewsOfThePhone, SharedMatchTest,
                         testing::Values(News::BeforeTheTabletGoesBack, News::AfterTheTabletIsPaid, News::AfterMoreMatches, News::Never),
                         [](const auto& info) { return EnumName(info.param); });

}  // namespace
}  // namespace ludo
