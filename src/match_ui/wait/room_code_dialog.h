#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// Where friends meet before their match: the code of the room, to be passed on, and for its host the button that starts the match once
// another player has come. The others see for whom they are waiting.
class RoomCodeDialog : public ADialog {
 public:
  struct RoomCodeDialogParameters : ADialogParameters {
    std::string RoomCode, Description;
    bool IsHost = false;
    Callback<void(bool)> StartBtnClick;  // told whether another player has come
  };
  static RoomCodeDialogParameters ConstructParameters(std::string roomCode, std::string description, bool isHost,
                                                      Callback<void(bool)> startBtnClick);
  static RoomCodeDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void SetHost(bool isHost, const std::string& descriptionForOthers);
  // Only the look changes: a host who presses the button too early is told why nothing happens. The green button is the one that helps now:
  // "Copy" until another player has come, then "Start".
  void SetReadyToStart(bool active);

 private:
  void CopyButtonClicked();

  Ref<Label> title, roomCodeText, startBtnText, description;
  Ref<Button> copyButton, startButton;
  Ref<Image> startButtonImage, copyButtonImage;
  SpritePtr startImageActive, startImagePassive, copyImageOnceReady;
  Color activeButtonOutlineColor, inactiveButtonOutlineColor;

  std::string roomCode;
  bool canStart = false;
};

}  // namespace ludo
