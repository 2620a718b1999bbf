/*
 * Keeps the steps of the tutorial script and tells from the number of finished matches whether the
 * player is still in training. Without loaded data both questions are answered with no.
 */
#include "lobby/tutorial/tutorial_manager.h"

#include "data/data_manager.h"

namespace ludo {

void TutorialManager::InitTutorial(DataList<TutorialStepData> steps, int /*completedStepOrder*/, int /*reachedStepOrder*/,
                                   bool /*tutorialPassed*/) {
  tutorialSteps = std::move(steps);
}

bool TutorialManager::IsFirstTrainingMatch() {
  DataManager* manager = DataManager::Instance();
  return manager && manager->userData && manager->userData->finishedMatchesCount == 0;
}

bool TutorialManager::ShouldPlayTrainingMatches() {
  DataManager* manager = DataManager::Instance();
  if (!manager || !manager->userData || !manager->configData || !manager->configData->botDiceWeightModifierConfig) return false;
  // With a limit of 3, the matches begun after 0, 1 and 2 finished ones are for training, and the
  // fourth isn't.
  return manager->userData->finishedMatchesCount < manager->configData->botDiceWeightModifierConfig->ReducedValueMatchesCount;
}

}  // namespace ludo
