/*
 * Checks that the prize of the tutorial match is paid once, even if the same account is led
 * through that match again. Both tests first play with skipTutorial at 0 until the coins rise,
 * then clear the values and kill the game. The tutorial is then played anew, on the same device or
 * on a second one that has restored the account.
 */
#include "../startup/start_stage.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "support/account_steps.h"
#include "support/tutorial_player.h"

namespace ludo {
namespace {

class TutorialPrizeTest : public StartStage {
 protected:
  // Other matches run in the same scene, so its name alone wouldn't tell the tutorial apart.
  static bool IsInTutorialMatch() { return Scenes::ActiveName() == "Ludo" && GameData::Match().gameType == EGameType::Tutorial; }
};

// The player closes the game at the tutorial's result. If the A/B test that begins with the tutorial has ended by the next start, the game
// asks the player about the tutorial again.
TEST_F(TutorialPrizeTest, IsPaidOnceThoughTheTutorialIsPlayedAgain) {
  SetAbValues({{"skipTutorial", 0}});
  Start();
  TutorialPlayer player{*this};
  ASSERT_TRUE(player.PlayUntil([] { return User().coins > 1000; }));
  // Taken before the kill, to show that the restart neither loses the prize nor adds to it.
  const std::string paid = Belongings();
  EXPECT_EQ(User().coins, 2000);
  SetAbValues({});
  Kill();
  ASSERT_TRUE(IsInLobby());
  EXPECT_EQ(Belongings(), paid);
  ASSERT_TRUE(player.PlayUntil(IsInTutorialMatch));
  ASSERT_TRUE(player.PlayUntil(IsInLobby));
  // A second payment would make 3000 of the 2000.
  EXPECT_EQ(User().coins, 2000);
  EXPECT_EQ(User().exp, 7);
  // Another start reads the stored state again, so a prize added late or saved wrongly would show
  // here.
  Kill();
  ASSERT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 2000);
  EXPECT_EQ(User().exp, 7);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(TutorialPrizeTest, IsPaidOnceThoughAnotherDeviceOffersTheTutorialToo) {
  SetAbValues({{"skipTutorial", 0}});
  Start();
  ASSERT_TRUE(TutorialPlayer{*this}.PlayUntil([] { return User().coins > 1000; }));
  SetAbValues({});
  Kill();
  Wait(3);
  // Ties the progress to an account, which the second device can then restore.
  account_steps::LogIn(*this, "Google", "Anna");
  const std::string paid = Belongings();
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.Start();
    other.Wait(3);
    account_steps::Restore(other, "Anna");
    EXPECT_EQ(Belongings(), paid);
    TutorialPlayer player{other};
    ASSERT_TRUE(player.PlayUntil(IsInTutorialMatch));
    ASSERT_TRUE(player.PlayUntil(IsInLobby));
    EXPECT_EQ(User().coins, 2000);
    EXPECT_EQ(User().exp, 7);
  });
}

}  // namespace
}  // namespace ludo
