#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

// A message of the tutorial with one button. The code that opens the dialog decides what the button does, and also closes the dialog.
class TutorialFullScreenDialog : public ADialog {
 public:
  struct TutorialFullScreenDialogParameters : ADialogParameters {
    std::string Text;
    Callback<void()> ButtonClick;
    std::string ButtonText;
  };
  static TutorialFullScreenDialogParameters ConstructParameters(std::string text, Callback<void()> buttonClick, std::string buttonText);
  static TutorialFullScreenDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Hide() override;

 private:
  void OnButtonClick() { buttonClick(); }

  Ref<Label> messageText, buttonTextComponent;
  Ref<Button> button;

  Callback<void()> buttonClick;
};

}  // namespace ludo
