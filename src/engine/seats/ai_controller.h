#pragma once

#include "engine/providers.h"

namespace ludo {

class Seat;

// Plays the seat of a person automatically: on their own device after their time has run out, and on the master's device while they are
// away. The step generator chooses and makes the steps inside the call. The seats of bots have no controller, see `Seat::PlayBotMove`.
class AIController : public IPlayerController {
 public:
  explicit AIController(Seat& seat) : seat(seat) {}

  void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                  float maxDelay) override;

 private:
  Seat& seat;
};

}  // namespace ludo
