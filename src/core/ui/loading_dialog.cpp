/*
 * Puts the text and the colour of the given record into the widgets, and leaves showing and hiding
 * to ADialog.
 */
#include "core/ui/loading_dialog.h"

namespace ludo {

void LoadingDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<LoadingDialogParameters>();
  title->SetText(given.title);
  background->color = given.backgroundColor;
}

}  // namespace ludo
