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

// Repeats that go from side to side and grow duller. Writes over `sound`, which must be long enough for them.
void AddEcho(Stereo& sound, double seconds, double feedback, double mix);

// The answer of a room that takes `seconds` to fall silent; `tone` 0 is soft walls, 1 hard ones. Gives the answer alone.
Stereo RoomAnswer(const Stereo& sound, double seconds, double tone);

// Bends peaks softly, `decibels` hard, and leaves the highest one where it is.
void Drive(Stereo& sound, double decibels);

}  // namespace ludo
