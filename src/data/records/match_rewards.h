#pragma once

#include "data/records/rewards.h"

namespace ludo {

enum class RewardType;

// Rewards that are shown together, in one bag.
struct RewardBagData {
  DataList<RewardData> rewards;

  void AddReward(std::shared_ptr<RewardData> reward) { rewards.push_back(std::move(reward)); }
};

// One reward of each kind.
struct RewardTypesData {
  std::shared_ptr<RewardData> coin, exp, gem, key;

  const std::shared_ptr<RewardData>& Coin() const { return coin; }
  const std::shared_ptr<RewardData>& Exp() const { return exp; }
  const std::shared_ptr<RewardData>& Gem() const { return gem; }
  const std::shared_ptr<RewardData>& Key() const { return key; }
};

// What the user has won in the current match. The match fills it, and at its end the rewards are shown and paid out.
struct GameRewardData : Data {
  LUDO_RECORD(GameRewardData)
  DataList<RewardData> rewards;
  DataList<RewardBagData> bagRewards;  // one for each reward type
  int rewardMultiplier = 0;            // by which the stake multiplies the rewards; 1 without a stake
  DataList<ChestData> chests;          // in the order in which they were won

  // Begins anew with these rewards, and without bags and chests.
  void Init(DataList<RewardData> firstRewards, int multiplier);
  void AddReward(RewardType type, int value);
  void AddBagReward(RewardType type, int value, RewardType bagType);
  // Adds a reward to the bag of its type. Null is ignored.
  void AddRewardInBag(std::shared_ptr<RewardData> reward);
};

}  // namespace ludo
