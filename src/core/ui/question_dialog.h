#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// A question with one or two answers. An answer runs its actions and then hides the dialog.
class QuestionDialog : public ADialog {
 public:
  struct QuestionDialogParameters : ADialogParameters {
    std::string Title;
    std::string Description;            // {0} stands for the dialog's highlight colour: "Do you know <color=#{0}>Ludo</color>?"
    std::string YesBtnText, NoBtnText;  // without the second text there is one answer
    bool HideOnOutsideTap = false;
    Callback<void(const std::string&)> OnVariantChoose;  // told the text of the chosen button, after the button's own action
    Callback<void()> OnYes, OnNo;
  };
  static QuestionDialogParameters ConstructParameters(std::string title, std::string description, std::string yesButtonText,
                                                      std::string noBtnText = "",
                                                      Callback<void(const std::string&)> onVariantChoose = nullptr,
                                                      Callback<void()> onYes = nullptr, Callback<void()> onNo = nullptr,
                                                      bool hideOnOutsideTap = false);
  static QuestionDialog& Build(SceneObject& parent);

  Ref<Label> title, description;
  Ref<Button> yesButton, noButton;
  Ref<Label> yesButtonText, noButtonText;
  Ref<Image> icon;
  // The parent of the two buttons, which lays them out.
  Ref<SceneObject> buttonsGrid;
  std::string highlightedColorHex;

  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  void SetAnswer(Button& button, Label& label, const std::string& text, const Callback<void()>& action);

  Callback<void(const std::string&)> onVariantChoose;
};

}  // namespace ludo
