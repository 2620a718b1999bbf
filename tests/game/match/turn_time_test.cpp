#include "online_stage.h"
#include "platform/ui/image.h"

// The time for a decision is the same on all devices at the table, even if one of them was away meanwhile.

namespace ludo {
namespace {

class TurnTimeTest : public OnlineStage {
 protected:
  // The share of Anna's time that is left, as her device shows it.
  static float OfAnna() { return RingOn(0); }
  // The same, as Ben's device shows it.
  float ToBen() {
    return ben->Ask([] { return RingOn(1); });
  }
  void WaitForAnnasDecision(double seconds) {
    PlayUntil([] { return Panel().ownerPlayerDiceContainer->diceRollButton->IsInteractable() && OfAnna() > 14 * Second; });
    Wait(seconds);
  }
  void Sleep(double seconds) {
    engine.SetSuspended(true);
    Wait(seconds);
    engine.SetSuspended(false);
    Frames(3);
  }
  static constexpr float Second = 1 / 15.F;

 private:
  static float RingOn(size_t panel) {
    return std::max(0.F, GameViewController::Instance()->PlayerPanels()[panel]->Avatar().turnTimerCircle->look.fillAmount);
  }
};

TEST_F(TurnTimeTest, WhoeverWasAwayHasNoMoreOfItThanTheOthersSee) {
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  ASSERT_NO_FATAL_FAILURE(WaitForAnnasDecision(5));
  Rooms().LoseConnection(ben->Ask([] { return User().UserPublicId(); }));
  Wait(0.5);
  ASSERT_TRUE(WaitUntil([this] { return ben->Ask(IsStarted); }, 5, "Ben's return"));
  Wait(0.5);
  EXPECT_GT(OfAnna(), 5 * Second);
  EXPECT_NEAR(ToBen(), OfAnna(), 2 * Second);
  Sleep(2);
  EXPECT_GT(OfAnna(), 0);
  EXPECT_NEAR(ToBen(), OfAnna(), 2 * Second);
}

TEST_F(TurnTimeTest, WhoComesBackAtTheLastMomentCanStillDecideButNotForEver) {
  SetSeed(9);
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  ASSERT_NO_FATAL_FAILURE(WaitForAnnasDecision(10));
  Sleep(6);
  EXPECT_NEAR(OfAnna(), 5 * Second, 0.5F * Second);
  Wait(2);
  Sleep(1);
  EXPECT_NEAR(OfAnna(), 2 * Second, 0.5F * Second);
  EXPECT_FALSE(Match().OwnerPlayer()->IsAuto());
  Sleep(4);
  Wait(0.2);
  EXPECT_TRUE(Match().OwnerPlayer()->IsAuto());
}

// Only bots are waiting for the player.
TEST_F(TurnTimeTest, WhoPlaysAloneFindsAllOfItAgain) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play({.gameMode = "Classic"}));
  ASSERT_NO_FATAL_FAILURE(WaitForAnnasDecision(10));
  const float before = OfAnna();
  Sleep(8);
  EXPECT_NEAR(OfAnna(), before, 0.5F * Second);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 10, "the match"));
  Wait(0.5);
  EXPECT_GT(OfAnna(), 12 * Second);
}

}  // namespace
}  // namespace ludo
