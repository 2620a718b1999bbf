#pragma once

#include "core/ui/dialog.h"

namespace ludo {

// Lets the player choose a name and a picture.
class UserInfoDialog : public ADialog {
 public:
  // Told the name, the address of the picture, and whether the lobby comes next.
  using OnUserInfoChanged = Callback<void(const std::string&, const std::string&, bool)>;

  struct UserInfoDialogParameters : ADialogParameters {
    bool FirstShow = false;
    std::string OkButtonText, DefaultName, UserPublicId;
    UserInfoDialog::OnUserInfoChanged OnUserInfoChanged;
    int AvatarIndex = 0;
    bool BackToLobby = false;
  };
  static UserInfoDialogParameters ConstructParameters(bool firstShow, std::string okButtonText, std::string defaultName,
                                                      std::string userPublicId, OnUserInfoChanged onUserInfoChanged, int avatarIndex,
                                                      bool backToLobby) {
    UserInfoDialogParameters parameters;
    parameters.FirstShow = firstShow;
    parameters.OkButtonText = std::move(okButtonText);
    parameters.DefaultName = std::move(defaultName);
    parameters.UserPublicId = std::move(userPublicId);
    parameters.OnUserInfoChanged = std::move(onUserInfoChanged);
    parameters.AvatarIndex = avatarIndex;
    parameters.BackToLobby = backToLobby;
    return parameters;
  }
};

}  // namespace ludo
