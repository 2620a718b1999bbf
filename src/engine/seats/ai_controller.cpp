#include "engine/seats/ai_controller.h"

#include "data/enums/match.h"
#include "engine/seats/seat.h"

namespace ludo {

void AIController::DoNextMove(Callback<void(Steps)> onComplete, int /*turnNumber*/, int predefinedDiceValue, int /*clickableTokenId*/,
                              float /*minDelay*/, float /*maxDelay*/) {
  ELudoMoveType moveType{};
  Steps steps =
      seat.stepGenerator->GenerateOneStep(moveType, seat.PlayerActionNumber, seat.PlayerDiceRollNumber, predefinedDiceValue, -1, -1, -1);
  // The steps are not applied yet, so the turn holder still lists the roll that they spend.
  auto turnHolder = seat.roomState->GetTurnHolder();
  if (moveType == ELudoMoveType::DiceRoll && turnHolder && !turnHolder->DiceRolls.empty())
    seat.OnRollBegins(turnHolder->DiceRolls.front()->RollType, true);
  if (moveType == ELudoMoveType::TokenMove) seat.OnMoveBegins();
  onComplete(std::move(steps));
}

}  // namespace ludo
