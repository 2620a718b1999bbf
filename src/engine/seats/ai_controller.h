#pragma once

#include "engine/providers.h"

namespace ludo {

class Seat;

// Plays a seat by itself: the user's after the turn timer ran out, and that of a person who is away. It has the rules engine make the
// steps, inside the call and at a bot's pace.
class AIController : public IPlayerController {
 public:
  explicit AIController(Seat& seat) : seat(seat) {}

  void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                  float maxDelay) override;

 private:
  Seat& seat;
};

}  // namespace ludo
