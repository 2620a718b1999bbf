/*
 * Fills, shows and hides the lobby's speech bubble. Show and Hide record in isSpeaking whether a
 * bubble is wanted, and OnUpdate weighs that against open dialogs, so a covered bubble returns
 * with its content unchanged.
 */
#include "tutorial/tutorial_bubble.h"

#include "core/ui/dialog_manager.h"

namespace ludo {

void TutorialBubble::OnUpdate() {
  if (isSpeaking) container->SetActive(!DialogManager::Instance()->IsAnyDialogOpen());
}

void TutorialBubble::Hide() {
  isSpeaking = false;
  container->SetActive(false);
}

void TutorialBubble::Show(const TutorialBubbleParameters& parameters) {
  isSpeaking = true;
  container->SetActive(true);
  message->SetText(parameters.Text);
  icon->Object().SetActive(parameters.Image != nullptr);
  if (parameters.Image) {
    icon->SetSprite(parameters.Image);
    icon->color = parameters.Color;
  }
  const bool hasButton = static_cast<bool>(parameters.OnButtonClick);
  tutorialButton->Object().SetActive(hasButton);
  if (hasButton) {
    // The button is reused, so without this a tap would also run the callbacks of earlier bubbles.
    tutorialButton->onClick.Clear();
    tutorialButton->onClick.Add(parameters.OnButtonClick);
    tutorialButtonMessage->SetText(parameters.ButtonText);
    tutorialButtonBackground->SetSprite(parameters.ButtonImage);
  }
  Layout::RebuildNow(*layoutGroup);
}

}  // namespace ludo
