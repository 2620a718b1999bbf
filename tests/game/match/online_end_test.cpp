#include "data/enums/rewards.h"
#include "data/records/user_profile.h"
#include "match/controller/match_end.h"
#include "online_stage.h"
#include "support/match_setup.h"

// Every way out of a match leads to its result or to the lobby, and the player keeps everything that the match has given.

namespace ludo {
namespace {

class OnlineEndTest : public OnlineStage {};

TEST_F(OnlineEndTest, WhatTheBoardHasGivenIsNotForOthersToSay) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  const int slot = Match().OwnerPlayer()->SlotIndex, gems = User().gems;
  ben->Do([&](GameStage&) {
    Room()->AddPlayerReward(slot, RewardType::Coin, -500, RewardType::Coin);
    Room()->AddPlayerReward(slot, RewardType::Gem, -500, RewardType::Gem);
    Room()->AddPlayerReward(slot, RewardType::Exp, 2'000'000'000, std::nullopt);
    BringHome(Match().OwnerPlayer()->SlotIndex);
  });
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Kill();
  EXPECT_EQ(User().coins, 900);
  EXPECT_EQ(User().gems, gems);
  EXPECT_EQ(User().level, 9);
}

// Neither the disk nor the backend has stored Anna's prize, but the room still knows that she has won.
TEST_F(OnlineEndTest, APrizeThatCouldBeKeptNowhereIsPaidByTheRoomAfterAKill) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  SetDiskFull(true);
  Backend().Fail("", {Fault::Refused});
  BringHome(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Wait(2);
  const int coins = User().coins;
  EXPECT_GT(coins, 900);

  Kill(60);
  EXPECT_EQ(User().coins, 900);
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Wait(2);
  EXPECT_EQ(User().coins, coins);
  SetDiskFull(false);
  Backend().Heal();
  Wait(3);
  Kill();
  EXPECT_EQ(User().coins, coins);
  errors.clear();  // errors about the refused requests
}

// Without a network, the end of the match must not look like a problem. A "Retry" would start the finished match again behind the result.
TEST_F(OnlineEndTest, WhoTapsExitJustAfterTheEndSeesTheResult) {
  StartInLobby({.level = 9});
  SetOnline(false);
  ASSERT_TRUE(PlayAgainstTheComputer());
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitUntil([] { return !Match().CurrentRoom(); }));
  Tap("Bar/Exit");
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  EXPECT_FALSE(IsShown("ProblemExplanationDialog/Panel"));
}

// The room still exists for a moment. The player has already won, so the game must not ask whether to quit and lose the fee.
TEST_F(OnlineEndTest, WhoTapsExitWhileTheMatchEndsIsAskedNothing) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  Rooms().latency = 0.3;
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 1, "the end"));
  ASSERT_TRUE(Match().CurrentRoom());
  Tap("Bar/Exit");
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  EXPECT_FALSE(IsShown("InfoDialog/Panel"));
}

// On a slow connection, the question must not stay open after the answer, because "Stay" would have no effect.
TEST_F(OnlineEndTest, WhoHasQuitIsNotAskedAnyMore) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  Wait(3);
  Rooms().latency = 0.4;
  Quit();
  Wait(0.5);
  EXPECT_FALSE(IsShown("Stay"));
  EXPECT_TRUE(IsShown("LoadingOverlayDialog/Circle"));
  ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 1, "the end"));
  EXPECT_FALSE(IsShown("LoadingOverlayDialog/Circle"));
}

TEST_F(OnlineEndTest, ANightThatBeginsInTheFramesOfTheResultEndsInTheLobby) {
  StartInLobby({.level = 4});
  Rooms().latency = 0;
  const int coins = User().coins;
  for (int late = 0; late < 3; late++) {
    Wait(3);
    ASSERT_TRUE(Play());
    Wait(5);
    Tap("Exit");
    Get<Button>("InfoDialog/Cancel").Click();
    ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 1, "the end"));
    Frames(late);
    engine.SetSuspended(true);
    Frames();
    clock->Advance(9 * 3600 * 1'000'000LL);
    engine.SetSuspended(false);
    Frames(2);
    ASSERT_TRUE(WaitUntil(IsInLobby)) << late;
    EXPECT_EQ(User().coins, coins - 100 * (late + 1));
  }
}

TEST_F(OnlineEndTest, WhoQuitsOnADeadLineIsInTheLobbyOnceThatIsKnown) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play({.playersCount = 4}));
  Wait(5);
  Rooms().LoseConnection(User().UserPublicId(), LocalRooms::Notice::Nobody);
  Quit();
  EXPECT_TRUE(WaitUntil(IsInLobby, 12, "the lobby"));
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 900);
}

}  // namespace
}  // namespace ludo
