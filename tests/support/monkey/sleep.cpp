#include "support/monkey/sleep.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <ctime>

#include "platform/loop/clock.h"

static int64_t slept = 0;

// Replaces the system's function, so that the game's real clock can be used.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
  const auto result = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
  if (clock == CLOCK_REALTIME || clock == CLOCK_BOOTTIME) time->tv_sec += slept;
  return result;
}

namespace ludo {

int64_t SecondsCountedOfSleep(int64_t seconds) {
  WallClock clock;
  const int64_t before = clock.Monotonic();
  slept = seconds;
  const int64_t after = clock.Monotonic();
  slept = 0;
  return (after - before) / 1'000'000;
}

}  // namespace ludo
