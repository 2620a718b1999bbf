#include "platform/loop/clock.h"

#include <chrono>
#include <ctime>

namespace ludo {

int64_t WallClock::Monotonic() {
  using namespace std::chrono;
  return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

int64_t WallClock::Utc() {
  using namespace std::chrono;
  return duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
}

int WallClock::LocalOffset(int64_t utc) {
  std::time_t seconds = static_cast<std::time_t>(utc / 1'000'000);
  std::tm local{};
  localtime_r(&seconds, &local);
  return static_cast<int>(local.tm_gmtoff);
}

}  // namespace ludo
