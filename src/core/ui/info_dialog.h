#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

// A message with one or two buttons. A tap on a button doesn't hide the dialog by itself: the button's handler has to do it.
class InfoDialog : public ADialog {
 public:
  struct InfoDialogParameters : ADialogParameters {
    std::string Title, Description, OkBtnText;
    Callback<void()> OkBtnClick;
    std::string CancelBtnText;  // empty: no second button
    Callback<void()> CancelBtnClick;
    bool HideOnOutsideTap = false;
    bool IsSwapButtonPosition = false;  // the second button comes first
  };
  static InfoDialogParameters ConstructParameters(std::string title, std::string description, std::string okBtnText,
                                                  Callback<void()> okBtnClick, std::string cancelBtnText = "",
                                                  Callback<void()> cancelBtnClick = nullptr, bool hideOnOutsideTap = false,
                                                  bool isSwapButtonPosition = false);
  // Shows a message that a tap on "Ok", or beside it, closes.
  static void Tell(std::string title, std::string description);
  static InfoDialog& Build(SceneObject& parent);

  Ref<SceneObject> titleRibbon;
  Ref<Label> title, description;
  Ref<Button> okButton, cancelButton;
  Ref<Label> okBtnText, cancelBtnText;
  // The parent of the two buttons, which lays them out.
  Ref<SceneObject> buttonsGrid;

  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  bool isSwapButtonPosition = false;
};

}  // namespace ludo
