/*
 * Checks what the end of a match does to the player's balances and to the strength of later bots.
 * The payout tests start in the lobby with known balances, play a match, hand out board rewards
 * and places directly through the room, and go back to the lobby, some of them with the app killed
 * on the way. They compare the balances only after all rewards have been presented. The handicap
 * test needs no lobby and calls the update of the weight on its own, with a table of results.
 */
#include "app_match_stage.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/user_data.h"
#include "match/controller/match_end.h"
#include "match_stage.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/storage/resources.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

// One way for a match to end, and what it must change in total. The coins are net of the fee,
// which is paid after the starting balance of 1000 was set.
struct Payout {
  const char* name;
  MatchChoice choice;
  int place;
  int framesUntilKill;         // after the match's end; -1: the player first taps through to the lobby
  int coins, gems, exp, keys;  // the changes of the balances
};

class MatchPayoutTest : public AppMatchStage {};
class MatchPayoutsTest : public MatchPayoutTest, public testing::WithParamInterface<Payout> {};

// The fee in Accra is 200. On the board the player has picked up 50 coins, a gem and 2 experience, which are multiplied by the stake. The
// chest isn't.
TEST_P(MatchPayoutsTest, PaysChestAndBoardLessTheFeeExactlyOnce) {
  const Payout& expected = GetParam();
  StartInLobby({.level = 9, .coins = 1000, .gems = 20, .cities = 2});
  // Only the level is given above, so the experience that goes with it has to be read before the
  // match.
  const int exp = User().exp;
  ASSERT_TRUE(Play(expected.choice));
  const std::vector<LudoPlayer*> seats = Match().LudoPlayers();
  const int own = Match().OwnerPlayer()->SlotIndex;
  // Two gifts of coins must add up to 50 in a single bag entry. The 7 coins of the opponent
  // further down must not reach this player.
  Room()->AddPlayerReward(own, RewardType::Coin, 20, RewardType::Coin);
  Room()->AddPlayerReward(own, RewardType::Gem, 1, RewardType::Gem);
  Room()->AddPlayerReward(own, RewardType::Coin, 30, RewardType::Coin);
  Room()->AddPlayerReward(own, RewardType::Exp, 2, std::nullopt);
  Room()->AddPlayerReward(seats[1]->SlotIndex, RewardType::Coin, 7, RewardType::Coin);
  // Seats from index 1 on finish first and take the better places. For place 2 only seats[1] does,
  // for place 1 none. The check of the own place below confirms that the own seat wasn't among
  // them.
  for (size_t place = 1; place < static_cast<size_t>(expected.place); place++) Room()->AddFinishedPlayer(seats[place]->SlotIndex);
  Room()->AddFinishedPlayer(own);
  ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 1, "the end"));
  ASSERT_EQ(Match().OwnerPlayer()->Place, expected.place);
  EXPECT_EQ(GameData::RewardData()->bagRewards.size(), 2U) << "one for coins, one for gems";

  // A value of 0 kills the app before another frame has run, so the payout has to come from what
  // was stored by then.
  if (expected.framesUntilKill >= 0) {
    Frames(expected.framesUntilKill);
    Kill();
  }
  TappingPlayer player(*this);
  // Bonus cards would change the balances by amounts that aren't in the table.
  player.takesBonusCards = false;
  ASSERT_TRUE(player.PlayToLobby());
  TapThrough();
  // The last kill makes the balances come from storage. It also shows that a further start doesn't
  // pay again.
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 1000 + expected.coins);
  EXPECT_EQ(User().gems, 20 + expected.gems);
  EXPECT_EQ(User().exp, exp + expected.exp);
  EXPECT_EQ(CountOf("key_green"), expected.keys);
}

// One stake step doubles fee and board, two triple them. "Winner" gets 800 from the chest and 2 *
// 50 from the board, less 2 * 200, which is 500. "Loser" has no chest: 3 * 50 - 3 * 200 = -450,
// with 3 gems and 3 * 2 experience.
INSTANTIATE_TEST_SUITE_P(Ends, MatchPayoutsTest,
                         testing::Values(Payout{"Winner", {.stakeSteps = 1}, 1, -1, 800 + 100 - 400, 2, 21 + 4, 2},
                                         Payout{"WinnerKilledAtOnce", {}, 1, 0, 400 + 50 - 200, 1, 13 + 2, 1},
                                         Payout{"WinnerKilledAMomentLater", {}, 1, 3, 400 + 50 - 200, 1, 13 + 2, 1},
                                         Payout{"FirstOfFourKilledAtTheResult", {.playersCount = 4}, 1, 120, 540 + 50 - 200, 1, 17 + 2, 2},
                                         Payout{"SecondOfFour", {.playersCount = 4}, 2, -1, 260 + 50 - 200, 1, 8 + 2, 1},
                                         Payout{"Loser", {.stakeSteps = 2}, 2, -1, 150 - 600, 3, 6, 0}),
                         [](const auto& info) { return info.param.name; });

