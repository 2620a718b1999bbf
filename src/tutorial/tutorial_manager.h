#pragma once

#include <set>

#include "core/singletons/mono_singleton.h"
#include "data/records/tutorial_data.h"
#include "tutorial/tutorial_providers.h"

namespace ludo {

class CanvasGroup;

// Leads the player through a tutorial script, from scene to scene, and says which matches are for training. The game reports what happens
// with `TriggerEvent`, and these reports start and end the steps. The controller of the loaded scene shows and does what a step asks for,
// and stores the player's progress.
class TutorialManager : public AManager<TutorialManager> {
 public:
  // The events that a step of a script can fire.
  static constexpr const char *DoNextMoveEventName = "doNextMove", *ShakeCameraEventName = "shakeCamera",
                              *ShowBoardPathEventName = "showBoardPath", *ShowBoardChestEventName = "showBoardChest",
                              *HideBoardPathEventName = "hideBoardPath", *ShowLocationUnlockEventName = "showLocationUnlock",
                              *ShowLocationActiveEventName = "showLocationActive", *StartNextGameEventName = "startNextGame";
  // What a tap on a bubble's button can do.
  static constexpr const char *EndStepOnClickEventName = "endStepOnClick", *RerollCompletedEventName = "rerollCompleted";
  // The key of a token is this prefix and the token's number. All tokens of a match are numbered in one row, seat after seat.
  static constexpr const char* TokenIdFormat = "Token_";

  // Loads a script, which goes on after the last completed step.
  void InitTutorial(DataList<TutorialStepData> script, int completedStepOrder, int reachedOrder, bool tutorialPassed);
  // Sets the scene that carries out the steps from now on: the lobby or a match.
  void InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common, ITutorialLobbyFunctionalityProvider& lobby);
  void InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common, ITutorialGameFunctionalityProvider& game);
  // Lets the steps begin. Only the first call in a run of the app has an effect.
  void StartTutorial();
  // Reports that something has happened for which the playing step or the next one may be waiting. If neither is, the report is ignored.
  void TriggerEvent(ETutorialStepCondition condition);
  // Skips steps. Finds the first step whose skip conditions have all been given, in this call or an earlier one, and counts it and all
  // steps before it as completed. Returns false when there is no such step.
  bool SkipTutorialSteps(ETutorialStepCondition stepCondition);
  // Ends the tutorial for this run of the app.
  void SetTutorialInactive();
  // Makes the scene carry out one of the events named above. An unknown event, or one of another scene, does nothing.
  void FireEvent(const std::string& eventName);

  // Whether there are steps left to play.
  bool IsTutorialActive() const { return isTutorialActive; }
  // The step that has begun and not yet ended; none between steps.
  const TutorialStepData* PlayingStep() const { return stepPlaying ? currentStep.get() : nullptr; }
  // Whether this condition must be reported before the next step can begin.
  bool IsWaitingFor(ETutorialStepCondition condition) const;
  // Whether a match may make its next move by itself. During the tutorial it may only between two steps, while the next step still waits
  // for a condition.
  bool CanPlayGameNextStep() const;

  // Hides the parts of the match screen that a tutorial match doesn't need.
  void HideInMatchUI();
  // Hides the bubble of the current step.
  void HideBubble();
  // Whether taps may reach the board; a step can forbid it.
  bool WorldTouchesEnabled() const { return worldTouchesEnabled; }
  void RestrictTouchesToUIObject(SceneObject& allowedClicksObject);
  void RestrictTouchesToWorld();
  void BlockAllTouches();

  // Whether the player hasn't finished any match yet.
  static bool IsFirstTrainingMatch();
  // Whether this is one of the player's first matches, which are made easy.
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
  // Runs `action` after this many seconds, unless the step ends first.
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
  int reachedStepOrder = -1;  // the step that an earlier run of the app began but didn't complete; -1: none
  bool isTutorialActive = false, tutorialStarted = false, stepPlaying = false;
  // The conditions reported so far. They count for the end of the playing step. If no step is playing, or the playing step ends by its
  // duration, they count for the start of the next step.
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
