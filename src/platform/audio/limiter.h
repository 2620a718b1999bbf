#pragma once

#include <cstddef>
#include <cstdint>

namespace ludo {

// Makes the mixed sound as loud as in other games for phones, and softens its peaks, so that they don't clip. The single sounds are quiet,
// because many can play at once.
class Limiter {
 public:
  static constexpr float Gain = 3.1F;  // 10 dB

  // Frames of two 16-bit channels, changed in place.
  void Process(int16_t* samples, size_t frames);

 private:
  float reduction = 1;  // factor for the gain: drops at a peak, then slowly returns to 1
};

}  // namespace ludo
