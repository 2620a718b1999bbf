#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

// What a player needs to report a problem: the ID to quote, ready to be copied, and the page that names our address.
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
