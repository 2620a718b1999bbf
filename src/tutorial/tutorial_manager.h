#pragma once

#include <set>

#include "core/singletons/mono_singleton.h"
#include "data/records/tutorial_data.h"
#include "tutorial/tutorial_providers.h"

namespace ludo {

class CanvasGroup;

// Leads the player through a tutorial script, from scene to scene, and says which matches are for training. The game reports what happens
// with `TriggerEvent`; that starts and ends the steps. What a step shows and does is carried out by the controller of the loaded scene,
// which also stores how far the player has come.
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
  void InitTutorial(DataList<TutorialStepData> script, int completedStepOrder, int reachedOrder, bool tutorialPassed);
  // The lobby, or the match, serves the script from now on.
  void InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common, ITutorialLobbyFunctionalityProvider& lobby);
  void InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common, ITutorialGameFunctionalityProvider& game);
  // From now on steps begin; only the first call of a run counts.
  void StartTutorial();
  // Reports something that the running step, or the next one, may wait for. What no step waits for just now is forgotten.
  void TriggerEvent(ETutorialStepCondition condition);
  // Counts the first step that this and the earlier reasons allow to skip as completed, with all before it. False when there is none.
  bool SkipTutorialSteps(ETutorialStepCondition stepCondition);
  // Leaves the rest of the script out, for this run.
  void SetTutorialInactive();
  // Has the scene do one of the named events; others, and those of another scene, do nothing.
  void FireEvent(const std::string& eventName);

  // There are steps left to play.
  bool IsTutorialActive() const { return isTutorialActive; }
  // The step that has begun and not yet ended; none between steps.
  const TutorialStepData* PlayingStep() const { return stepPlaying ? currentStep.get() : nullptr; }
  // Whether the next step can't begin before this is reported.
  bool IsWaitingFor(ETutorialStepCondition condition) const;
  // Whether a tutorial match may make its next move by itself: while the next step waits for something.
  bool CanPlayGameNextStep() const;

  // Hides what a tutorial match does without.
  void HideInMatchUI();
  // Takes the bubble of the current step away.
  void HideBubble();
  // Whether taps may reach the board; a step can forbid it.
  bool WorldTouchesEnabled() const { return worldTouchesEnabled; }
  void RestrictTouchesToUIObject(SceneObject& allowedClicksObject);
  void RestrictTouchesToWorld();
  void BlockAllTouches();

  // No match has been finished yet.
  static bool IsFirstTrainingMatch();
  // The player's first matches, which are made easy.
  static bool ShouldPlayTrainingMatches();

  void OnUpdate() override;

 private:
  using Conditions = std::set<ETutorialStepCondition>;

  // --- the order of the steps ---
  void SetStepIndex(int index);
  bool AreStartConditionsMet() const;
  bool AreHideConditionsMet() const;
  void StartNextStep();
  void StartDuration();
  void EndStep();
  void FinishStep();
  void FireEvents(const std::vector<std::string>& eventNames);
  // Runs `action` after so many seconds, unless the step ends first.
  void StartWait(RoutineHandle TutorialManager::*timer, float seconds, void (TutorialManager::*action)());
  Routine WaitThen(RoutineHandle TutorialManager::*timer, float seconds, void (TutorialManager::*action)());

  // --- what the player sees of a step, in tutorial_manager_presentation.cpp ---
  void PresentStep();
  void ShowBubble();
  void ShowHand();
  void SetHighlights(bool on);
  void HideTutorial();
  void RestrictTouches();
  void ReleaseTouches();

  DataList<TutorialStepData> steps;
  int currentStepIndex = -1;
  std::shared_ptr<TutorialStepData> currentStep, nextStep;
  int reachedStepOrder = -1;  // of a step that an earlier run began and didn't complete
  bool isTutorialActive = false, tutorialStarted = false, stepPlaying = false;
  // Collected toward the end of the playing step or, while none plays or its time decides, toward the start of the next.
  Conditions stepConditions;
  Conditions stepHideConditions, skipConditions;
  RoutineHandle stepTimer, bubbleDelayTimer;

  bool worldTouchesEnabled = true;
  Ref<CanvasGroup> currentClickableObject;
  Ref<SceneObject> pointer;

  Ref<ITutorialCommonFunctionalityProvider> tutorialCommonFunctionalityProvider;
  Ref<ITutorialLobbyFunctionalityProvider> tutorialLobbyFunctionalityProvider;
  Ref<ITutorialGameFunctionalityProvider> tutorialGameFunctionalityProvider;
};

}  // namespace ludo
