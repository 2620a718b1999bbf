/*
 * Plays hand-made steps and prize places through a real match logic and compares what is paid with
 * exact expectations. The step tests read the stage's record of claims or the race's counters,
 * while the chest test reads the game's global reward data. Settings go in before Start, and
 * ranges have equal ends, so that the amounts are certain.
 */
#include "data/records/match_rewards.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "logic_stage.h"
#include "match/board/board_item.h"
#include "race/leader_board_manager.h"

namespace ludo {
namespace {

// The slot is passed twice, as the moving player and as the owner of the home tile, so a token
// always enters its own home.
std::shared_ptr<TokenMoveStep> EnterHome(int slot, int token, ETokenMoveCause cause) {
  return std::make_shared<TokenMoveStep>(1, slot, 0.F, token, slot, ETokenHolderType::Home, 6, ETokenMoveType::Straight, cause);
}

// Every device plays every step, but only the device that has made a step claims its reward.
TEST(MatchRewards, GiveExperienceWithTheStepThatEarnsIt) {
  // After five finished matches the stage's configured 7 and 9 are paid. With none finished, both
  // the capture and the entry pay 1.
  for (const auto& [finishedMatches, expected] :
       {std::pair{5, std::vector<std::string>{"1 Exp 7", "1 Exp 9"}}, {0, {"1 Exp 1", "1 Exp 1"}}}) {
    LogicStage match;
    DataManager::Instance()->Profile().finishedMatchesCount = finishedMatches;
    match.Start();
    match.Place(2, 0, ETokenHolderType::Normal, 20);
    const Steps steps{std::make_shared<TokenCaptureStep>(1, 1, 0, 2, 0), EnterHome(1, 0, ETokenMoveCause::Choose),
                      EnterHome(1, 1, ETokenMoveCause::Capture)};  // a move home caused by a capture only earns the capture's reward
    // Claims are made once for the whole list. Playing the steps afterwards must add none, or the
    // list compared below would be longer than two.
    match.logic->ClaimRewards(steps);
    for (const auto& step : steps) match.Play(step);
    EXPECT_EQ(match.claims, expected);
    EXPECT_TRUE(match.Seat(1).IsHomeOpenEarlier);
  }
}

TEST(MatchRewards, GiveWhatLiesOnTheBoard) {
  LogicStage match;
  auto kind = std::make_shared<GameBoardRewardData>();
  kind->RewardType = RewardType::Gem;
  // With equal ends the amount can only be 4, which makes the expected text "0 Gem 4 bag" certain.
  kind->MinValue = kind->MaxValue = 4;
  match.rewards->GameBoardRewards = {kind};
  match.Start();
  auto add = [&](int id, RewardType type) {
    match.Make(std::make_shared<BoardRewardAddStep>(1, id, ETokenHolderType::Normal, BoardTileActionType::BoardReward, 0, type));
    EXPECT_EQ(match.Tile(id).ActionType, BoardTileActionType::BoardReward);
    EXPECT_TRUE(match.Tile(id).ActionObject);
  };
  // Using the tile must clear both its action and the object on it, whether or not the reward has
  // an amount.
  auto take = [&](int id, int slot) {
    match.Make(std::make_shared<DynamicTileUseStep>(2, id, ETokenHolderType::Normal, BoardTileActionType::BoardReward, 0, slot));
    EXPECT_EQ(match.Tile(id).ActionType, BoardTileActionType::None);
    EXPECT_FALSE(match.Tile(id).ActionObject);
  };
  add(4, RewardType::Gem);
  add(5, RewardType::Gem);
  add(6, RewardType::Coin);  // no amount is configured for it
  take(4, 0);
  take(5, 1);
  take(6, 0);
  // Three tiles are used but two claims remain, because the coins on tile 6 yield nothing.
  EXPECT_EQ(match.claims, (std::vector<std::string>{"0 Gem 4 bag", "1 Gem 4 bag"}));
}

// Only the user collects the race's items, and they only count during a race.
TEST(MatchRewards, CountItemsOfTheRace) {
  LogicStage match;
  match.setup->leaderboardObjectiveData = std::make_shared<LeaderboardObjectiveData>();
  match.setup->leaderboardObjectiveData->MinValue = match.setup->leaderboardObjectiveData->MaxValue = 2;
  match.Start();
  const LeaderBoardManager& race = *LeaderBoardManager::Instance();
  // Both rounds use tile 4, so the first item has to be gone before the second is added. Slot 0 is
  // the user's, as the stage names it the owner. Hence two items are counted as spawned but one as
  // collected.
  for (int slot : {0, 1}) {
    match.Make(std::make_shared<LeaderboardRewardAddStep>(1, 4, ETokenHolderType::Normal, BoardTileActionType::LeaderboardReward, 0,
                                                          EObjectiveType::LeaderBoardReward));
    ASSERT_TRUE(match.Tile(4).ActionObject);
    match.Make(std::make_shared<DynamicTileUseStep>(2, 4, ETokenHolderType::Normal, BoardTileActionType::LeaderboardReward, 0, slot));
    EXPECT_FALSE(match.Tile(4).ActionObject);
  }
  EXPECT_EQ(race.CountObjectiveSpawned, 2);
  EXPECT_EQ(race.CollectedObjectivePerGame, 1);
  EXPECT_EQ(match.claims, std::vector<std::string>{});
}

// Looks at the fixed rewards alone and returns the first match. The result -1 means that there is
// none, which differs from a reward of 0.
int AmountOf(const ChestData& chest, RewardType type) {
  for (const auto& reward : chest.fixedRewards)
    if (reward->rewardType == type) return reward->rewardValue;
  return -1;
}

// The contents of all configured chests, as "Coin 500, Exp 100, ...".
std::string Configured() {
  std::string text;
  for (const auto& chest : DataManager::Instance()->configData->chests) {
    text += chest->id + ": ";
    for (const auto& list : {chest->fixedRewards, chest->additionalRewards})
      for (const auto& reward : list) text += std::string(EnumName(reward->rewardType)) + " " + std::to_string(reward->rewardValue) + ", ";
  }
  return text;
}

// The first matches pay other amounts, but from the same chest records as all other matches. They must not change these.
TEST(MatchRewards, LeaveTheConfiguredChestsAlone) {
  LogicStage match;
  DataManager& data = *DataManager::Instance();
  // The same record goes into the configuration and to the caller. A change made through the
  // stake's prize would therefore show up in Configured().
  auto chest = [&](int coins) {
    auto made = std::make_shared<ChestData>();
    made->id = "chest" + std::to_string(coins);
    auto add = [&](RewardType type, int value) {
      made->fixedRewards.push_back(std::make_shared<RewardData>());
      made->fixedRewards.back()->Init(type, value);
    };
    add(RewardType::Coin, coins);
    add(RewardType::Exp, 60);
    add(RewardType::Gem, 3);
    auto key = std::make_shared<KeyData>();
    key->type = CollectionItemType::Key;
    made->fixedRewards.push_back(std::make_shared<RewardData>());
    // A key is found under RewardType::Collection later, where its count of 5 is expected in the
    // unchanged chests.
    made->fixedRewards.back()->Init(key, 5);
    data.configData->chests.push_back(made);
    return made;
  };
  auto stake = std::make_shared<FeeMultiplierData>();
  // A reference into the global start data, so assigning to it changes the stake that the logic
  // sees, including its removal at the end.
  auto& chosen = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData()).feeMultiplier;
  chosen = stake;
  // Three places get a chest, but only two count as prized below. Place 3 thus has a configured
  // chest and still must pay nothing.
  for (int coins : {500, 300, 100}) {
    stake->prizedPlaceRewardsData.push_back(std::make_shared<PrizedPlaceRewardData>(colors::White));
    stake->prizedPlaceRewardsData.Edit().back()->Chest = chest(coins);
  }
  match.rewards->FeeMultipliers = {stake};
  match.prizedPlaces = 2;
  const std::string before = Configured();

