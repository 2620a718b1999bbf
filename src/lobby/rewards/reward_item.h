#pragma once

#include "data/records/match_rewards.h"
#include "data/records/rewards.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// A card with one reward, or a bag of rewards, and its amount, in the colour of its rarity. It isn't animated.
class RewardItem : public Component {
 public:
  static constexpr Vec2 Size{210, 250};
  static RewardItem& Build(SceneObject& parent);

  const std::shared_ptr<RewardData>& Data() const { return data; }

  void Init(std::shared_ptr<RewardData> reward);
  // Shows the closed bag and how many rewards it holds.
  void Init(std::shared_ptr<RewardBagData> bag);
  // Opens the bag and adds its rewards up to a single one, which the card then shows. Returns none if the card has no bag.
  std::shared_ptr<RewardData> ClaimBag();
  void UpdateRewardCount(int newCount);
  void AddRewardCount(int count) { UpdateRewardCount(rewardValue += count); }
  void UpdateRewardCountMultiplier(int multiCount) { UpdateRewardCount(rewardValue *= multiCount); }

 private:
  Ref<Image> background, icon, bagRewardIcon;
  Ref<SceneObject> bagContainer;
  Ref<Label> rewardCountText;
  std::shared_ptr<RewardData> data;
  std::shared_ptr<RewardBagData> bagData;
  int rewardValue = 0;
};

// A card like `RewardItem`, for the reward of a race's objective.
class LeaderboardGameBoardRewardItem : public Component {
 public:
  static LeaderboardGameBoardRewardItem& Build(SceneObject& parent);

  const std::shared_ptr<LeaderboardRewardData>& Data() const { return data; }

  void Init(std::shared_ptr<LeaderboardRewardData> reward);
  void UpdateRewardCount(int newCount);

 private:
  Ref<Image> background, icon;
  Ref<Label> rewardCountText;
  std::shared_ptr<LeaderboardRewardData> data;
};

// A card like `RewardItem`, for the dialog that thanks the player for logging in. That dialog fills the card.
class LoginRewardItem : public Component {
 public:
  static LoginRewardItem& Build(SceneObject& parent);

  SceneObject& Root() const { return *root; }
  Image& Icon() const { return *icon; }
  Label& Amount() const { return *amount; }

 private:
  Ref<SceneObject> root;
  Ref<Image> icon;
  Ref<Label> amount;
};

}  // namespace ludo
