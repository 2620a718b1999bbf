/*
 * Collects the rewards of a match, both as a plain list and sorted into bags by type.
 */
#include "data/records/match_rewards.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GameRewardData, Data) { return {FIELD(rewards), FIELD(bagRewards), FIELD(rewardMultiplier), FIELD(chests)}; }

void GameRewardData::Init(DataList<RewardData> firstRewards, int multiplier) {
  rewards = std::move(firstRewards);
  rewardMultiplier = multiplier;
  chests.clear();
  bagRewards.clear();
}

void GameRewardData::AddReward(RewardType type, int value) {
  rewards.push_back(std::make_shared<RewardData>());
  rewards.back()->Init(type, value);
}

void GameRewardData::AddBagReward(RewardType type, int value, RewardType /*bagType*/) {
  auto reward = std::make_shared<RewardData>();
  reward->Init(type, value);
  AddRewardInBag(reward);
}

// The first reward in a bag decides the bag's type. Coins 50, gems 5 and coins 20 give two bags:
// coins with 50 and 20, and gems with 5. Bags stand in the order in which their types first came.
void GameRewardData::AddRewardInBag(std::shared_ptr<RewardData> reward) {
  if (!reward) return;
  for (const auto& bag : bagRewards)
    if (!bag->rewards.empty() && bag->rewards.front()->rewardType == reward->rewardType) return bag->AddReward(reward);
  bagRewards.push_back(std::make_shared<RewardBagData>());
  bagRewards.back()->AddReward(reward);
}

}  // namespace ludo
