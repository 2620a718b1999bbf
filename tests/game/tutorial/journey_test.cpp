/*
 * Plays through the game by taps and keeps separate accounts of what the player should own. After
 * a match or a visit to the lobby, the promised rewards are added to these savings, fees and keys
 * are taken off, and the sums must equal the user's real balances. PlayMatch and SeeTheLobby have
 * to alternate, since each books only its own part.
 */
#include "core/ui/dialog_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/cache/cache_service.h"
#include "platform/ui/label.h"
#include "support/game_stage.h"
#include "support/sensible_player.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// What the player should own, added up from what the configuration and the matches promise.
struct Savings {
  int coins = 0, gems = 0, exp = 0, keys = 0;

  void Add(const DataList<RewardData>& rewards, int times = 1) {
    for (const auto& reward : rewards) {
      const int value = reward->rewardValue * times;
      if (reward->rewardType == RewardType::Coin) coins += value;
      if (reward->rewardType == RewardType::Gem) gems += value;
      if (reward->rewardType == RewardType::Exp) exp += value;
      // Keys are collection items, not a reward type of their own, and other rewards may have no
      // item.
      if (reward->collectionItem && reward->collectionItem->id == GameLobbyController::BlueKeyId) keys += value;
    }
  }
  // The multiplier applies to the plain rewards and the bags but not to the chests. With a
  // multiplier of 2, a reward of 50 coins counts as 100 and a chest stays as it is.
  void Add(const GameRewardData& won) {
    Add(ChestData::GetRewardsData(won.chests));
    Add(won.rewards, won.rewardMultiplier);
    for (const auto& bag : won.bagRewards) Add(bag->rewards, won.rewardMultiplier);
  }
  std::vector<int> All() const { return {coins, gems, exp, keys}; }
};

class JourneyTest : public GameStage {
 protected:
  static std::vector<int> Owned() { return {User().coins, User().gems, User().exp, CountOf(GameLobbyController::BlueKeyId)}; }

  void PlayMatch(int fee) {
    ASSERT_TRUE(player.PlayToResult());
    savings.coins -= fee;
    savings.Add(*GameData::RewardData());
    EXPECT_EQ(Owned(), savings.All());
  }
  // Goes through all that the lobby presents, up to the set-up of the next match.
  void SeeTheLobby() {
    ASSERT_TRUE(player.GoToSetUp());
    // Books the chests of the level that was left: going from 1 to 3 adds those of levels 1 and 2.
    // The member remembers how far this has come, so nothing is added twice.
    for (; level < User().level; level++)
      savings.Add(ChestData::GetRewardsData(DataManager::Instance()->GetLevelUpDataByLevel(level)->chests));
    // None during the tutorial, one while the first room is the last unlocked, otherwise two.
    // Further cities are not told apart.
    const size_t opened = TutorialManager::Instance()->IsTutorialActive() ? 0 : User().lastUnlockedRoom == Config().roomsData[0] ? 1 : 2;
    for (; cities < opened; cities++) {
      savings.Add(ChestData::GetRewardsData({Config().roomsData[cities]->unlockReward}));
      // The first city costs one key, which the savings begin with, and the second costs five.
      savings.keys -= cities == 0 ? 1 : 5;
    }
    EXPECT_EQ(Owned(), savings.All());
    if (cities == 1) EXPECT_EQ(Get<Label>("KeyBar/Count").Text(), std::to_string(savings.keys) + "/5");
  }

  SensiblePlayer player{*this};
  Savings savings{.coins = 1000, .gems = 20, .keys = 1};
  int level = 1;
  size_t cities = 0;
};

TEST_F(JourneyTest, ANewPlayerIsTaughtLevelsUpAndReachesTheSecondCityByTapsAlone) {
  clock->SetFrameMicros(200'000);
  Start();
  EXPECT_EQ(Owned(), savings.All());
  PlayMatch(0);
  // Fixed numbers, so that a mistake shared by the savings and the game would show: the first
  // match is free and brings 1000 coins and 7 exp.
  EXPECT_EQ(Owned(), (std::vector{2000, 20, 7, 1}));
  SeeTheLobby();
  // Asks for failures because a failed ASSERT in the helpers doesn't end this loop.
  for (int match = 1; cities < 2 && !HasFailure(); match++) {
    SCOPED_TRACE("match " + std::to_string(match));
    ASSERT_LT(player.matches, 5) << "the second city is too far away";
    PlayMatch(100);
    if (!HasFailure()) SeeTheLobby();
  }
  EXPECT_GE(level, 2);

  Restart();
  Wait(3);
  // After the restart the balances come from what was saved.
  EXPECT_EQ(Owned(), savings.All());
  EXPECT_EQ(User().level, level);
  EXPECT_EQ(GameData::CurrentRoom()->roomDisplayName, "Accra");
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen() || TutorialManager::Instance()->IsTutorialActive());
  EXPECT_EQ(errors, std::vector<std::string>{});
  EXPECT_TRUE(player.problems.empty());
}

TEST_F(JourneyTest, WhoeverIsBrokePlaysOnInTheFirstCityWithTheDailyGift) {
  clock->SetFrameMicros(200'000);
  StartInLobby({.level = 4, .coins = 0, .cities = 3});
  ASSERT_TRUE(player.GoToSetUp() && player.ChooseMatch());
  EXPECT_EQ(GameData::CurrentRoom()->roomName, "lagos");
  EXPECT_EQ(player.daysWithoutCoins, 0);

  // Broke a second time. The zero is also written to the cache and saved, and this time the player
  // has to wait a day for coins.
  User().coins = 0;
  CacheService::SaveUserResources(User());
  DataManager::Instance()->SaveUserData();
  Wait(1);
  ASSERT_TRUE(player.ChooseMatch());
  EXPECT_EQ(player.daysWithoutCoins, 1);
  EXPECT_EQ(User().coins, 310);
  EXPECT_EQ(errors, std::vector<std::string>{});
}

}  // namespace
}  // namespace ludo
