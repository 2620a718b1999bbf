#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// The tutorial's drawing of a token's way: arrows that run from the start tile of the user's seat once around the board and home. Each time
// the drawing is shown, the arrows appear one after the other. Then a wave keeps running along them.
class BoardWay : public Visual {
 public:
  // Builds the drawing, still hidden, for a board with this many tiles along one side of an arm.
  static BoardWay& Build(SceneObject& parent, int legTilesCount);

  void OnEnable() override;
  void Draw(DrawContext& context) override;

 private:
  std::vector<Vec2> places;
  int64_t since = 0;
};

}  // namespace ludo
