#pragma once

#include "data/records/rewards.h"

namespace ludo {

// Draws the reward of a bonus card from the configured options. Options for collectibles count only while there is a collectible to win.
// Null when no option is left.
std::shared_ptr<RewardData> GenerateAdReward();

}  // namespace ludo
