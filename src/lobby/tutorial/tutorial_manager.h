#pragma once

#include "core/managers/tutorial_providers.h"
#include "core/singletons/mono_singleton.h"
#include "data/records/tutorial_data.h"

namespace ludo {

// Leads the player through a tutorial script and says which matches are for training.
class TutorialManager : public AManager<TutorialManager> {
 public:
  // What the steps of a script can have done.
  static constexpr const char *DoNextMoveEventName = "doNextMove", *ShakeCameraEventName = "shakeCamera",
                              *ShowBoardPathEventName = "showBoardPath", *ShowBoardChestEventName = "showBoardChest",
                              *HideBoardPathEventName = "hideBoardPath", *ShowLocationUnlockEventName = "showLocationUnlock",
                              *ShowLocationActiveEventName = "showLocationActive", *StartNextGameEventName = "startNextGame";
  // What the button of a bubble can do.
  static constexpr const char *EndStepOnClickEventName = "endStepOnClick", *RerollCompletedEventName = "rerollCompleted";
  // The key of a token: this and its number, counted on from seat to seat.
  static constexpr const char* TokenIdFormat = "Token_";

  // Takes a script and goes on behind the step completed last.
  void InitTutorial(DataList<TutorialStepData> steps, int completedStepOrder, int reachedStepOrder, bool tutorialPassed);
  // The match scene serves the script from now on.
  void InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common, ITutorialGameFunctionalityProvider& game) {
    tutorialCommonFunctionalityProvider = common;
    tutorialGameFunctionalityProvider = game;
  }
  // Begins the next step, if there is one; only the first call of a run counts.
  void StartTutorial() {}
  // Whether a tutorial match may make its next move by itself.
  bool CanPlayGameNextStep() const { return true; }
  // Hides what a tutorial match shows later.
  void HideInMatchUI() {}
  // There are steps left to play.
  bool IsTutorialActive() const { return isTutorialActive; }
  // Reports something that the running step, or the next one, may wait for.
  void TriggerEvent(ETutorialStepCondition /*condition*/) {}
  // Whether taps may reach the board; a step can forbid it.
  bool WorldTouchesEnabled() const { return worldTouchesEnabled; }
  // No match has been finished yet.
  bool IsFirstTrainingMatch();
  // The player's first matches, which are made easy.
  bool ShouldPlayTrainingMatches();

 private:
  DataList<TutorialStepData> tutorialSteps;
  Ref<ITutorialCommonFunctionalityProvider> tutorialCommonFunctionalityProvider;
  Ref<ITutorialGameFunctionalityProvider> tutorialGameFunctionalityProvider;
  bool isTutorialActive = false, worldTouchesEnabled = true;
};

}  // namespace ludo
