/*
 * Puts the player's picture on the panel. InitComponents starts the roulette of faces on a seat
 * that isn't the user's own, and each method that sets an avatar stops it again.
 */
#include "match_ui/hud/player_panel.h"

namespace ludo {

void PlayerPanel::InitComponents() {
  PlayerPanelBase::InitComponents();
  playerAvatar->InitPlayer(*ludoPlayerInfoProvider);
  if (!ludoPlayerInfoProvider->GetIsOwner()) ScrollAvatars();
}

void PlayerPanel::SetPlayerAvatarPreview() {
  PlayerPanelBase::SetPlayerAvatarPreview();
  playerAvatar->InitPlayerAvatar(ludoPlayerInfoProvider->GetAvatarUrl(), ludoPlayerInfoProvider->GetIsAvatarEmbedded());
  StopScrollingAvatars();
}

void PlayerPanel::SetPlayerAvatarFoMatchMaking(const std::string& avatarUrl, bool isAvatarEmbedded) {
  playerAvatar->InitPlayerAvatar(avatarUrl, isAvatarEmbedded);
  StopScrollingAvatars();
}

// Doesn't restart the roulette; for that the caller must use ScrollAvatars.
void PlayerPanel::RemovePlayerAvatarPreview() {
  playerAvatar->RemovePlayerAvatar();
  SetPlayerName("");
  playerDiceReroll->Hide();
}

}  // namespace ludo
