#pragma once

#include "data/records/rewards.h"
#include "platform/ui/image.h"

namespace ludo {

// Shows a reward's picture. The picture of a collectible may have to be loaded first.
void ShowRewardIcon(Image& image, const RewardData& reward);

}  // namespace ludo
