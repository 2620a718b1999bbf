#pragma once

#include "engine/providers.h"

namespace ludo {

class Seat;

// Plays a seat automatically: the player's own after their time has run out, and that of a player who is away. The step generator makes the
// steps inside the call, with the delays of a bot.
class AIController : public IPlayerController {
 public:
  explicit AIController(Seat& seat) : seat(seat) {}

  void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                  float maxDelay) override;

 private:
  Seat& seat;
};

}  // namespace ludo
