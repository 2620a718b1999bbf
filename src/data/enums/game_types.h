#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// Against whom a match is played. The numbers are stored and sent: never change them.
enum class EGameType { Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI };
LUDO_ENUM_NAMES(EGameType, Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI)

}  // namespace ludo
