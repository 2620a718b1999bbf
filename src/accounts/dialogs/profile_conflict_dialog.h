#pragma once

#include <memory>

#include "accounts/dialogs/conflict_profile_ui_item.h"
#include "accounts/social_service.h"
#include "core/ui/dialog.h"

namespace ludo {

// Lets the player choose between the profile on this device and the one that the account already has. SocialHandleManager opens the dialog,
// carries out the choice and closes it. The cross leaves both profiles as they are. The dialog always opens with neither profile chosen.
class ProfileConflictDialog : public ADialog {
 public:
  using Confirm =
      Callback<void(bool isPickCurrentProfile, ISocialService& service, ESocialType type, std::shared_ptr<UserSocialModel> remoteUser)>;

  struct ProfileConflictDialogParameters : ADialogParameters {
    std::string Title, Description, ConfirmBtnText;
    Confirm ConfirmBtnClick;
    Callback<void()> CloseBtnClick;
    ISocialService* Service = nullptr;
    ESocialType Type = ESocialType::None;
    std::shared_ptr<UserSocialModel> RemoteUser;
  };
  static ProfileConflictDialogParameters ConstructParameters(ISocialService& service, ESocialType type,
                                                             std::shared_ptr<UserSocialModel> remoteUser, std::string title,
                                                             std::string description, std::string confirmBtnText, Confirm confirmBtnClick,
                                                             Callback<void()> closeBtnClick);
  static ProfileConflictDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  void InitData();
  void PickCurrentProfile();
  void PickRemoteProfile();
  void UpdateStateConfirmButton();

  Ref<Label> title, description, confirmText;
  Ref<Button> confirmButton, closeButton;
  Ref<Image> confirmButtonBg;
  SpritePtr defaultBg, pickedBg;
  Ref<ConflictProfileUIItem> currentProfileLeft, remoteProfileRight;

  ProfileConflictDialogParameters given;
  bool isPickCurrentProfile = false;
};

}  // namespace ludo
