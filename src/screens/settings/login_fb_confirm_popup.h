#pragma once

#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

class SettingDialog;

// The panel inside the settings that tells the player what a log-in with Facebook brings, before the log-in begins.
class LoginFBConfirmPopup : public Component {
 public:
  static LoginFBConfirmPopup& Build(SceneObject& parent, SettingDialog& settings);

  void OnCreate() override;
  void OnEnable() override { InitUI(); }
  void Hide() { Object().SetActive(false); }

 private:
  void InitUI();
  void OnCloseButton() { Hide(); }
  void OnFbButton();
  void OnPlayAsAGuestButton();

  Ref<Label> nameTitle, messageText;
  Ref<Button> closeButton, fbButton, playAsAGuestButton;
  Ref<SettingDialog> settingDialog;
};

}  // namespace ludo
