#pragma once

#include "data/records/match_rewards.h"
#include "data/records/rewards.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// What the cards of rewards have in common: a picture and an amount, on the colour of a rarity. They aren't animated.
class ARewardCard : public Component {
 public:
  static constexpr Vec2 Size{210, 250};

  void UpdateRewardCount(int newCount);

 protected:
  void BuildCard();

  Ref<Image> background, icon;
  Ref<Label> rewardCountText;
};

// A card with one reward, or a bag of rewards.
class RewardItem : public ARewardCard {
 public:
  static RewardItem& Build(SceneObject& parent);

  const std::shared_ptr<RewardData>& Data() const { return data; }

  void Init(std::shared_ptr<RewardData> reward);
  // Shows the closed bag and how many rewards it holds.
  void Init(std::shared_ptr<RewardBagData> bag);
  // Opens the bag and adds its rewards up to a single one, which the card then shows. Returns none if the card has no bag.
  std::shared_ptr<RewardData> ClaimBag();
  void AddRewardCount(int count) { UpdateRewardCount(rewardValue += count); }
  void UpdateRewardCountMultiplier(int multiCount) { UpdateRewardCount(rewardValue *= multiCount); }

 private:
  Ref<Image> bagRewardIcon;
  Ref<SceneObject> bagContainer;
  std::shared_ptr<RewardData> data;
  std::shared_ptr<RewardBagData> bagData;
  int rewardValue = 0;
};

// A card for the reward of a race's objective.
class LeaderboardGameBoardRewardItem : public ARewardCard {
 public:
  static LeaderboardGameBoardRewardItem& Build(SceneObject& parent);

  const std::shared_ptr<LeaderboardRewardData>& Data() const { return data; }

  void Init(std::shared_ptr<LeaderboardRewardData> reward);

 private:
  std::shared_ptr<LeaderboardRewardData> data;
};

// A card for the dialog that thanks the player for logging in. That dialog fills the card.
class LoginRewardItem : public ARewardCard {
 public:
  static LoginRewardItem& Build(SceneObject& parent);

  SceneObject& Root() const { return Object(); }
  Image& Icon() const { return *icon; }
  Label& Amount() const { return *rewardCountText; }
};

}  // namespace ludo
