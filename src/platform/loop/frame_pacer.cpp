#include "platform/loop/frame_pacer.h"

#include <algorithm>
#include <thread>

namespace ludo {

void FramePacer::Rest(int framesPerSecond) {
  // Rates are reported in whole numbers. One more keeps us just ahead of the display, so that sleeping never costs one of its pictures.
  const std::chrono::microseconds frame(1'000'000 / (framesPerSecond + 1));
  // A late frame is not caught up with.
  due = std::max(due + frame, std::chrono::steady_clock::now());
  std::this_thread::sleep_until(due);
}

}  // namespace ludo