  struct Case {
    bool isTutorial;
    int finishedMatches;
    int coins, exp, gems, keys, bonus;  // -1: no reward of this kind
  };
  // Winning the 500-coin chest pays 1000 in the first two cases and 500 in the others. With three
  // finished matches the fixed rewards are already the configured ones, and only a bonus of 1 is
  // added. With four, that bonus is gone too.
  for (const Case& c : std::vector<Case>{
           {true, 0, 1000, 5, 0, -1, -1}, {false, 1, 1000, 15, 0, 1, 2}, {false, 3, 500, 60, 3, 5, 1}, {false, 4, 500, 60, 3, 5, -1}}) {
    SCOPED_TRACE(c.finishedMatches);
    match.isTutorial = c.isTutorial;
    data.Profile().finishedMatchesCount = c.finishedMatches;
    match.setup->winnerChest = stake->prizedPlaceRewardsData[0]->Chest->Duplicate();
    // Fresh reward data for each case, since chests won in the previous one would break the check
    // for an empty list.
    GameData::RewardData() = std::make_shared<GameRewardData>();
    match.Start();
    match.logic->UpdatePrizedPlaceRewards();
    EXPECT_EQ(match.logic->PrizedPlaceRewards().size(), 2U);
    match.logic->AddPlayerPrizedPlace(match.Seat(1), 1);  // of another player
    match.logic->AddPlayerPrizedPlace(match.Seat(0), 3);  // a place without a prize
    ASSERT_TRUE(GameData::RewardData()->chests.empty());
    match.logic->AddPlayerPrizedPlace(match.Seat(0), 1);
    match.logic->AddPlayerPrizedPlace(match.Seat(0), 2);
    ASSERT_EQ(GameData::RewardData()->chests.size(), 2U);
    // Place 1 was added first, so the front chest is the one made from 500 coins.
    const ChestData& won = *GameData::RewardData()->chests.front();
    EXPECT_EQ(AmountOf(won, RewardType::Coin), c.coins);
    EXPECT_EQ(AmountOf(won, RewardType::Exp), c.exp);
    EXPECT_EQ(AmountOf(won, RewardType::Gem), c.gems);
    EXPECT_EQ(AmountOf(won, RewardType::Collection), c.keys);
    EXPECT_EQ(won.additionalRewards.empty() ? -1 : won.additionalRewards.front()->rewardValue, c.bonus);
    // Checked in every round, after the amounts were adapted, so a change to the shared records
    // shows up in the case that caused it.
    EXPECT_EQ(Configured(), before);
  }
  // Without a stake there are no chests, and all places with a prize look the same.
  chosen = nullptr;
  match.logic->UpdatePrizedPlaceRewards();
  ASSERT_EQ(match.logic->PrizedPlaceRewards().size(), 2U);
  EXPECT_EQ(match.logic->PrizedPlaceRewards().At(1), match.logic->PrizedPlaceRewards().At(2));
  EXPECT_FALSE(match.logic->PrizedPlaceRewards().At(1)->Chest);
}

}  // namespace
}  // namespace ludo
