#pragma once

#include <string>
#include <string_view>

#include "platform/animation/animator.h"
#include "platform/base/ordered_map.h"
#include "platform/object/build.h"

namespace ludo {

enum class CollectionItemType;
enum class RewardType;

// A counter that can show any value on the way to its total.
class IRewardText {
 public:
  virtual ~IRewardText() = default;
  virtual void SetValue(float rewardValue) = 0;

 protected:
  // Rounds to the nearest integer, and halves to the nearest even one.
  static int Whole(float value);
};

// Makes a counter the place where a flying reward lands: it jumps, sparkles and counts up to the new total. It credits nothing, because the
// player has already received the reward.
class GetRewardEffect : public Component {
 public:
  // Lets `counter` receive rewards. `center` is where they land; it jumps and plays `effect`. If `counter` has an `IRewardText`, that
  // counts up.
  static GetRewardEffect& AddTo(SceneObject& counter, SceneObject& center, std::string_view effect);

  std::string animationStateName = "Receive";
  float effectLifetime = 1.2F, playTextDuration = 0.55F;  // seconds
  // Called when a reward lands, not when the count ends.
  Callback<void(GetRewardEffect*)> onEffectsCompleted;

  SceneObject* CenterObject() const { return centerObject.Get(); }
  IRewardText* RewardText() const { return rewardText ? rewardText->Get<IRewardText>() : nullptr; }

  void Initialize(Callback<void(GetRewardEffect*)> onCompleted) { onEffectsCompleted = std::move(onCompleted); }
  // Plays the landing of a reward of `amount`, after which the balance is `total`.
  void Show(int total, int amount);

 protected:
  virtual void PlayAnimation();
  virtual void PlayEffect();
  virtual void PlayText();

 private:
  Routine CountUp();

  Ref<SceneObject> rewardText, effectParentObject, centerObject;
  Ref<Animator> animator;
  Template<SceneObject> effectTemplate;
  int currentRewardValue = 0, lastRewardValue = 0;
};

using RewardObjectDictionary = OrderedMap<RewardType, Ref<GetRewardEffect>>;

// A screen that knows where rewards land on it. A reward without a place just vanishes.
class IRewardTargetProvider {
 public:
  virtual ~IRewardTargetProvider() = default;
  virtual GetRewardEffect* GetRewardTargetObject(RewardType type) = 0;
  virtual GetRewardEffect* GetRewardTargetObject(CollectionItemType type, const std::string& id) = 0;
};

}  // namespace ludo
