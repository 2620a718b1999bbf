/*
 * Explains a problem with a text, a matching icon and one or two choices. OnCreate connects the
 * buttons once, and SetParameters only swaps the handlers and widgets that they use. Both choices
 * run their handler and then hide the dialog, while the close button just hides it.
 */
#include "core/ui/problem_explanation_dialog.h"

namespace ludo {

ProblemExplanationDialog::ProblemExplanationDialogParameters ProblemExplanationDialog::ConstructParameters(
    std::string title, std::string description, EUnexpectedProblemType unexpectedErrorType, std::string okButtonText,
    Callback<void()> okHandler, std::string alterOkButtonText, Callback<void()> alterOkHandler, bool canBeClosed) {
  ProblemExplanationDialogParameters parameters;
  parameters.title = std::move(title);
  parameters.description = std::move(description);
  parameters.unexpectedErrorType = unexpectedErrorType;
  parameters.okButtonText = std::move(okButtonText);
  parameters.okHandler = std::move(okHandler);
  parameters.alterOkButtonText = std::move(alterOkButtonText);
  parameters.alterOkHandler = std::move(alterOkHandler);
  parameters.canBeClosed = canBeClosed;
  return parameters;
}

void ProblemExplanationDialog::OnCreate() {
  ADialog::OnCreate();
  Hide();
  // Reads okHandler at the time of the tap, so a new record needs no new connection, and handlers
  // don't pile up on the button.
  okButton->onClick.Add({this, [this] {
                           okHandler();
                           Hide();
                         }});
  alterOkButton->onClick.Add({this, [this] {
                                alterOkHandler();
                                Hide();
                              }});
  closeButton->onClick.Add({this, &ProblemExplanationDialog::Hide});
}

void ProblemExplanationDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<ProblemExplanationDialogParameters>();
  title->SetText(given.title);
  description->SetText(given.description);
  okButtonText->SetText(given.okButtonText);
  okHandler = given.okHandler;
  // Leaves on only the icons of the given type; a type without an icon shows none.
  for (auto& [type, icon] : unexpectedErrorIcons) icon->SetActive(type == given.unexpectedErrorType);
  closeButton->Object().SetActive(given.canBeClosed);
  // Enabled only while Ok is the sole choice.
  okBackKey->SetEnabled(given.alterOkButtonText.empty());
  alterOkButton->Object().SetActive(!given.alterOkButtonText.empty());
  // The old alterOkHandler stays, but its button is now switched off. The next record with a
  // second text replaces it.
  if (given.alterOkButtonText.empty()) return;
  alterOkButtonText->SetText(given.alterOkButtonText);
  alterOkHandler = given.alterOkHandler;
}

}  // namespace ludo
