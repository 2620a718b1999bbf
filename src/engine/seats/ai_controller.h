#pragma once

#include "engine/providers.h"

namespace ludo {

// Plays a seat without anybody deciding: the user's after the turn timer ran out, and that of a person who is away. It has the rules
// engine make the steps, inside the call and at a bot's pace.
class AIController : public IPlayerController {
 public:
  AIController(IPlayerInfoProvider& player, IStepGenerator& stepGenerator, IRoomState& roomState, IGameInfoProvider& gameInfoProvider)
      : playerInfoProvider(player), stepGenerator(stepGenerator), roomState(roomState), gameInfoProvider(gameInfoProvider) {}

  void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                  float maxDelay) override;

 private:
  IPlayerInfoProvider& playerInfoProvider;
  IStepGenerator& stepGenerator;
  IRoomState& roomState;
  IGameInfoProvider& gameInfoProvider;
};

}  // namespace ludo
