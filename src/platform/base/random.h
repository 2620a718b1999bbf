#pragma once

#include <cstddef>
#include <cstdint>

namespace ludo {

// The random numbers of the game, for the main thread only. Each app life starts with a seed from the system; tests set their own seed to
// repeat a run.
class Random {
 public:
  static void Seed(uint64_t seed);
  // A whole number from `min` up to, but not including, `end`; `min` when the range is empty.
  static int Int(int min, int end);
  // A number between `min` and `max`, both included.
  static float Float(float min, float max);
  // One element of a list that is not empty.
  template <class List>
  static auto& Pick(List& list) {
    return list[static_cast<size_t>(Int(0, static_cast<int>(list.size())))];
  }
};

}  // namespace ludo
