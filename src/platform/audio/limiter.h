#pragma once

#include <cstddef>
#include <cstdint>

namespace ludo {

// Makes everything that sounds together louder, as loud as other games for phones, and bends the peaks down softly before they could clip.
// The sounds themselves leave the room for this: they are mixed quietly, because many may meet.
class Limiter {
 public:
  static constexpr float Gain = 3.1F;  // 10 dB

  // Frames of two 16-bit channels, changed in place.
  void Process(int16_t* samples, size_t frames);

 private:
  float reduction = 1;  // of the gain, from a peak until the ear has forgotten it
};

}  // namespace ludo
