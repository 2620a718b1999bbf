#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "recipe.h"

namespace ludo {

constexpr int SampleRate = 44100;

// Numbers that look random and are the same on every machine, so that a recipe always gives the same file.
class SteadyRandom {
 public:
  SteadyRandom(std::string_view name, size_t take) : state(1469598103934665603ULL + take) {
    for (char c : name) state = (state ^ static_cast<unsigned char>(c)) * 1099511628211ULL;
  }
  // Evenly spread over -1..1.
  double Next() {
    state += 0x9E3779B97F4A7C15ULL;
    uint64_t z = (state ^ state >> 30) * 0xBF58476D1CE4E5B9ULL;
    z = (z ^ z >> 27) * 0x94D049BB133111EBULL;
    return static_cast<double>((z ^ z >> 31) >> 11) / (1ULL << 52) - 1;
  }

 private:
  uint64_t state;
};

// Plays one stroke of a layer: `pitch` in semitones, `seconds` from its start to its release.
std::vector<float> RenderNote(const Layer& layer, double pitch, double seconds, SteadyRandom& random);

}  // namespace ludo
