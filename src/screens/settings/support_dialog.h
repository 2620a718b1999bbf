#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

// Shows what a player needs to report a problem: their id, with a button to copy it, and the page with our address.
class SupportDialog : public ADialog {
 public:
  struct SupportDialogParameters : ADialogParameters {
    std::string UserId;
  };
  static SupportDialogParameters ConstructParameters(std::string userId);
  static SupportDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;

 private:
  void CopyUserId();

  Ref<Label> userId;
  Ref<Button> closeButton, copyButton, privacyButton;
};

}  // namespace ludo
