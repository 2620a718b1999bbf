#include "support/game_stage.h"

namespace ludo {

namespace {

using SavedPlayerTest = GameStage;

// Without a network nothing but the device's own cache can bring it back.
TEST_F(SavedPlayerTest, AllThatRewardsGaveIsThereAfterAKill) {
  StartInLobby({.coins = 500, .gems = 7, .isOnline = false});
  DataManager& data = *DataManager::Instance();
  const auto reward = [](auto what, int amount) {
    auto made = std::make_shared<RewardData>();
    made->Init(what, amount);
    return made;
  };
  const auto die = [] { return User().GetUserCollectionItem(*DataManager::Instance()->GetCollectionItemDataById("dice_coral")); };
  const int exp = data.GetExpSumToReachLevel(2) + 3;
  data.GiveRewardsToUser({reward(RewardType::Coin, 120), reward(RewardType::Gem, 5), reward(RewardType::Exp, exp),
                          reward(die()->collectionItemData, die()->collectionItemData->shardsAmountToAcquire + 2)});
  die()->Claim();
  const int shardsLeft = die()->Count();

  End(Ending::Killed);
  Launch();
  ASSERT_TRUE(WaitUntil([] { return DataManager::Instance()->userData->userDataInited; }));
  EXPECT_EQ(User().coins, 620);
  EXPECT_EQ(User().gems, 12);
  EXPECT_EQ(User().exp, exp);
  EXPECT_EQ(User().level, 2);
  EXPECT_EQ(die()->state, CollectionItemState::Acquired);
  EXPECT_EQ(die()->Count(), shardsLeft);
}

}  // namespace

}  // namespace ludo
