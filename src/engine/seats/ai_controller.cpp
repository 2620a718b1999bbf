#include "engine/seats/ai_controller.h"

#include "data/enums/match.h"
#include "engine/seats/seat_reports.h"

namespace ludo {

void AIController::DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int /*clickableTokenId*/,
                              float /*minDelay*/, float /*maxDelay*/) {
  ELudoMoveType moveType{};
  Steps steps = stepGenerator.GenerateOneStep(moveType, playerInfoProvider.GetPlayerActionNumber(),
                                              playerInfoProvider.GetPlayerDiceRollNumber(), predefinedDiceValue, -1, -1, -1);
  // The steps are not applied yet: the turn holder still shows the roll or the dice that they are about.
  auto turnHolder = roomState.GetTurnHolder();
  if (moveType == ELudoMoveType::DiceRoll && turnHolder && !turnHolder->DiceRolls.empty())
    seat_reports::SendPlayerTurnStartEvent(gameInfoProvider, turnNumber, turnHolder->DiceRolls.front()->RollType, true);
  if (moveType == ELudoMoveType::TokenMove)
    seat_reports::Raise(
        StartMoveGameplayEvent(playerInfoProvider.GetActorNumber(), seat_reports::UnusedDiceValues(roomState), seat_reports::PlayTime()));
  onComplete(std::move(steps));
}

}  // namespace ludo
