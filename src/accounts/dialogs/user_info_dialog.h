#pragma once

#include "accounts/dialogs/avatar_info_item.h"
#include "core/ui/dialog.h"
#include "platform/object/build.h"
#include "platform/ui/input_field.h"

namespace ludo {

// Lets the player choose a name and a picture. The dialog stores nothing itself: it closes, and passes the choice to the code that opened
// it.
class UserInfoDialog : public ADialog {
 public:
  // Called with the chosen name, the address of the chosen picture, and whether the game goes back to the lobby.
  using OnUserInfoChanged = Callback<void(const std::string&, const std::string&, bool)>;

  struct UserInfoDialogParameters : ADialogParameters {
    bool FirstShow = false;
    std::string OkButtonText, DefaultName, UserPublicId;
    UserInfoDialog::OnUserInfoChanged OnUserInfoChanged;
    int AvatarIndex = 0;  // in the list that the dialog shows
    bool BackToLobby = false;
    bool CanBeLeft = false;  // whether the cross, the back key or a tap beside the dialog can close it without a choice
  };
  static UserInfoDialogParameters ConstructParameters(bool firstShow, std::string okButtonText, std::string defaultName,
                                                      std::string userPublicId, OnUserInfoChanged onUserInfoChanged, int avatarIndex,
                                                      bool backToLobby, bool canBeLeft = false);
  // The position of a picture in the list that the dialog shows; 0 when the list lacks it.
  static int AvatarIndexOf(const std::string& avatarUrl);

  static UserInfoDialog& Build(SceneObject& parent);

  // Puts the picture of a linked Facebook account first in the list. After a log-in, this also updates the open dialog.
  void UpdateAvatarsGrid();
  void RemoveHand();

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 protected:
  void HideIfOutsideTapDetected() override;

 private:
  void AddCell(size_t index, const std::string& url);
  void LoadPicture(AvatarInfoItem& cell, const std::string& url);
  void SetAvatar();
  void OnAvatarTap(AvatarInfoItem& cell);
  void ChangeUserInfo();

  Ref<SceneObject> contentRect, avatarsGrid, pencil;
  Ref<Image> avatar;
  Ref<Label> nameTitle, selectText;
  Ref<InputField> nameInput;
  Ref<Button> selectButton, closeButton;
  Template<AvatarInfoItem> avatarInfoItemTemplate;
  // The height of the list with and without the Facebook picture.
  float AvatarContainerExtendHeight = 935, avatarContainerHeight = 0;

  UserInfoDialogParameters given;
  std::vector<std::string> avatarsList;
  std::vector<Ref<AvatarInfoItem>> avatarItemsList;
  int curAvatarIndex = 0;
  Ref<AvatarInfoItem> selectedAvatarItem;
  Ref<SceneObject> point;  // the hand that points at the pencil
  bool wasTyping = false;
};

}  // namespace ludo
