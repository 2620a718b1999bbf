/*
 * Turns a set of question parameters into a filled dialog and wires its answers. SetParameters
 * writes the texts and passes each offered answer to SetAnswer, which replaces the button's tap
 * action. Show then lays the buttons out again for the captions and the number of answers just
 * set.
 */
#include "core/ui/question_dialog.h"

#include "core/localisation/format_text.h"
#include "platform/ui/layout.h"

namespace ludo {

QuestionDialog::QuestionDialogParameters QuestionDialog::ConstructParameters(std::string title, std::string description,
                                                                             std::string yesButtonText, std::string noBtnText,
                                                                             Callback<void(const std::string&)> onVariantChoose,
                                                                             Callback<void()> onYes, Callback<void()> onNo,
                                                                             bool hideOnOutsideTap) {
  QuestionDialogParameters parameters;
  parameters.Title = std::move(title);
  parameters.Description = std::move(description);
  parameters.YesBtnText = std::move(yesButtonText);
  parameters.NoBtnText = std::move(noBtnText);
  parameters.HideOnOutsideTap = hideOnOutsideTap;
  parameters.OnVariantChoose = std::move(onVariantChoose);
  parameters.OnYes = std::move(onYes);
  parameters.OnNo = std::move(onNo);
  return parameters;
}

void QuestionDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<QuestionDialogParameters>();
  title->SetText(given.Title);
  // With the highlight E07A00, "<color=#{0}>Ludo</color>" becomes "<color=#E07A00>Ludo</color>".
  description->SetText(FormatText(given.Description, {highlightedColorHex}));
  SetAnswer(*yesButton, *yesButtonText, given.YesBtnText, given.OnYes);
  // An empty text switches the second button off. Its old action may stay on it, since it is
  // replaced when a later question has a second answer.
  noButton->Object().SetActive(!given.NoBtnText.empty());
  if (!given.NoBtnText.empty()) SetAnswer(*noButton, *noButtonText, given.NoBtnText, given.OnNo);
  onVariantChoose = given.OnVariantChoose;
  hideOnOutsideTap = given.HideOnOutsideTap;
}

// The same dialog can be given new parameters, so the old listener is cleared first; otherwise a
// tap would also run the previous question's action.
void QuestionDialog::SetAnswer(Button& button, Label& label, const std::string& text, const Callback<void()>& action) {
  label.SetText(text);
  button.onClick.Clear();
  // Holds copies of the action and the text, because the parameters may be gone by the time of the
  // tap. onVariantChoose is read from the dialog at the tap, so SetParameters may assign it after
  // this call.
  button.onClick.Add({this, [this, action, text] {
                        action();
                        onVariantChoose(text);
                        Hide();
                      }});
}

void QuestionDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  Layout::RebuildNow(*buttonsGrid);
}

}  // namespace ludo
