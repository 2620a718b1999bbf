#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

class IShownSeat;

// Shows who sits at another seat, and lets the user mute them or hear them again.
class PlayerProfileDialog : public ADialog {
 public:
  struct PlayerProfileDialogParameters : ADialogParameters {
    IShownSeat* Player = nullptr;
  };
  static PlayerProfileDialogParameters ConstructParameters(IShownSeat& player);
  static PlayerProfileDialog& Build(SceneObject& parent);

  // Shows this player in the dialog.
  void Init(bool muted, const std::string& name, const std::string& avatarUrl, bool isAvatarEmbedded, Color playerColor);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;

 private:
  void ToggleMute();

  Ref<Image> avatar, avatarBg;
  Ref<Label> playerName;
  Ref<Button> muteButton, closeButton;
  Ref<SceneObject> mutedButtonImage, unmutedButtonImage;
  size_t characterLimit = 16;  // longer names are shortened

  IShownSeat* player = nullptr;
};

}  // namespace ludo
