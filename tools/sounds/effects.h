#pragma once

#include <cstddef>
#include <vector>

namespace ludo {

// Two channels of the same length.
struct Stereo {
  std::vector<float> left, right;

  size_t Size() const { return left.size(); }
  void Resize(size_t size) { left.resize(size), right.resize(size); }
};

// The echo of a room that takes `seconds` to fall silent, without the sound itself. `tone` is 0 for soft walls and 1 for hard ones.
Stereo RoomAnswer(const Stereo& sound, double seconds, double tone);

// Compresses peaks softly, with a strength of `decibels`. The highest peak stays as loud as it was.
void Drive(Stereo& sound, double decibels);

}  // namespace ludo
