#pragma once

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace ludo {

class TokenHolder;

// Finds the place of the board that the player taps: of the places on offer under the finger, the one whose middle is nearest. One object
// of the match scene carries it.
class TileTapDetection : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::BoardTaps;

  // The place on offer whose figure is to be seen at a point of the world; none when there is no such figure.
  static TokenHolder* OfferedFigureAt(Vec2 worldPoint);

  void OnUpdate() override;
};

}  // namespace ludo
