#pragma once

#include "platform/object/component.h"

namespace ludo {

// Finds the place of the board that the player taps: of the places on offer under the finger, the one whose middle is nearest. One object
// of the match scene carries it.
class TileTapDetection : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::BoardTaps;

  void OnUpdate() override;
};

}  // namespace ludo
