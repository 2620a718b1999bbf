/*
 * Shows one seat's name, picture and mute state, and passes a press of the mute button back to
 * that seat. SetParameters keeps a plain pointer to the seat and draws from it, so it has to run
 * before ToggleMute, and the seat has to live as long as the dialog may use it.
 */
#include "match_ui/chat/player_profile_dialog.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "match_ui/player_info_provider.h"
#include "platform/base/unicode.h"
#include "services/util/util.h"

namespace ludo {

PlayerProfileDialog::PlayerProfileDialogParameters PlayerProfileDialog::ConstructParameters(IShownSeat& player) {
  PlayerProfileDialogParameters parameters;
  parameters.Player = &player;
  return parameters;
}

void PlayerProfileDialog::OnCreate() {
  ADialog::OnCreate();
  muteButton->onClick.Add({this, &PlayerProfileDialog::ToggleMute});
  closeButton->onClick.Add({this, &PlayerProfileDialog::Hide});
  hideOnOutsideTap = true;
}

void PlayerProfileDialog::SetParameters(const ADialogParameters& parameters) {
  player = parameters.As<PlayerProfileDialogParameters>().Player;
  Init(player->GetIsMuted(), player->GetPlayerName(), player->GetAvatarUrl(), player->GetIsAvatarEmbedded(), player->GetPlayerColor());
}

void PlayerProfileDialog::Init(bool muted, const std::string& name, const std::string& avatarUrl, bool isAvatarEmbedded,
                               Color playerColor) {
  // While the picture loads, don't show the picture of the player for whom the dialog was open before.
  avatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  Util::ShowPicture(*avatar, avatarUrl, isAvatarEmbedded);
  const std::string shown = Util::ShownName(name);
  // Lengths count UTF-16 units, so many emojis count as two. With a limit of 16, a name of 20
  // units is cut to 14 and gets three dots.
  playerName->SetText(Utf16Length(shown) > characterLimit ? std::string(CutToUtf16(shown, characterLimit - 2)) + "..." : shown);
  // The ring takes the player's colour but keeps its own opacity.
  avatarBg->color = playerColor.WithAlpha(avatarBg->color.a);
  mutedButtonImage->SetActive(muted);
  unmutedButtonImage->SetActive(!muted);
}

void PlayerProfileDialog::ToggleMute() {
  // Asks the seat for its present state, which may have changed since the dialog was drawn.
  player->GetIsMuted() ? player->Unmute() : player->Mute();
  Hide();
}

}  // namespace ludo
