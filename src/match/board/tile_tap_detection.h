#pragma once

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace ludo {

class TokenHolder;

// Finds the place that the player taps: among the places on offer under the finger, the one whose token is drawn nearest to the finger. The
// match scene has one object with this component.
class TileTapDetection : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::BoardTaps;

  // The place on offer whose token is drawn at this point of the world. Null when no such token is drawn there.
  static TokenHolder* OfferedFigureAt(Vec2 worldPoint);

  void OnUpdate() override;
};

}  // namespace ludo
