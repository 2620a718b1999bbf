#pragma once

#include <cstdint>

namespace ludo {

// How many seconds the game's clock counts while the machine sleeps for so many. The machine's steady clock stands still then, its others
// go on.
int64_t SecondsCountedOfSleep(int64_t seconds);

}  // namespace ludo
