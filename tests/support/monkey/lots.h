#pragma once

#include <cstdint>
#include <initializer_list>
#include <random>

namespace ludo {

// Random numbers that are the same for the same seed.
struct Lots {
  explicit Lots(uint64_t seed) : chance(seed) {}

  // Between 0 and 1.
  double Share() { return static_cast<double>(chance() >> 11) / (1ULL << 53); }
  bool Happens(double probability) { return Share() < probability; }
  int Between(int least, int most) { return least + static_cast<int>(chance() % static_cast<uint64_t>(most - least + 1)); }
  double OneOf(std::initializer_list<double> all) { return all.begin()[chance() % all.size()]; }

  std::mt19937_64 chance;
};

}  // namespace ludo
