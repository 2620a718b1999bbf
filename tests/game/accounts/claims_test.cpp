/*
 * Checks that a reward which the backend grants once reaches the account exactly once, even if the
 * phone dies or loses requests during the claim and another device goes on with the account. A
 * story object holds a phone, a tablet and a friend, and notes the balance before the claim. Its
 * claim on the phone comes first; the later steps then collect what is pending, try to claim
 * again, and compare the phone's coins with the backend's.
 */
#include "core/ui/view_manager.h"
#include "data/enums/rewards.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "lobby/main/lobby_main_view.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// What a player can claim from the backend only once.
enum class Once { DailyGift, Present, Invitation };
// Makes the names available to EnumName, which labels the test runs at the end.
LUDO_ENUM_NAMES(Once, DailyGift, Present, Invitation)

void ComeBackLoggedOut(GameStage& phone) {
  phone.Launch();
  // Another device has taken over the account in the meantime, so this start has to end in the
  // notice. Its button restarts the game for a guest.
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);
}

// Anna claims something on her phone. Meanwhile the phone dies or loses its connection.
class ClaimStory {
 public:
  explicit ClaimStory(Once claimed) : claimed(claimed) {
    phone.StartInLobby({.level = 5, .coins = 1000, .gems = 20});
    steps::LogIn(phone, "Facebook", "Anna");
    id = GameStage::User().UserId;
    // The balance is noted after the log-in, so it includes the reward of the first one: 1000 +
    // 3000 = 4000 coins and 20 + 25 = 45 gems.
    coins = GameStage::User().coins;
    gems = GameStage::User().gems;
    pal.Bind("facebook");
    pal.FollowInvitation(GameStage::User().referralCode);
    pal.SendGiftTo(id);
    OpenOffer(phone);
  }

  // The phone dies before the given write, or at the end. Returns whether it died before the end. Requests whose path contains `lost` fail
  // in the given way.
  bool ClaimOnPhone(int write, const char* lost, Fault::Kind how) {
    // The fault and the moment of death are both set before the claim begins. A write of 0 means
    // that the phone doesn't die during it.
    phone.Backend().Fail(lost, {how});
    phone.DieBeforeWrite(write);
    Take(phone);
    const bool hasDied = phone.HasDied();
    phone.DieBeforeWrite(0);
    // The phone is gone before the backend is healed, so it can't send the lost request again
    // until its next start.
    phone.End(GameStage::Ending::Killed);
    phone.Backend().Heal();
    return hasDied;
  }

  void GoOnOnPhone() {
    phone.Start();
    ExpectOnce(phone);
  }

  void GoOnOnTablet() {
    tablet.Do([&](GameStage& game) {
      game.Start();
      game.Wait(3);
      steps::Restore(game, "Anna", "Facebook");
      ExpectOnce(game);
    });
  }

  // The phone is told that it has lost the account. Anna later logs in on it again.
  void ComeBackToPhone() {
    ComeBackLoggedOut(phone);
    // The tablet is checked once more while the phone has a guest, and only then does the phone
    // take the account back. Each change of device is another chance for a second payment.
    tablet.Do([&](GameStage& game) {
      game.Restart();
      ExpectOnce(game);
    });
    steps::Restore(phone, "Anna", "Facebook");
    ExpectOnce(phone);
  }

 private:
  void OpenOffer(GameStage& game) const {
    if (claimed == Once::DailyGift) ViewManager::Instance()->Change<ShopView>();
    if (claimed == Once::Present) steps::OpenFriends(game);
    if (claimed == Once::Invitation) steps::OpenFriends(game, "ReferralTab");
    game.Wait(0.5);
  }

  void Take(GameStage& game) const {
    const std::string button = steps::InRowOf(pal.id, claimed == Once::Present ? "Collect" : "Claim");
    // The daily gift is claimed directly, whether or not the shop still offers it. The other two
    // have a button in the friend's row, which may be gone after the first claim. The handler
    // isn't awaited, so the wait below gives it time to finish.
    if (claimed == Once::DailyGift)
      ViewManager::Instance()->Get<ShopView>()->DailyGiftItemClicked(GameStage::Config().currentDailyGiftData, false).RunWithoutAwait();
    else if (game.IsShown(button))
      game.Tap(button);
    game.Wait(2);
  }

