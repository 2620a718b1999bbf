#pragma once

#include <chrono>

namespace ludo {

// Keeps a loop from making more frames than the display shows. Doesn't sleep when vertical sync has already used up the time of the frame.
class FramePacer {
 public:
  // Called after each frame; sleeps until the next is due.
  void Rest(int framesPerSecond);

 private:
  std::chrono::steady_clock::time_point due;
};

}  // namespace ludo
