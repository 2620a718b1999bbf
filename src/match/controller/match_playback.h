#pragma once

#include <deque>

#include "engine/state/steps.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;

// Plays on this device's board what happens in a match: the steps that all devices get from the room, strictly one after the other. When no
// step is left, the match goes on with the turn. The match's controller owns it.
class MatchPlayback : public Component {
 public:
  // Seconds.
  static constexpr float StepPlayTime = 1.0F, StepDelay = 0.5F, SilverDiceStepDelay = 0.8F, LongestStepPlayDelay = 30.0F;

  Ref<LudoGameController> match;

  // Adds steps, which are played after those that are waiting.
  void Add(const Steps& steps);
  void ClearUnusedSteps();
  bool IsStepPlaying() const { return currentPlayingStep != nullptr; }
  bool AreAllPlayed() const { return !currentPlayingStep && unusedSteps.empty(); }
  // Calls `show` when all tokens that are now on their way home have arrived on the screen, or at once when there are none. So a seat's
  // place is shown only after its last token has arrived.
  void AfterArrivals(Callback<void()> show);
  // Gives up the step that is being played, if it is this seat's. Its end is not reported any more, so call `GoOn` next.
  bool DropPlayingStepOf(int slotIndex);
  void GoOn();

 private:
  void PlaySteps();
  void PlayNextStep();
  void PlayStep(int number);
  void PlayStepComplete();
  std::shared_ptr<AStep> EndStep();

  void ShowWhatWaits();

  struct Result {
    size_t stepsBefore;
    Callback<void()> show;
  };

  std::deque<std::shared_ptr<AStep>> unusedSteps;
  std::deque<Result> results;
  std::shared_ptr<AStep> currentPlayingStep;
  int playingStepNumber = 0;  // counts the steps that were begun
  bool isBeginningStep = false, hasEndedAtOnce = false;
};

}  // namespace ludo