// A new configuration may no longer contain the game mode of a running match.
TEST_F(MatchPayoutTest, AMatchPaysWhatItHasPromisedThoughItsGameModeIsGone) {
  StartInLobby({.level = 9, .coins = 1000, .gems = 20, .cities = 2});
  ASSERT_TRUE(Play({.gameMode = "Classic", .stakeSteps = 1}));
  Room()->AddPlayerReward(Match().OwnerPlayer()->SlotIndex, RewardType::Coin, 50, RewardType::Coin);
  Room()->AddPlayerReward(Match().OwnerPlayer()->SlotIndex, RewardType::Gem, 1, RewardType::Gem);
  const auto config = ReadConfigDocument();
  std::erase_if(config->GameModes.Edit(), [](const auto& mode) { return mode->DisplayName == "Classic"; });
  Backend().configuration = std::make_shared<BackendContent>(*config, Resources::Packaged());
  // The second life has to resume from what the first one stored when the mode was already gone.
  for (int life = 0; life < 2; life++) {
    Kill();
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  }
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  TappingPlayer player(*this);
  player.takesBonusCards = false;
  ASSERT_TRUE(player.PlayToLobby());
  TapThrough();
  // Fee, chest and board are those of the doubled stake, 1500 in the end, although the mode can no
  // longer be looked up.
  EXPECT_EQ(User().coins, 1000 - 400 + 800 + 100);
  EXPECT_EQ(User().gems, 20 + 2);
  errors.clear();  // errors about the cities that refer to the mode
}

using PlayAgainTest = AppMatchStage;

// The 150 coins pay the fee of 100 once. The opponent wins, so 50 are left, too few for a second
// match, and the attempt must not take them.
TEST_F(PlayAgainTest, WhoCannotPayForAnotherMatchIsTakenToTheShop) {
  StartInLobby({.level = 9, .coins = 150});
  ASSERT_TRUE(Play());
  Room()->AddFinishedPlayer(Match().LudoPlayers()[1]->SlotIndex);
  ASSERT_TRUE(WaitUntil(IsDialogOpen<GameFinishDialog>, 5, "the result"));
  Match().End().PlayAgain();
  ASSERT_TRUE(WaitUntil(IsInLobby, 5, "the lobby"));
  Wait(1);
  EXPECT_EQ(ViewName(), "ShopView");
  EXPECT_EQ(User().coins, 50);
}

TEST(MatchHandicap, FollowsTheResults) {
  WholeMatch match;
  DataManager& data = *DataManager::Instance();
  ASSERT_TRUE(match.WaitUntil([&] { return match.IsInMatch(); }));
  // This changes the loaded configuration in place, so it has to come after the match's
  // constructor, which fills it.
  auto& tuning = *data.configData->botDiceWeightModifierConfig;
  tuning.ReducedValueMatchesCount = 3;
  tuning.EasyMatchesCount = 5;
  tuning.EasyMatchesMinWeight = 0.25F;
  tuning.EasyMatchesMaxWeight = 0.75F;
  tuning.MinWeight = 0.5F;
  tuning.DefaultValue = 1;
  tuning.MaxWeight = 1.5F;
  tuning.IncreaseValue = 0.25F;
  tuning.DecreaseValue = 0.125F;
  struct Case {
    int finished;
    bool hasWon;
    float before, after;
  };
  // Below 3 matches nothing changes. From 3 to 7 the weight goes to 0.75, or from there to 0.25,
  // whatever the result. Match 8 leads to the default of 1. After that a win adds 0.25 up to 1.5
  // and a loss takes 0.125 down to 0.5, but a win from below the default or a loss from above it
  // leads back to 1. All values are exact in binary, so they can be compared with EXPECT_EQ.
  const Case cases[] = {{2, true, 0.125F, 0.125F}, {3, false, 0.125F, 0.75F}, {4, true, 0.25F, 0.75F}, {7, false, 0.75F, 0.25F},
                        {8, false, 0.25F, 1},      {9, true, 1, 1.25F},       {9, true, 1.375F, 1.5F}, {9, true, 0.5F, 1},
                        {9, false, 1, 0.875F},     {9, false, 0.5F, 0.5F},    {9, false, 1.5F, 1}};
  for (const Case& one : cases) {
    data.userData->finishedMatchesCount = one.finished;
    // The weight is set anew for each case, because the update overwrites it.
    data.userData->botDiceWeightModifier = one.before;
    match.Match().OwnerPlayer()->HasPrizedPlace = one.hasWon;
    match.Match().End().UpdateBotDiceWeight();
    EXPECT_EQ(data.userData->botDiceWeightModifier, one.after) << "match " << one.finished << " from " << one.before;
  }
}

}  // namespace
}  // namespace ludo
