#pragma once

#include "match_ui/hud/player_panel_base.h"

namespace ludo {

// The panel of a seat in every match: the base with the player's picture on it.
class PlayerPanel : public PlayerPanelBase {
 public:
  // Builds the panel with its widgets.
  static PlayerPanel& Build(SceneObject& parent);

  void SetPlayerAvatarPreview() override;
  void SetPlayerAvatarFoMatchMaking(const std::string& avatarUrl, bool isAvatarEmbedded) override;
  void RemovePlayerAvatarPreview() override;
  void PlayerLeft() override { playerAvatar->PlayerLeft(); }

 protected:
  void InitComponents() override;
  void UpdateAvatarTimerValue(float fillAmount) override { playerAvatar->UpdateTimerValue(fillAmount); }
  void OnAvatarClick() override { onAvatarClick.Raise(); }
};

}  // namespace ludo
