#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// What a tile of the board carries. The numbers travel between players: never change them. A value that comes from a room may be no member
// at all, so every switch over it needs a default.
enum class BoardTileActionType { None, Rocket, GoldenDice, SilverDice, RainbowDice, BoardReward, LeaderboardReward };
LUDO_ENUM_NAMES(BoardTileActionType, None, Rocket, GoldenDice, SilverDice, RainbowDice, BoardReward, LeaderboardReward)

// What a bonus tile gives besides rewards.
enum class BoardBonusType { SilverDice, Rocket };
LUDO_ENUM_NAMES(BoardBonusType, SilverDice, Rocket)

}  // namespace ludo
