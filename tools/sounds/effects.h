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

// The answer of a room that takes `seconds` to fall silent; `tone` 0 is soft walls, 1 hard ones. Gives the answer alone.
Stereo RoomAnswer(const Stereo& sound, double seconds, double tone);

// Bends peaks softly, `decibels` hard, and leaves the highest one where it is.
void Drive(Stereo& sound, double decibels);

}  // namespace ludo
