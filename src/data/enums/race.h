#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// The weekly race. The numbers are stored and sent: never change them.

enum class EObjectiveType { LeaderBoardReward, None };
LUDO_ENUM_NAMES(EObjectiveType, LeaderBoardReward, None)

// The artwork of a race. Each new race has the next one in this list.
enum class ELeaderBoardType { TropicalAdventure, DroneRace, DiveChampions, AcrossSahara, UpUpAndAway };
LUDO_ENUM_NAMES(ELeaderBoardType, TropicalAdventure, DroneRace, DiveChampions, AcrossSahara, UpUpAndAway)

}  // namespace ludo
