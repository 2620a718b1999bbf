/*
 * Carries out the tutorial's simple requests by passing them to the scene's bubble, to the shared
 * pointer or to the stored preferences.
 */
#include "services/startup/scene_controller.h"

#include "persistence/prefs/preference_manager.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_bubble.h"

namespace ludo {

// A pure virtual destructor still needs a body, because the destructors of derived classes call
// it.
SceneController::~SceneController() = default;

void SceneController::ShowBubble(const TutorialBubbleRequest& bubble) {
  tutorialBubble->Show({.Text = bubble.text, .Image = bubble.image, .Color = bubble.color});
}

void SceneController::HideBubble() { tutorialBubble->Hide(); }

// The caller keeps the result, since `RemovePointer` needs it to end the pointing.
SceneObject* SceneController::ShowHand(SceneObject& target, bool /*worldObject*/) {
  return ObjectPointer::Instance()->PointOnRectTransform(target, {0, 1}, true, true);
}

void SceneController::RemovePointer(SceneObject* pointer) { ObjectPointer::Instance()->StopPointing(pointer); }

void SceneController::TutorialStepReached(int stepOrder) { PreferenceManager::SetTutorialReachedStepOrder(stepOrder); }

// The last step stores its own number too, before the tutorial counts as passed.
void SceneController::TutorialStepCompleted(int stepOrder, bool isLastStep) {
  PreferenceManager::SetTutorialCompletedStepOrder(stepOrder);
  if (isLastStep) PreferenceManager::SetTutorialPassed();
}

}  // namespace ludo
