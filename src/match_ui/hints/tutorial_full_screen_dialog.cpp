/*
 * Puts the given texts into the dialog and keeps the action for its button. The button is
 * connected once, when the dialog is created, and its handler calls whatever action
 * `SetParameters` stored last.
 */
#include "match_ui/hints/tutorial_full_screen_dialog.h"

namespace ludo {

TutorialFullScreenDialog::TutorialFullScreenDialogParameters TutorialFullScreenDialog::ConstructParameters(std::string text,
                                                                                                           Callback<void()> buttonClick,
                                                                                                           std::string buttonText) {
  TutorialFullScreenDialogParameters parameters;
  parameters.Text = std::move(text);
  parameters.ButtonClick = std::move(buttonClick);
  parameters.ButtonText = std::move(buttonText);
  return parameters;
}

void TutorialFullScreenDialog::OnCreate() {
  ADialog::OnCreate();
  // The handler reads `buttonClick` at the time of the tap, so new parameters replace the action
  // without touching the button.
  button->onClick.Add({this, &TutorialFullScreenDialog::OnButtonClick});
}

void TutorialFullScreenDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& shown = parameters.As<TutorialFullScreenDialogParameters>();
  messageText->SetText(shown.Text);
  buttonTextComponent->SetText(shown.ButtonText);
  buttonClick = shown.ButtonClick;
}

void TutorialFullScreenDialog::Hide() {
  ADialog::Hide();
  // This comes after the base class's `Hide`, which can still use the callback while it runs.
  onHide = nullptr;
}

}  // namespace ludo
