#pragma once

#include "data/records/match_rewards.h"
#include "data/records/rewards.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// A still card of one reward, or of a bag of rewards, with its amount, in the colour of its rarity.
class RewardItem : public Component {
 public:
  static constexpr Vec2 Size{210, 250};
  static RewardItem& Build(SceneObject& parent);

  const std::shared_ptr<RewardData>& Data() const { return data; }

  void Init(std::shared_ptr<RewardData> reward);
  // Shows the closed bag and how many rewards it holds.
  void Init(std::shared_ptr<RewardBagData> bag);
  // Opens the bag: its rewards become one, which the card then shows. None without a bag.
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

// The same card for the reward of a race's objective.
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

// The same card, which the dialog that thanks for logging in fills by itself.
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
