/*
 * Fills the bubble for one tutorial step and hides the icon or the button if the step has none.
 */
#include "lobby/tutorial/tutorial_bubble.h"

namespace ludo {

void TutorialBubble::Show(const TutorialBubbleParameters& parameters) {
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
    // The bubble is used again for later steps, and without this a tap would also run the earlier
    // step's action.
    tutorialButton->onClick.Clear();
    tutorialButton->onClick.Add(parameters.OnButtonClick);
    tutorialButtonMessage->SetText(parameters.ButtonText);
    tutorialButtonBackground->SetSprite(parameters.ButtonImage);
  }
  // Comes last, because the texts and the hidden parts change the size of the layout.
  Layout::RebuildNow(*layoutGroup);
}

}  // namespace ludo
