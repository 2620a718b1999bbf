/*
 * Fills ProblemExplanationDialog with the texts and problem type of a missing connection; its
 * button runs `onOk` first and hides the dialog afterwards.
 */
#include "core/ui/no_internet.h"

#include "core/localisation/localization_service.h"
#include "core/ui/problem_explanation_dialog.h"

namespace ludo {

void ShowNoInternet(Callback<void()> onOk) {
  using Text = LocalizationService;
  DialogManager::Instance()->Show<ProblemExplanationDialog>(ProblemExplanationDialog::ConstructParameters(
      Text::NoInternet, Text::NoInternetDescription, EUnexpectedProblemType::NoInternet, Text::Ok, std::move(onOk)));
}

}  // namespace ludo
