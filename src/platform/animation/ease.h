#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace ludo {

// How a change runs from its start to its end. "In" begins slowly, "out" arrives slowly. Back goes a little too far and returns, elastic
// swings to and fro several times, and bounce springs like a falling ball. Smooth is slow at both ends; Hold jumps at the end.
enum class Ease : uint8_t {
  Linear,
  Smooth,
  Hold,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InBack,
  OutBack,
  InOutBack,
  InExpo,
  OutExpo,
  InOutExpo,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce
};

// How far the change has come at `t` (0..1; values outside count as the nearest). Exactly 0 at the start and 1 at the end.
float Evaluate(Ease ease, float t);
// Finds an ease by the name that files use: "linear", "smooth", "hold", "out-quad", "in-out-back".
std::optional<Ease> FindEase(std::string_view name);

}  // namespace ludo
