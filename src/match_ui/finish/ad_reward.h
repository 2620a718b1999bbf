#pragma once

#include "data/records/rewards.h"

namespace ludo {

// Draws the reward of a bonus card by the configured options. Options for collectibles count only while there is one to win; none when
// nothing is left to draw from.
std::shared_ptr<RewardData> GenerateAdReward();

}  // namespace ludo
