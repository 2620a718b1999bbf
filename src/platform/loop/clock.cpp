/*
 * Reads the machine's clocks for the loop and converts the readings to whole microseconds.
 */
#include "platform/loop/clock.h"

#include <chrono>
#include <ctime>

namespace ludo {

int64_t WallClock::Monotonic() {
#ifdef CLOCK_BOOTTIME
  // `std::chrono::steady_clock` would stand still while the machine sleeps.
  timespec time{};
  if (clock_gettime(CLOCK_BOOTTIME, &time) == 0) return int64_t{time.tv_sec} * 1'000'000 + time.tv_nsec / 1000;
#endif
  using namespace std::chrono;
  return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

int64_t WallClock::Utc() {
  using namespace std::chrono;
  return duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
}

// The offset includes daylight saving time if it applies at that moment, so it can differ between
// two values of `utc`. One hour ahead gives 3600.
int WallClock::LocalOffset(int64_t utc) {
  std::time_t seconds = static_cast<std::time_t>(utc / 1'000'000);
  std::tm local{};
  localtime_r(&seconds, &local);
  return static_cast<int>(local.tm_gmtoff);
}

}  // namespace ludo
