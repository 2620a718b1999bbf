/*
 * Plays a tutorial script step by step. TriggerEvent collects reported conditions, for the end of
 * the playing step or for the start of the next one, and then tries EndStep or StartNextStep.
 * FinishStep cleans up, reports the end and calls StartNextStep again, so steps whose conditions
 * are met follow one another directly. The script and the providers should be set before
 * StartTutorial, which tries to start a step only on its first call.
 */
#include "tutorial/tutorial_manager.h"

#include <algorithm>
#include <charconv>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"

#include "platform/device/input.h"

namespace ludo {
namespace {

// Nothing wanted counts as fulfilled, so a step without start conditions can start at once. Where
// an empty list must mean "never", as for hiding and skipping, the caller checks for it.
bool HoldsAll(const std::set<ETutorialStepCondition>& collected, const TutorialConditions& wanted) {
  return std::all_of(wanted.begin(), wanted.end(), [&](const auto& one) { return collected.contains(one.first); });
}

// The number of the token that a step lets the player tap; -1 when it names none.
int ClickableTokenId(const TutorialStepData& step) {
  const std::string_view prefix = TutorialManager::TokenIdFormat;
  int tokenId = -1;
  if (step.actionableObject && step.actionableObject->target.starts_with(prefix)) {
    const std::string& key = step.actionableObject->target;
    // If no number follows the prefix, the parse leaves -1 in place.
    std::from_chars(key.data() + prefix.size(), key.data() + key.size(), tokenId);
  }
  return tokenId;
}

}  // namespace

void TutorialManager::InitTutorial(DataList<TutorialStepData> script, int completedStepOrder, int reachedOrder, bool tutorialPassed) {
  steps = std::move(script);
  // Only a step directly after the completed one counts as reached: with 4 completed, 5 is kept,
  // but 7 becomes -1. AreStartConditionsMet may let the kept step start without its conditions.
  reachedStepOrder = reachedOrder == completedStepOrder + 1 ? reachedOrder : -1;
  // The search runs backwards and relies on ascending orders. With orders 1, 2, 3 and 2 completed
  // it stops at index 1; with 0 completed it ends at -1, before the first step.
  int index = static_cast<int>(steps.size()) - 1;
  while (index >= 0 && steps[index]->order > completedStepOrder) index--;
  SetStepIndex(index);
  isTutorialActive = !tutorialPassed && nextStep;
}

void TutorialManager::InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common,
                                                        ITutorialLobbyFunctionalityProvider& lobby) {
  tutorialCommonFunctionalityProvider = common;
  tutorialLobbyFunctionalityProvider = lobby;
  // Only one of the two scene providers is set at a time, because FireEvent asks the game first
  // and would never reach the lobby.
  tutorialGameFunctionalityProvider = nullptr;
}

void TutorialManager::InitTutorialFunctionalityProvider(ITutorialCommonFunctionalityProvider& common,
                                                        ITutorialGameFunctionalityProvider& game) {
  tutorialCommonFunctionalityProvider = common;
  tutorialLobbyFunctionalityProvider = nullptr;
  tutorialGameFunctionalityProvider = game;
}

// The index may run from -1, before the first step, to the number of steps. With three steps, -1
// gives no current step and the first as next; 2 and 3 both give the last as current and none as
// next.
void TutorialManager::SetStepIndex(int index) {
  const int last = static_cast<int>(steps.size()) - 1;
  currentStepIndex = index;
  currentStep = index < 0 || last < 0 ? nullptr : steps[std::min(index, last)];
  nextStep = index < last ? steps[index + 1] : nullptr;
}

void TutorialManager::StartTutorial() {
  if (std::exchange(tutorialStarted, true)) return;
  StartNextStep();
}

void TutorialManager::SetTutorialInactive() {
  SetStepIndex(static_cast<int>(steps.size()));
  isTutorialActive = false;
}

void TutorialManager::OnUpdate() {
  if (Input::WasPointerPressed()) TriggerEvent(ETutorialStepCondition::TouchAnywhere);
}

