#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// How many play, and by which rules. The numbers are stored and sent: never change them.

enum class PlayerModeType { TwoPlayer, FourPlayers, Teams, Friends, Bots, Local };
LUDO_ENUM_NAMES(PlayerModeType, TwoPlayer, FourPlayers, Teams, Friends, Bots, Local)

enum class PlayerModeGroup { Default, FriendsAndLocal };
LUDO_ENUM_NAMES(PlayerModeGroup, Default, FriendsAndLocal)

enum class GameModeType : uint8_t { Quick, Classic, Zumvek };
LUDO_ENUM_NAMES(GameModeType, Quick, Classic, Zumvek)

enum class EGamePlayGoalsType { Capture, GoHome };
LUDO_ENUM_NAMES(EGamePlayGoalsType, Capture, GoHome)

}  // namespace ludo
