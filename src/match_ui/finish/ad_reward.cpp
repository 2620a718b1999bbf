/*
 * Picks a reward by weight in one or two draws. The first draw covers all options that can be
 * fulfilled and settles the kind of reward. If it lands on a collectible, a second draw among the
 * collectible options chooses which type, and a random item of that type is the reward.
 */
#include "match_ui/finish/ad_reward.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/rooms.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

using Options = DataList<ChestVideoRewardData>;

// The list must not be empty, because the weighted choice falls back to its first entry.
std::shared_ptr<ChestVideoRewardData> Draw(const Options& options) {
  int total = 0;
  for (const auto& option : options) total += option->weight;
  return ChestRewardOpenDialog::GetRandomWeightedReward(options, Random::Int(0, total));
}

// The collectibles that the option can give: keys of the city, or other collectibles that the chests of the match could contain.
DataList<CollectionItemData> Candidates(const ChestVideoRewardData& option) {
  DataList<CollectionItemData> found;
  auto add = [&](const auto& items) {
    for (const auto& item : items)
      if (item && item->type == option.collectionRewardType) found.push_back(item);
  };
  if (option.collectionRewardType == CollectionItemType::Key) {
    add(DataManager::Instance()->configData->GetRoomPossibleCollectionItems(GameData::CurrentRoom()));
  } else if (GameData::RewardData()) {
    // Without reward data for the match the list stays empty, and `GenerateAdReward` then drops
    // the option.
    for (const auto& chest : GameData::RewardData()->chests) add(chest->possibleCollectionItems);
  }
  return found;
}

int AmountOf(const ChestVideoRewardData& option) {
  switch (option.rewardType) {
    case RewardType::Gem:
      return option.gemRewardAmount;
    case RewardType::Coin:
      // A minimum entry fee of 500 and a percentage of 30 give 150 coins. Without a current room
      // the amount is 0.
      return GameData::CurrentRoom() ? GameData::CurrentRoom()->minEntryFee * option.goldRewardPercentage / 100 : 0;
    default:
      return 1;
  }
}

}  // namespace

std::shared_ptr<RewardData> GenerateAdReward() {
  const auto& settings = DataManager::Instance()->configData->chestVideoRewardSettingsData;
  if (!settings) return nullptr;
  auto isCollection = [](const auto& option) { return option->rewardType == RewardType::Collection; };
  Options options;
  // Options without candidates go before the draw, so that `Random::Pick` below always has
  // something to choose from.
  std::ranges::copy_if(settings->chestVideoRewardsData, std::back_inserter(options),
                       [&](const auto& option) { return !isCollection(option) || !Candidates(*option).empty(); });
  if (options.empty()) return nullptr;

  auto reward = DataManager::CreateNewData<RewardData>();
  std::shared_ptr<ChestVideoRewardData> option = Draw(options);
  if (isCollection(option)) {
    // The option just drawn is itself a collectible, so at least one remains. The new draw may
    // still settle on another type than the first.
    std::erase_if(options, [&](const auto& one) { return !isCollection(one); });
    const DataList<CollectionItemData> candidates = Candidates(*Draw(options));
    reward->Init(Random::Pick(candidates), 1);
  } else {
    reward->Init(option->rewardType, AmountOf(*option));
  }
  return reward;
}

}  // namespace ludo
