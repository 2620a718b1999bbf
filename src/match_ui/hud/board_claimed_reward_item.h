#pragma once

#include "data/records/rewards.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"

namespace ludo {

// The picture of a reward that rises from a place of the board and fades. The code that builds it must also remove it. Its parent should be
// `GameViewController::boardClaimedRewardsParent`.
class BoardClaimedRewardItem : public Component {
 public:
  static BoardClaimedRewardItem& Build(SceneObject& parent);

  float animationSpeedCoef = 1.25F;     // the share of its way that it goes in a second
  float animationPositionOffset = 160;  // how far it rises

  void Init(Vec2 worldPosition, const RewardData& reward, bool isBagReward);

 private:
  Routine Rise();

  Ref<CanvasGroup> canvasGroup;
  Ref<Image> currencyIcon, bagIcon;
  Ref<SceneObject> currencyContainer, bagContainer;
};

}  // namespace ludo
