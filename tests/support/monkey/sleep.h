#pragma once

#include <cstdint>

namespace ludo {

// How much of so many seconds of sleep the game's clock counts. A sleeping machine's steady clock stands still, its others go on.
int64_t SecondsCountedOfSleep(int64_t seconds);

}  // namespace ludo
