#pragma once

#include "data/records/rewards.h"
#include "platform/ui/image.h"

namespace ludo {

// Shows a reward's picture; that of a collectible as soon as it is there.
void ShowRewardIcon(Image& image, const RewardData& reward);

// The thing that is collected in a race of this kind.
SpritePtr LeaderBoardImage(ELeaderBoardType type);

}  // namespace ludo
