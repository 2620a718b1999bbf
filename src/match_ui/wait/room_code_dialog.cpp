/*
 * Fills the room dialog and switches it between its states. `SetParameters` sets the code, the
 * role and the start callback for one showing. `SetHost` and `SetReadyToStart` can change the role
 * and the readiness on their own afterwards. `canStart` links the two sides: `SetReadyToStart`
 * writes it, and a press on "Start" passes it on.
 */
#include "match_ui/wait/room_code_dialog.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/toast_message_manager.h"
#include "services/util/util.h"

namespace ludo {

RoomCodeDialog::RoomCodeDialogParameters RoomCodeDialog::ConstructParameters(std::string roomCode, std::string description, bool isHost,
                                                                             Callback<void(bool)> startBtnClick) {
  RoomCodeDialogParameters parameters;
  parameters.RoomCode = std::move(roomCode);
  parameters.Description = std::move(description);
  parameters.IsHost = isHost;
  parameters.StartBtnClick = std::move(startBtnClick);
  return parameters;
}

void RoomCodeDialog::OnCreate() {
  ADialog::OnCreate();
  // Added once, as the handler reads the current `roomCode` itself.
  copyButton->onClick.Add({this, &RoomCodeDialog::CopyButtonClicked});
}

void RoomCodeDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<RoomCodeDialogParameters>();
  roomCode = given.RoomCode;
  title->SetText(LocalizationService::RoomCode);
  roomCodeText->SetText(roomCode);
  SetHost(given.IsHost, given.Description);
  startBtnText->SetText(LocalizationService::Start);
  // Without this, a dialog that gets parameters again would also call the earlier callbacks.
  startButton->onClick.Clear();
  // `canStart` is read at the press, so the callback learns the state of that moment.
  startButton->onClick.Add({this, [this, start = given.StartBtnClick] { start(canStart); }});
}

// Button and description take turns: exactly one of them is active.
void RoomCodeDialog::SetHost(bool isHost, const std::string& descriptionForOthers) {
  startButton->Object().SetActive(isHost);
  description->Object().SetActive(!isHost);
  description->SetText(descriptionForOthers);
}

// Changes looks and the reported value, but leaves the button pressable. Before anyone has come,
// "Copy" has the green `startImageActive` and "Start" the passive image.
void RoomCodeDialog::SetReadyToStart(bool active) {
  canStart = active;
  startButtonImage->SetSprite(active ? startImageActive : startImagePassive);
  copyButtonImage->SetSprite(active ? copyImageOnceReady : startImageActive);
  startBtnText->SetOutlineColor(active ? activeButtonOutlineColor : inactiveButtonOutlineColor);
}

void RoomCodeDialog::CopyButtonClicked() {
  Util::CopyToClipboard(roomCode);
  ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!CODE_COPIED"));
}

}  // namespace ludo
