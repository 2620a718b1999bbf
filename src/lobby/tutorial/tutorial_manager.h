#pragma once

#include "core/singletons/mono_singleton.h"
#include "lobby/tutorial/tutorial_data.h"

namespace ludo {

// Leads the player through a tutorial script and says which matches are for training.
class TutorialManager : public AManager<TutorialManager> {
 public:
  // Takes a script and goes on behind the step completed last.
  void InitTutorial(DataList<TutorialStepData> steps, int completedStepOrder, int reachedStepOrder, bool tutorialPassed);
  // There are steps left to play.
  bool IsTutorialActive() const { return isTutorialActive; }
  // Reports something that the running step, or the next one, may wait for.
  void TriggerEvent(ETutorialStepCondition /*condition*/) {}
  // No match has been finished yet.
  bool IsFirstTrainingMatch();
  // The player's first matches, which are made easy.
  bool ShouldPlayTrainingMatches();

 private:
  DataList<TutorialStepData> tutorialSteps;
  bool isTutorialActive = false;
};

}  // namespace ludo
