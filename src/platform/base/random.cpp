/*
 * Draws whole numbers and fractions from one shared 64-bit generator, which each call advances.
 */
#include "platform/base/random.h"

#include <random>

#include "platform/base/app_static.h"

namespace ludo {

static AppStatic<std::mt19937_64> generator([] { return std::mt19937_64(std::random_device{}()); });

void Random::Seed(uint64_t seed) { generator->seed(seed); }

int Random::Int(int min, int end) {
  if (end <= min) return min;
  // Computed in 64 bits, because a range such as -2000000000 to 2000000000 has more numbers than
  // an int can hold.
  uint64_t count = static_cast<uint64_t>(int64_t{end} - min);
  return static_cast<int>(min + static_cast<int64_t>((*generator)() % count));
}

float Random::Float(float min, float max) {
  // A float holds whole numbers up to 2^24 exactly. The remainder runs from 0 to `steps` itself,
  // so `max` can be reached.
  constexpr uint64_t steps = uint64_t{1} << 24;
  return min + (max - min) * (static_cast<float>((*generator)() % (steps + 1)) / static_cast<float>(steps));
}

}  // namespace ludo
