#pragma once

#include "core/ui/back_key.h"
#include "core/ui/dialog.h"
#include "platform/base/enum_names.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

enum class EUnexpectedProblemType { NoInternet, UnexpectedError };
LUDO_ENUM_NAMES(EUnexpectedProblemType, NoInternet, UnexpectedError)

// Tells the player that something went wrong, with a picture of the kind of problem. Its buttons run their action and then hide it.
class ProblemExplanationDialog : public ADialog {
 public:
  struct ProblemExplanationDialogParameters : ADialogParameters {
    std::string title, description;
    EUnexpectedProblemType unexpectedErrorType{};
    std::string okButtonText;
    Callback<void()> okHandler;
    std::string alterOkButtonText;  // empty: no second button
    Callback<void()> alterOkHandler;
    bool canBeClosed = false;  // by a cross; needed when both buttons lead away from the screen
  };
  static ProblemExplanationDialogParameters ConstructParameters(std::string title, std::string description,
                                                                EUnexpectedProblemType unexpectedErrorType, std::string okButtonText,
                                                                Callback<void()> okHandler, std::string alterOkButtonText = "",
                                                                Callback<void()> alterOkHandler = nullptr, bool canBeClosed = false);
  static ProblemExplanationDialog& Build(SceneObject& parent);

  Ref<Label> title, description;
  Ref<Button> okButton, alterOkButton, closeButton;
  Ref<Label> okButtonText, alterOkButtonText;
  Ref<BackKey> okBackKey;  // switched on while "Ok" is the only button
  // The picture of each kind of problem.
  std::map<EUnexpectedProblemType, Ref<SceneObject>> unexpectedErrorIcons;

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;

 private:
  Callback<void()> okHandler, alterOkHandler;
};

}  // namespace ludo
