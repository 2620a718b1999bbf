#pragma once

#include "platform/ui/layout_group.h"

namespace ludo {

// Hangs children from its upper left corner along an arc that opens upwards, evenly over a range of angles: the first one on the right, the
// middle one lowest. Each child is turned clockwise a little further than the one before. A child that is switched off keeps its place
// free.
class RadialGrid : public LayoutGroup {
 public:
  float radius = 100;
  float angleRange = 90;         // from the first child to the last, in degrees
  float startRotationAngle = 0;  // how far the first child is turned
  float rotationDistance = 0;    // how much further clockwise each child is turned than the one before

  LayoutSizes Measure(Axis /*axis*/) override { return {}; }
  void Arrange(Axis axis) override;
};

}  // namespace ludo
