#include "platform/loop/frame_pacer.h"

#include <algorithm>
#include <thread>

namespace ludo {

void FramePacer::Rest(int framesPerSecond) {
  // The display's rate is rounded to a whole number. So the loop makes one frame a second more than that. Otherwise it could sleep too
  // long, and the display would show the same picture twice.
  const std::chrono::microseconds frame(1'000'000 / (framesPerSecond + 1));
  // After a late frame, the next frames don't hurry to catch up.
  due = std::max(due + frame, std::chrono::steady_clock::now());
  std::this_thread::sleep_until(due);
}

}  // namespace ludo
