#pragma once

#include "lobby/rewards/get_reward_effect.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

enum class RewardType;

// The counter of the player's coins or gems, with a plus that leads to the shop. The screen that shows it sets its value.
class PlayerRewardPanel : public Component, public IRewardText {
 public:
  static constexpr Vec2 Size{280, 80};
  // `currency` is coins or gems.
  static PlayerRewardPanel& Build(SceneObject& parent, RewardType currency);

  // The whole counter is the button.
  Button& AddButton() const { return *addButton; }
  SceneObject& PlusObject() const { return *plusObject; }
  // Where flying rewards of this currency land.
  GetRewardEffect& Target() const { return *Object().Get<GetRewardEffect>(); }

  void SetValue(float rewardValue) override;

 private:
  Ref<Button> addButton;
  Ref<Label> amountText;
  Ref<SceneObject> plusObject;
};

}  // namespace ludo
