#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// The dialog in which friends wait for each other before their match. It shows the code of the room, which the players send to their
// friends. The host also has the button that starts the match. The others see for whom they are waiting.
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
  // Says whether another player has come. The host can press "Start" in any case, and is told why nothing happens if it is too early. The
  // green button is the useful one: "Copy" until another player has come, then "Start".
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