void TutorialManager::TriggerEvent(ETutorialStepCondition condition) {
  if (!tutorialCommonFunctionalityProvider || !tutorialStarted) return;
  // A step with a duration doesn't listen for end conditions. What is reported during it goes to
  // the other branch and is collected for the next step, which can't start while stepPlaying is
  // set.
  if (stepPlaying && currentStep->duration <= 0) {
    if (currentStep->tutorialHideConditions.contains(condition)) stepHideConditions.insert(condition);
    if (currentStep->endConditions.contains(condition)) stepConditions.insert(condition);
    // Hide conditions can be met before the end conditions, so the tutorial may vanish while its
    // step goes on.
    if (AreHideConditionsMet()) HideTutorial();
    EndStep();
  } else if (nextStep) {
    if (nextStep->startConditions.contains(condition)) stepConditions.insert(condition);
    StartNextStep();
  }
}

bool TutorialManager::AreStartConditionsMet() const {
  if (!nextStep) return false;
  if (nextStep->order == reachedStepOrder && nextStep->ignoreConditionsIfAlreadyStarted) return true;
  return HoldsAll(stepConditions, nextStep->startConditions);
}

bool TutorialManager::AreHideConditionsMet() const {
  return !currentStep->tutorialHideConditions.empty() && HoldsAll(stepHideConditions, currentStep->tutorialHideConditions);
}

bool TutorialManager::IsWaitingFor(ETutorialStepCondition condition) const {
  return isTutorialActive && nextStep && nextStep->startConditions.contains(condition);
}

// During an active tutorial the game may go on only between steps, while the next one still waits
// for its conditions. Before the first step there is no current step, so the game is held.
bool TutorialManager::CanPlayGameNextStep() const { return !isTutorialActive || (!stepPlaying && currentStep && !AreStartConditionsMet()); }

void TutorialManager::StartNextStep() {
  if (!isTutorialActive || !tutorialCommonFunctionalityProvider || stepPlaying || !AreStartConditionsMet()) return;
  // Cleared before the step is presented, because whatever is reported from then on counts towards
  // its end.
  stepConditions.clear();
  stepHideConditions.clear();
  SetStepIndex(currentStepIndex + 1);
  const std::shared_ptr<TutorialStepData> step = currentStep;  // keeps the step, because its own events may end it and begin the next one
  tutorialCommonFunctionalityProvider->TutorialStepReached(step->order);
  stepPlaying = true;
  if (step->delay > 0)
    StartWait(&TutorialManager::stepTimer, step->delay, &TutorialManager::PresentStep);
  else
    PresentStep();
  tutorialCommonFunctionalityProvider->SendTutorialStepEvent(step->order, step->stepName, ETutorialStepType::Start);
}

void TutorialManager::StartDuration() {
  if (currentStep->duration > 0) StartWait(&TutorialManager::stepTimer, currentStep->duration, &TutorialManager::FinishStep);
}

void TutorialManager::EndStep() {
  if (!stepPlaying || currentStep->duration > 0 || !HoldsAll(stepConditions, currentStep->endConditions)) return;
  const bool waiting = stepTimer.IsRunning() || bubbleDelayTimer.IsRunning();
  // Without end conditions the check above passes at once, so such a step must wait for its
  // timers. A step whose end conditions are met ends even if a timer still runs.
  if (currentStep->endConditions.empty() && waiting) return;
  // Conditions that ended this step must not count for the start of the next one.
  stepConditions.clear();
  FinishStep();
}

