#include "platform/loop/frame_pacer.h"

#include <algorithm>
#include <thread>

namespace ludo {

void FramePacer::Rest(int framesPerSecond) {
  // The display's rate is rounded to a whole number. One frame a second more keeps the loop ahead of the display, so that it never misses a
  // picture because it sleeps.
  const std::chrono::microseconds frame(1'000'000 / (framesPerSecond + 1));
  // After a late frame, the next ones don't hurry to catch up.
  due = std::max(due + frame, std::chrono::steady_clock::now());
  std::this_thread::sleep_until(due);
}

}  // namespace ludo
