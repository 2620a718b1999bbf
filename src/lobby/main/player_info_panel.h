#pragma once

#include "lobby/rewards/get_reward_effect.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"

namespace ludo {

struct LevelUpData;

// The player in the lobby's top bar: picture, level, and progress to the next level. Flying experience lands on the `GetRewardEffect` of
// the same object.
class PlayerInfoPanel : public Component, public IRewardText {
 public:
  static constexpr Vec2 Size{290, 150};
  static PlayerInfoPanel& Build(SceneObject& parent);

  void InitPlayerInfoPanel();
  // Shows how far this much experience is within the player's level.
  void SetValue(float rewardValue) override;
  // Shows a full bar and the number of the level that is being celebrated. When `levelUpData` is null, shows the player's own level and
  // progress.
  void SetNextLevelProgress(const LevelUpData* levelUpData);

 private:
  Ref<Image> avatar, bg;
  Ref<Slider> levelProgressBar;
  Ref<Label> level;
};

}  // namespace ludo
