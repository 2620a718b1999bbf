#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"

namespace ludo {

// How a clip changes one part at one moment, relative to the part's original look. Tracks fill it; animators apply it to scene objects, and
// skeletons to their parts. A new pose changes nothing.
struct PartPose {
  Vec2 move;                   // added to its place, in picture units
  float turn = 0;              // added to its angle, in degrees counterclockwise
  Vec2 scale{1, 1};            // multiplies its own scale
  Vec2 size;                   // added to the rectangle's size
  Color tint;                  // multiplies its own colour
  std::optional<Color> color;  // instead of its own colour
  std::optional<float> fade;   // opacity of the canvas group
  std::optional<float> fill;   // how much of a filled picture shows
  std::optional<bool> active;
  const std::string* picture = nullptr;
  std::vector<std::pair<const std::string*, float>> values;  // named numbers of components
};

}  // namespace ludo
