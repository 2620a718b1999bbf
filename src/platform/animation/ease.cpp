/*
 * Turns a share of time into a share of change, and finds eases by their names in files.
 * `Evaluate` settles the ends and the three simple kinds itself and derives all others from `In`,
 * which holds one curve per family. The order of the enumeration carries both the names and this
 * grouping.
 */
#include "platform/animation/ease.h"

#include <cmath>
#include <iterator>

namespace ludo {
namespace {

float In(Ease ease, float t) {
  constexpr float pi = 3.14159265F;
  switch (ease) {
    case Ease::InQuad:
      return t * t;
    case Ease::InCubic:
      return t * t * t;
    case Ease::InBack:
      return t * t * (2.70158F * t - 1.70158F);
    case Ease::InExpo:
      // The subtracted term is 2^-10 at t = 0, which cancels the power there, and 0 at t = 1.
      return std::pow(2.F, 10 * (t - 1)) - 0.0009765625F * (1 - t);
    case Ease::InElastic:
      return -std::pow(2.F, 10 * (t - 1)) * std::sin((t - 1.075F) * 2 * pi / 0.3F);
    case Ease::InBounce: {
      // The four arcs of a bouncing ball, in reverse.
      float left = 1 - t;
      // As strength is length squared, neighbouring arcs meet at height 1 without a gap. For t =
      // 0.5, the second arc gives 1 - 0.765625 = 0.234375.
      constexpr float strength = 7.5625F, length = 2.75F;
      if (left < 1 / length) return 1 - strength * left * left;
      if (left < 2 / length) return 1 - (strength * (left - 1.5F / length) * (left - 1.5F / length) + 0.75F);
      if (left < 2.5F / length) return 1 - (strength * (left - 2.25F / length) * (left - 2.25F / length) + 0.9375F);
      return 1 - (strength * (left - 2.625F / length) * (left - 2.625F / length) + 0.984375F);
    }
    default:
      return t;
  }
}

constexpr std::string_view names[] = {"linear",    "smooth",     "hold",         "in-quad",    "out-quad",    "in-out-quad",
                                      "in-cubic",  "out-cubic",  "in-out-cubic", "in-back",    "out-back",    "in-out-back",
                                      "in-expo",   "out-expo",   "in-out-expo",  "in-elastic", "out-elastic", "in-out-elastic",
                                      "in-bounce", "out-bounce", "in-out-bounce"};

}  // namespace

float Evaluate(Ease ease, float t) {
  // Written this way round, the test also turns NaN into 0.
  if (!(t > 0)) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  if (ease == Ease::Smooth) return t * t * (3 - 2 * t);
  if (ease == Ease::Hold) return 0;
  // The remaining kinds have three members each: in, out, and in and out.
  int index = static_cast<int>(ease) - static_cast<int>(Ease::InQuad);
  // `OutCubic` has index 4, so 4 / 3 * 3 = 3 leads to `InCubic`, and the remainder 1 means out: at
  // t = 0.5 that is 1 - 0.125 = 0.875.
  Ease in = static_cast<Ease>(static_cast<int>(Ease::InQuad) + index / 3 * 3);
  if (index % 3 == 0) return In(in, t);
  if (index % 3 == 1) return 1 - In(in, 1 - t);
  return t < 0.5F ? In(in, 2 * t) / 2 : 1 - In(in, 2 - 2 * t) / 2;
}

std::optional<Ease> FindEase(std::string_view name) {
  for (size_t i = 0; i < std::size(names); i++)
    if (names[i] == name) return static_cast<Ease>(i);
  return std::nullopt;
}

}  // namespace ludo
