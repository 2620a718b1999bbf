#pragma once

#include "core/ui/dialog.h"
#include "engine/seats/ludo_player.h"

namespace ludo {

// Shows who sits at another seat, and lets the user mute them.
class PlayerProfileDialog : public ADialog {
 public:
  struct PlayerProfileDialogParameters : ADialogParameters {
    std::weak_ptr<LudoPlayer> Player;
  };
  static PlayerProfileDialogParameters ConstructParameters(LudoPlayer& player) {
    PlayerProfileDialogParameters parameters;
    parameters.Player = player.weak_from_this();
    return parameters;
  }
};

}  // namespace ludo
