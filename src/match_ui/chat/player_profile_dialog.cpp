#include "match_ui/chat/player_profile_dialog.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "match/seats/ludo_player.h"
#include "platform/base/unicode.h"
#include "services/util/util.h"

namespace ludo {

PlayerProfileDialog::PlayerProfileDialogParameters PlayerProfileDialog::ConstructParameters(LudoPlayer& player) {
  PlayerProfileDialogParameters parameters;
  parameters.Player = player.shared_from_this();
  return parameters;
}

void PlayerProfileDialog::OnCreate() {
  ADialog::OnCreate();
  muteButton->onClick.Add({this, &PlayerProfileDialog::ToggleMute});
  closeButton->onClick.Add({this, &PlayerProfileDialog::Hide});
  hideOnOutsideTap = true;
}

void PlayerProfileDialog::SetParameters(const ADialogParameters& parameters) {
  LudoPlayer& player = *parameters.As<PlayerProfileDialogParameters>().Player;
  onPlayerMute = {&player, &LudoPlayer::Mute};
  onPlayerUnmute = {&player, &LudoPlayer::Unmute};
  Init(player.isMuted, player.PlayerName, player.AvatarUrl, player.IsAvatarEmbedded, player.PlayerColor());
}

void PlayerProfileDialog::Init(bool muted, const std::string& name, const std::string& avatarUrl, bool isAvatarEmbedded,
                               Color playerColor) {
  isMuted = muted;
  // Not the face of whoever was shown before.
  avatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  Util::ShowPicture(*avatar, avatarUrl, isAvatarEmbedded);
  const std::string shown = Util::ShownName(name);
  playerName->SetText(Utf16Length(shown) > characterLimit ? std::string(CutToUtf16(shown, characterLimit - 2)) + "..." : shown);
  avatarBg->color = playerColor.WithAlpha(avatarBg->color.a);
  mutedButtonImage->SetActive(isMuted);
  unmutedButtonImage->SetActive(!isMuted);
}

void PlayerProfileDialog::ToggleMute() {
  isMuted ? onPlayerUnmute() : onPlayerMute();
  Hide();
}

}  // namespace ludo
