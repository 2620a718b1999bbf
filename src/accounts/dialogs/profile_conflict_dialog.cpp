#include "accounts/dialogs/profile_conflict_dialog.h"

#include "core/theme/theme.h"

namespace ludo {

ProfileConflictDialog::ProfileConflictDialogParameters ProfileConflictDialog::ConstructParameters(
    ISocialService& service, ESocialType type, std::shared_ptr<UserSocialModel> remoteUser, std::string title, std::string description,
    std::string confirmBtnText, Confirm confirmBtnClick, Callback<void()> closeBtnClick) {
  ProfileConflictDialogParameters parameters;
  parameters.Service = &service;
  parameters.Type = type;
  parameters.RemoteUser = std::move(remoteUser);
  parameters.Title = std::move(title);
  parameters.Description = std::move(description);
  parameters.ConfirmBtnText = std::move(confirmBtnText);
  parameters.ConfirmBtnClick = std::move(confirmBtnClick);
  parameters.CloseBtnClick = std::move(closeBtnClick);
  return parameters;
}

void ProfileConflictDialog::OnCreate() {
  ADialog::OnCreate();
  currentProfileLeft->Object().Get<Button>()->onClick.Add({this, &ProfileConflictDialog::PickCurrentProfile});
  remoteProfileRight->Object().Get<Button>()->onClick.Add({this, &ProfileConflictDialog::PickRemoteProfile});
  closeButton->onClick.Add({this, [this] {
                              Hide();
                              given.CloseBtnClick();
                            }});
  confirmButton->onClick.Add({this, [this] { given.ConfirmBtnClick(isPickCurrentProfile, *given.Service, given.Type, given.RemoteUser); }});
}

void ProfileConflictDialog::SetParameters(const ADialogParameters& parameters) {
  given = parameters.As<ProfileConflictDialogParameters>();
  title->SetText(given.Title);
  description->SetText(given.Description);
  confirmText->SetText(given.ConfirmBtnText);
}

void ProfileConflictDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  InitData();
}

void ProfileConflictDialog::InitData() {
  confirmButton->SetInteractable(false);
  confirmButtonBg->SetSprite(defaultBg);
  confirmText->SetOutlineColor(theme::InkSoft);
  currentProfileLeft->InitData();
  remoteProfileRight->InitData(given.RemoteUser.get());
}

void ProfileConflictDialog::PickCurrentProfile() {
  currentProfileLeft->Picked();
  remoteProfileRight->Unpicked();
  isPickCurrentProfile = true;
  UpdateStateConfirmButton();
}

void ProfileConflictDialog::PickRemoteProfile() {
  currentProfileLeft->Unpicked();
  remoteProfileRight->Picked();
  isPickCurrentProfile = false;
  UpdateStateConfirmButton();
}

void ProfileConflictDialog::UpdateStateConfirmButton() {
  confirmButton->SetInteractable(true);
  confirmButtonBg->SetSprite(pickedBg);
  confirmText->SetOutlineColor(theme::Outline);
}

}  // namespace ludo
