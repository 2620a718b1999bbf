#pragma once

#include "data/records/rewards.h"
#include "platform/ui/image.h"

namespace ludo {

// Shows a reward's picture; that of a collectible as soon as it is there.
void ShowRewardIcon(Image& image, const RewardData& reward);

}  // namespace ludo
