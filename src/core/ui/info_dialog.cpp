/*
 * Turns a record of texts and handlers into the state of a message dialog. Tell packs such a
 * record and gives it to DialogManager, which calls SetParameters and then Show. That order
 * matters, since Show places the buttons by the flag that SetParameters stored.
 */
#include "core/ui/info_dialog.h"

#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "platform/ui/layout.h"

namespace ludo {

InfoDialog::InfoDialogParameters InfoDialog::ConstructParameters(std::string title, std::string description, std::string okBtnText,
                                                                 Callback<void()> okBtnClick, std::string cancelBtnText,
                                                                 Callback<void()> cancelBtnClick, bool hideOnOutsideTap,
                                                                 bool isSwapButtonPosition) {
  InfoDialogParameters parameters;
  parameters.Title = std::move(title);
  parameters.Description = std::move(description);
  parameters.OkBtnText = std::move(okBtnText);
  parameters.OkBtnClick = std::move(okBtnClick);
  parameters.CancelBtnText = std::move(cancelBtnText);
  parameters.CancelBtnClick = std::move(cancelBtnClick);
  parameters.HideOnOutsideTap = hideOnOutsideTap;
  parameters.IsSwapButtonPosition = isSwapButtonPosition;
  return parameters;
}

void InfoDialog::Tell(std::string title, std::string description) {
  // Looks the dialog up at the time of the tap, so the handler holds no reference to it.
  const auto hide = [] { DialogManager::Instance()->Hide<InfoDialog>(); };
  DialogManager::Instance()->Show<InfoDialog>(
      ConstructParameters(std::move(title), std::move(description), Localize::GetText(LocalizeConstant::OK), hide, "", nullptr, true));
}

void InfoDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<InfoDialogParameters>();
  title->SetText(given.Title);
  titleRibbon->SetActive(!given.Title.empty());
  description->SetText(given.Description);
  okBtnText->SetText(given.OkBtnText);
  // The same buttons serve message after message. Without clearing, a tap would also run the
  // handlers of earlier messages.
  okButton->onClick.Clear();
  okButton->onClick.Add(given.OkBtnClick);
  cancelButton->Object().SetActive(!given.CancelBtnText.empty());
  // Without a text, the hidden button keeps its old label and handlers. They are replaced in the
  // same call that switches it on again.
  if (!given.CancelBtnText.empty()) {
    cancelBtnText->SetText(given.CancelBtnText);
    cancelButton->onClick.Clear();
    cancelButton->onClick.Add(given.CancelBtnClick);
  }
  hideOnOutsideTap = given.HideOnOutsideTap;
  isSwapButtonPosition = given.IsSwapButtonPosition;
}

// Moving one button to the end settles the order of both, whatever it was before: Ok, Cancel
// normally, and Cancel, Ok when isSwapButtonPosition is set.
void InfoDialog::Show(Callback<void()> onHideCallback) {
  container->SetActive(false);  // the second tap of a double tap must not press a button that now means something else
  ADialog::Show(std::move(onHideCallback));
  (isSwapButtonPosition ? okButton : cancelButton)->Object().SetAsLastSibling();
  // The labels, the number of visible buttons and their order may all have changed.
  Layout::RebuildNow(*buttonsGrid);
}

}  // namespace ludo
