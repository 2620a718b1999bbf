#pragma once

#include <chrono>

namespace ludo {

// Keeps a loop from making more frames than the display shows. Where vertical sync has used up a frame's time already, it doesn't sleep.
class FramePacer {
 public:
  // Called after each frame; sleeps until the next is due.
  void Rest(int framesPerSecond);

 private:
  std::chrono::steady_clock::time_point due;
};

}  // namespace ludo
