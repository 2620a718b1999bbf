/*
 * Builds the race dialog as an object that fills its parent, with a container that fills the
 * dialog in turn.
 */
#include "lobby/leaderboard/leader_board_dialog.h"

#include "core/theme/theme.h"

namespace ludo {

// UNBUILT race
LeaderBoardDialog& LeaderBoardDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LeaderBoardDialog");
  return object.Add<LeaderBoardDialog>([&](auto& screen) { screen.container = theme::Fill(object, "Container"); });
}

}  // namespace ludo
