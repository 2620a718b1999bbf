#pragma once

#include "platform/scene/visual.h"

namespace ludo {

struct RoomData;

// The city behind the board, with a soft light around the board. The picture is as wide as the screen and stands on its lower edge; above
// its border only the sky is stretched, so that the skyline keeps its shape on every screen.
class BoardBackdrop : public Visual {
 public:
  // With the skyline of the first city.
  static BoardBackdrop& Build(SceneObject& parent);
  // The skyline of a city; null for a city that is newer than this app.
  static SpritePtr SkylineOf(const RoomData& city);

  SpritePtr picture;
  float lightStrength = 0.19F;
  float lightReach = 1.05F;  // from the middle of the board, in widths of the screen

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
