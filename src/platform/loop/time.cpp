/*
 * Reads the date from the engine's clock, or from a local WallClock when no engine exists.
 */
#include "platform/loop/time.h"

#include "platform/loop/engine.h"

namespace ludo {

int64_t Time::UtcMicros() { return Engine::Exists() ? Engine::Get().TheClock().Utc() : WallClock().Utc(); }

int64_t Time::LocalMicros() {
  WallClock machine;
  Clock& clock = Engine::Exists() ? Engine::Get().TheClock() : static_cast<Clock&>(machine);
  int64_t utc = clock.Utc();
  // The offset is in seconds: 3600 adds 3'600'000'000 microseconds.
  return utc + clock.LocalOffset(utc) * int64_t{1'000'000};
}

}  // namespace ludo
