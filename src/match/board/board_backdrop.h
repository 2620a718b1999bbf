#pragma once

#include "platform/scene/visual.h"

namespace ludo {

struct RoomData;

// The picture of the city behind the board, with a soft light around the board. It is as wide as the screen and stands on the screen's
// lower edge. On a high screen only the sky is stretched, so the skyline keeps its shape.
class BoardBackdrop : public Visual {
 public:
  // Builds the backdrop with the skyline of the first city.
  static BoardBackdrop& Build(SceneObject& parent);
  // The skyline of a city; null for a city that is newer than this app.
  static SpritePtr SkylineOf(const RoomData& city);

  SpritePtr picture;
  float lightStrength = 0.19F;
  float lightReach = 1.05F;  // from the middle of the board, in widths of the screen

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
