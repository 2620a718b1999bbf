/*
 * PresentStep fires a step's start events, then brings up its bubble, hand, highlights and touch
 * limits, and starts its duration. HideTutorial takes the visible parts away again. Both work on
 * currentStep, which must be set while they run. The touch limits live in the interface's canvas
 * group, worldTouchesEnabled and currentClickableObject; HideTutorial leaves them alone, so they
 * stay until ReleaseTouches runs.
 */
#include "core/ui/popup_manager.h"
#include "tutorial/actionable_object.h"
#include "tutorial/tutorial_config.h"
#include "tutorial/tutorial_hint_popup.h"
#include "tutorial/tutorial_manager.h"

// This file has the part of TutorialManager that decides what the player sees and may touch during a step.

namespace ludo {
namespace {

const HighlightLayersMap highlightLayersMap = {{SortingLayer::Background, SortingLayer::Highlight_Background},
                                               {SortingLayer::Default, SortingLayer::Highlight_Default}};

void LetInterfaceTakeTaps(bool takesTaps) {
  if (CanvasGroup* group = TutorialConfig::Instance()->UICanvasGroup()) group->takesTaps = takesTaps;
}

}  // namespace

void TutorialManager::PresentStep() {
  // This copy keeps the step alive if an event replaces currentStep, so the comparison of
  // addresses below can't mistake a new step for this one.
  const std::shared_ptr<TutorialStepData> step = currentStep;
  FireEvents(step->startEvents);
  if (PlayingStep() != step.get()) return;  // one of the events has ended the step
  // With a delay of 2, the hand, highlights and touch limits come at once and the bubble follows 2
  // seconds later. A delay of 0 needs no timer.
  if (step->bubble && step->bubble->delay > 0)
    StartWait(&TutorialManager::bubbleDelayTimer, step->bubble->delay, &TutorialManager::ShowBubble);
  else if (step->bubble)
    ShowBubble();
  ShowHand();
  SetHighlights(true);
  RestrictTouches();
  StartDuration();
}

// May run from the delay timer, so it reads currentStep afresh and needs it to have a bubble.
void TutorialManager::ShowBubble() {
  const TutorialBubbleData& bubble = *currentStep->bubble;
  const TutorialConfig& config = *TutorialConfig::Instance();
  const TutorialTarget target = config.FindTarget(bubble.target);
  // A colour that can't be parsed becomes white.
  TutorialBubbleRequest request{.targetObject = target.object,
                                .fullScreen = bubble.bubbleType == ETutorialBubbleType::FullScreen,
                                .worldObject = target.isWorldObject,
                                .offset = bubble.offset,
                                .width = bubble.width,
                                .pointNormalizedPosition = bubble.pointPositionNormalized,
                                .text = bubble.bubbleText,
                                .image = config.FindImage(bubble.iconUrl),
                                .color = Color::Parse(bubble.hexColor).value_or(colors::White),
                                .showArrow = !bubble.hideArrow};
  if (const auto& button = bubble.tutorialButton) {
    // A click goes through TriggerEvent like any report from the game. An action other than these
    // two leaves buttonClick empty, so the bubble has no button.
    auto reporting = [this](ETutorialStepCondition condition) { return Callback<void()>{this, [=, this] { TriggerEvent(condition); }}; };
    if (button->action == EndStepOnClickEventName) request.buttonClick = reporting(ETutorialStepCondition::EndStep);
    if (button->action == RerollCompletedEventName) request.buttonClick = reporting(ETutorialStepCondition::ReRollCompleted);
    request.buttonText = button->text;
  }
  tutorialCommonFunctionalityProvider->ShowBubble(request);
}

// If the target of a bubble isn't found, the scene shows the bubble without one, which is another kind of bubble. So both kinds are hidden
// here.
void TutorialManager::HideBubble() {
  if (!currentStep || !currentStep->bubble) return;
  if (!currentStep->bubble->target.empty()) PopupManager::Instance()->Hide<TutorialHintPopUp>(0);
  if (tutorialCommonFunctionalityProvider) tutorialCommonFunctionalityProvider->HideBubble();
}

// Without a target there is no hand, but the step goes on.
void TutorialManager::ShowHand() {
  if (!currentStep->hand) return;
  const TutorialTarget target = TutorialConfig::Instance()->FindTarget(currentStep->hand->target, TutorialTarget::Among::Shown);
  if (!target.object) return;
  pointer = tutorialCommonFunctionalityProvider->ShowHand(*target.object, target.isWorldObject);
  if (pointer) TutorialConfig::BringToFront(*pointer);
}

// Looks the keys up anew on each call. A key without an object that can be highlighted is skipped,
// while the overlay still switches.
void TutorialManager::SetHighlights(bool on) {
  if (currentStep->highlightObjects.empty()) return;
  const TutorialConfig& config = *TutorialConfig::Instance();
  if (SceneObject* overlay = config.TutorialOverlayPanel()) overlay->SetActive(on);
  for (const std::string& key : currentStep->highlightObjects) {
    SceneObject* object = config.FindTarget(key).object;
    auto* target = object ? object->Get<AHighlightActionableObject>() : nullptr;
    if (!target) continue;
    if (on)
      target->Highlight(highlightLayersMap, false);
    else
      target->Reset();
  }
}

void TutorialManager::HideTutorial() {
  // The hide events fire while the bubble and highlights are still up.
  FireEvents(currentStep->hideEvents);
  SetHighlights(false);
  HideBubble();
  // The pointer is null if the step showed no hand, so the scene must accept null here.
  if (tutorialCommonFunctionalityProvider) tutorialCommonFunctionalityProvider->RemovePointer(pointer.Get());
  pointer = nullptr;
}

void TutorialManager::HideInMatchUI() { TutorialConfig::Instance()->HideInMatchUI(); }

// A step that names no object blocks all touches. If the named target isn't found, the touches
// stay as the previous step left them.
void TutorialManager::RestrictTouches() {
  if (!currentStep->actionableObject) return BlockAllTouches();
  if (currentStep->actionableObject->target == tutorial_targets::Everything) return ReleaseTouches();
  const TutorialTarget target = TutorialConfig::Instance()->FindTarget(currentStep->actionableObject->target);
  if (!target.object) return;
  if (target.isWorldObject)
    RestrictTouchesToWorld();
  else
    RestrictTouchesToUIObject(*target.object);
}

void TutorialManager::RestrictTouchesToUIObject(SceneObject& allowedClicksObject) {
  if (currentClickableObject && &currentClickableObject->Object() == &allowedClicksObject) return;
  // Releasing must come first: it drops the previous object's group but also opens everything,
  // which the next call closes again.
  ReleaseTouches();
  BlockAllTouches();
  currentClickableObject = allowedClicksObject.GetOrAdd<CanvasGroup>();
  // The interface's group has just stopped taking taps; without this, an object below it would be
  // blocked too.
  currentClickableObject->ignoreParentGroups = true;
  currentClickableObject->takesTaps = true;
}

void TutorialManager::RestrictTouchesToWorld() {
  // This also turns board touches back on, so only the interface is closed afterwards.
  ReleaseTouches();
  LetInterfaceTakeTaps(false);
}

void TutorialManager::BlockAllTouches() {
  LetInterfaceTakeTaps(false);
  worldTouchesEnabled = false;
}

void TutorialManager::ReleaseTouches() {
  if (currentClickableObject) currentClickableObject->DestroyNow();
  LetInterfaceTakeTaps(true);
  worldTouchesEnabled = true;
}

}  // namespace ludo
