#pragma once

#include "lobby/rewards/get_reward_effect.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"

namespace ludo {

struct LevelUpData;

// The player in the lobby's top bar: picture, level, and the way to the next level. Experience lands on the `GetRewardEffect` beside it.
class PlayerInfoPanel : public Component, public IRewardText {
 public:
  static constexpr Vec2 Size{290, 150};
  static PlayerInfoPanel& Build(SceneObject& parent);

  void InitPlayerInfoPanel();
  // Shows how far this much experience is within the player's level.
  void SetValue(float rewardValue) override;
  // A full bar and the number of a level that is being celebrated; with none, the player's own.
  void SetNextLevelProgress(const LevelUpData* levelUpData);

 private:
  Ref<Image> avatar, bg;
  Ref<Slider> levelProgressBar;
  Ref<Label> level;
};

}  // namespace ludo
