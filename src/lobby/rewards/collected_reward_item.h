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
  // Builds what all kinds have below `parent`, and returns the light behind the icon.
  SceneObject& BuildParts(SceneObject& parent);
  // A die or a token comes in shards, and carries the mark of one.
  void ShowIcon(const RewardData& reward);
  // Lets the icon spring up, with the burst a moment later.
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

  // Told instead of the target when the flight can't reach it; with none when the target is gone.
  Callback<void(GetRewardEffect*)> onTargetMissed;

  void Init(std::shared_ptr<RewardData> reward) override;
  void InitEffects() override;
  void MoveToTarget(GetRewardEffect& target);
  void UpdateLeaderBoardCurrencyIcon(ELeaderBoardType type);

 private:
  Routine Fly();
  void Land();
  // What the player has of its kind by now, this reward included.
  int GetRewardCurrentValue() const;

  // What flies. The item's own object keeps its place in the row.
  Ref<SceneObject> flyer, fXTrail, fXIdle;
  Ref<Label> amount;
  Ref<Animator> amountAnimator;
  std::string showPlusRotationEventTrigger = "ShowPlusRotation";
  // The way leaves in this direction and reaches the target from below; both bends are so long.
  Vec2 flyControlPointDirection{0.55F, -0.85F};
  float flyRandomPathOffset = 340;
  // The flight's duration moves from the longest to the shortest share of `moveTargetDuration`, so much of the way each second.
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