  // The player must get it only once, even after claiming it again.
  void ExpectOnce(GameStage& game) const {
    // Pending rewards are collected first, and then the claim is made again. A present must end at
    // 4000 + 100 = 4100 coins, not 4200; an invitation at 6000 coins and 45 + 30 = 75 gems.
    game.TapThrough();
    game.Wait(1);
    OpenOffer(game);
    Take(game);
    ViewManager::Instance()->Change<LobbyMainView>();
    game.TapThrough();
    const int gift = GameStage::Config().currentDailyGiftData->rewardAmount;
    EXPECT_EQ(GameStage::User().coins, coins + (claimed == Once::DailyGift ? gift : claimed == Once::Present ? 100 : 2000));
    EXPECT_EQ(GameStage::User().gems, gems + (claimed == Once::Invitation ? 30 : 0));
    EXPECT_EQ(game.Backend().Player(id)->Coins, GameStage::User().coins);
  }

  const Once claimed;
  // The tablet and the friend are built from the phone, so it has to be declared before them.
  GameStage phone;
  OtherDevice tablet{phone};
  steps::Somebody pal{phone.Backend(), "Pal", 10};
  std::string id;
  int coins = 0, gems = 0;  // before the claim
};

TEST(FirstLogIn, PaysOnAnotherDeviceWhenThePhoneNeverHeardOfIt) {
  GameStage phone;
  OtherDevice tablet(phone);
  phone.StartInLobby({.level = 3, .coins = 500, .gems = 5});
  const std::string id = GameStage::User().UserId;
  phone.Backend().Fail("account/sync", {Fault::LostAnswer}, 1);
  steps::OpenSheet(phone, "Facebook");
  steps::FillSheet(phone, "Anna");
  phone.WaitUntil([&] { return !phone.Backend().Asked("account/sync").empty(); }, 3);
  phone.End(GameStage::Ending::Killed);
  // The same check runs on the tablet and then on the phone. The tablet must get the reward that
  // the phone never heard of, and the phone must not add it again.
  const auto expectReward = [&](GameStage& game) {
    steps::Restore(game, "Anna", "Facebook");
    game.TapThrough();
    EXPECT_EQ(GameStage::User().UserId, id);
    EXPECT_EQ(GameStage::User().coins, 500 + 3000);
    EXPECT_EQ(GameStage::User().gems, 5 + 25);
  };
  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    expectReward(game);
  });
  ComeBackLoggedOut(phone);
  expectReward(phone);
}

class ClaimTest : public testing::TestWithParam<Once> {};

TEST_P(ClaimTest, ReachesTheAccountThoughThePhoneDiesAndATabletComesFirst) {
  // Each round lets a new phone die one write later, until the claim ends without a death. With
  // three writes, rounds 1 to 3 would die and round 4 would be the last, covering the undisturbed
  // claim. A failure also stops the loop, so the trace names the first bad write.
  for (int write = 1;; write++) {
    SCOPED_TRACE("died before write " + std::to_string(write));
    ClaimStory anna(GetParam());
    const bool hasDied = anna.ClaimOnPhone(write, "save_user_data", Fault::Refused);
    anna.GoOnOnTablet();
    anna.ComeBackToPhone();
    if (HasFailure() || !hasDied) return;
  }
}

TEST_P(ClaimTest, ReachesTheAccountOnceWhenThePhoneComesFirst) {
  // "laim" leaves out the first letter so that it matches both "Claim" and "claim" in a path. The
  // first case loses the save after the claim, the second the answer to the claim itself.
  for (const auto& [lost, how] : {std::pair("save_user_data", Fault::Refused), {"laim", Fault::LostAnswer}}) {
    SCOPED_TRACE(lost);
    ClaimStory anna(GetParam());
    anna.ClaimOnPhone(0, lost, how);
    anna.GoOnOnPhone();
    anna.GoOnOnTablet();
  }
}

INSTANTIATE_TEST_SUITE_P(Kinds, ClaimTest, testing::Values(Once::DailyGift, Once::Present, Once::Invitation),
                         [](const auto& kind) { return EnumName(kind.param); });

}  // namespace
}  // namespace ludo