// Conditions that were reported during a step with a duration are kept, because they count for the start of the next step.
void TutorialManager::FinishStep() {
  const std::shared_ptr<TutorialStepData> step = currentStep;
  // Read before the events are fired, because these may already move on to another step.
  const bool isLast = !nextStep;
  stepPlaying = false;
  // If the hide conditions are met, TriggerEvent has already hidden the tutorial. This must be
  // checked before the set is cleared.
  if (!AreHideConditionsMet()) HideTutorial();
  stepHideConditions.clear();
  ReleaseTouches();
  StopRoutine(stepTimer);
  StopRoutine(bubbleDelayTimer);
  FireEvents(step->completeEvents);
  if (auto* scene = tutorialCommonFunctionalityProvider.Get()) {
    scene->SendTutorialStepEvent(step->order, step->stepName, ETutorialStepType::End);
    if (step->isCheckpoint) scene->TutorialStepCompleted(step->order, isLast);
  }
  if (isLast) isTutorialActive = false;
  StartNextStep();
}

// Collects skip conditions over several calls and jumps to the first step, from the current one
// on, whose conditions have all been reported. That step counts as completed: a jump from index 2
// to 4 makes index 5 the next. The result is also true when no step is left.
bool TutorialManager::SkipTutorialSteps(ETutorialStepCondition stepCondition) {
  if (!nextStep) return true;
  skipConditions.insert(stepCondition);
  const int count = static_cast<int>(steps.size());
  for (int index = std::max(currentStepIndex, 0); index < count; index++) {
    const TutorialStepData& step = *steps[index];
    if (step.skipConditions.empty() || !HoldsAll(skipConditions, step.skipConditions)) continue;
    tutorialCommonFunctionalityProvider->TutorialStepReached(step.order);
    tutorialCommonFunctionalityProvider->TutorialStepCompleted(step.order, index == count - 1);
    SetStepIndex(index);
    return true;
  }
  return false;
}

void TutorialManager::StartWait(RoutineHandle TutorialManager::*timer, float seconds, void (TutorialManager::*action)()) {
  this->*timer = StartRoutine(WaitThen(timer, seconds, action));
}

Routine TutorialManager::WaitThen(RoutineHandle TutorialManager::*timer, float seconds, void (TutorialManager::*action)()) {
  co_yield Seconds(seconds);
  // The handle is cleared before the action runs. Otherwise EndStep would still see a running
  // timer, and FinishStep would try to stop the routine from inside itself.
  this->*timer = {};
  (this->*action)();
}

void TutorialManager::FireEvents(const std::vector<std::string>& eventNames) {
  for (const std::string& name : eventNames) FireEvent(name);
}

// A name that doesn't belong to the present scene is ignored, so a lobby event fired during a
// match does nothing.
void TutorialManager::FireEvent(const std::string& eventName) {
  if (auto* match = tutorialGameFunctionalityProvider.Get()) {
    if (eventName == DoNextMoveEventName && currentStep) match->DoNextGameMove(currentStep->diceValue, ClickableTokenId(*currentStep));
    if (eventName == ShakeCameraEventName) match->ShakeCamera();
    if (eventName == ShowBoardPathEventName) match->ShowBoardPath();
    if (eventName == ShowBoardChestEventName) match->ShowBoardChest(true);
    if (eventName == HideBoardPathEventName) match->HideBoardPath();
  } else if (auto* lobby = tutorialLobbyFunctionalityProvider.Get()) {
    if (eventName == ShowLocationUnlockEventName) lobby->ShowLocationUnlock();
    if (eventName == ShowLocationActiveEventName) lobby->ShowLocationActive();
    if (eventName == StartNextGameEventName) lobby->StartNextGame();
  }
}

bool TutorialManager::IsFirstTrainingMatch() { return DataManager::Instance()->Profile().finishedMatchesCount == 0; }

bool TutorialManager::ShouldPlayTrainingMatches() {
  DataManager* manager = DataManager::Instance();
  // Until all the needed data is there, the answer is no. With a limit of 3, players with 0, 1 or
  // 2 finished matches get training matches, and those with 3 don't.
  if (!manager || !manager->userData || !manager->configData || !manager->configData->botDiceWeightModifierConfig) return false;
  return manager->userData->finishedMatchesCount < manager->configData->botDiceWeightModifierConfig->ReducedValueMatchesCount;
}

}  // namespace ludo
