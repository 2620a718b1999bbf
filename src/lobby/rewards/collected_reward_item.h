#pragma once

#include "data/records/rewards.h"
#include "lobby/rewards/collected_reward_effect.h"
#include "lobby/rewards/get_reward_effect.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class ELeaderBoardType;

// One reward that a dialog presents with a burst. The dialog builds it, calls `Init` and hides the container; when the reward's turn has
// come it shows the container and calls `InitEffects`.
class ACollectedRewardItem : public Component {
 public:
  static constexpr float RewardExplosionInvokWaitTime = 0.1F;
  static constexpr Vec2 Size{280, 300};

  SceneObject& Container() const { return *container; }
  const std::shared_ptr<RewardData>& Data() const { return data; }

  virtual void Init(std::shared_ptr<RewardData> reward) = 0;
  virtual void InitEffects() = 0;
  void RewardExplosionShow() { fXRewardExplosion->SetActive(true); }

 protected:
  // Builds the parts that all kinds of rewards have, below `parent`. Returns the light behind the icon.
  SceneObject& BuildParts(SceneObject& parent);
  // Dice and tokens are collected in shards, so their icon carries the picture of a shard.
  void ShowIcon(const RewardData& reward);
  // Lets the icon spring up, followed by the burst.
  void Appear(const std::string& trigger);

  Ref<SceneObject> container, fXRewardExplosion;
  Ref<Image> icon, shardMark;
  Ref<Animator> iconAnimator;
  Ref<CollectedRewardEffect> rewardEffect;
  std::string showEventTrigger = "Show";
  std::shared_ptr<RewardData> data;
};

// A reward that flies to its counter.
class CollectedRewardItem : public ACollectedRewardItem {
 public:
  static CollectedRewardItem& Build(SceneObject& parent);

  // Called when the reward can't land on its target, with the target's effect, or with none if the target no longer exists.
  Callback<void(GetRewardEffect*)> onTargetMissed;

  void Init(std::shared_ptr<RewardData> reward) override;
  void InitEffects() override;
  void MoveToTarget(GetRewardEffect& target);
  void UpdateLeaderBoardCurrencyIcon(ELeaderBoardType type);

 private:
  Routine Fly();
  void Land();
  // The player's balance of this kind of reward, this reward included.
  int GetRewardCurrentValue() const;

  // The part that flies. The item's own object stays and keeps its place in the row.
  Ref<SceneObject> flyer, fXTrail, fXIdle;
  Ref<Label> amount;
  Ref<Animator> amountAnimator;
  std::string showPlusRotationEventTrigger = "ShowPlusRotation";
  // The way starts in this direction and reaches the target from below. The curve's two control points are `flyRandomPathOffset` away from
  // its ends.
  Vec2 flyControlPointDirection{0.55F, -0.85F};
  float flyRandomPathOffset = 340;
  // The flight speeds up. The time for the whole way falls from `accelerationRangeMax` to `accelerationRangeMin` times
  // `moveTargetDuration`. `accelerationSpeed` is the share of this change in a second.
  float accelerationSpeed = 1.6F, accelerationRangeMax = 1.7F, accelerationRangeMin = 0.55F, moveTargetDuration = 0.8F;

  Ref<GetRewardEffect> targetEffect;
};

// A reward of a level's chest, with its amount.
class LevelUpCollectedRewardItem : public ACollectedRewardItem {
 public:
  static LevelUpCollectedRewardItem& Build(SceneObject& parent);

  void Init(std::shared_ptr<RewardData> reward) override;
  void InitEffects() override;
  void RewardTextShow();

 private:
  Ref<Animator> rewardAnimator;
  Ref<Label> rewardCountText;
  float rewardTextInvokWaitTime = 0.25F;
};

}  // namespace ludo
