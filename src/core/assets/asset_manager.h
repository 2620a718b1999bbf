#pragma once

#include "core/singletons/mono_singleton.h"
#include "data/enums.h"
#include "platform/base/ordered_map.h"
#include "platform/draw/sprite.h"

namespace ludo {

// The pictures of things that have no record of their own.
class AssetManager : public AManager<AssetManager> {
 public:
  using Icons = OrderedMap<RewardType, SpritePtr>;
  // What a reward looks like, alone and in a bag of rewards.
  const Icons& RewardIcons();
  const Icons& BagRewardIcons();

 private:
  Icons rewardIcons, bagRewardIcons;
};

}  // namespace ludo
