/*
 * Builds the dialog that explains the race: an object filling its parent, and inside it a
 * container of equal size.
 */
#include "lobby/leaderboard/leader_board_tutorial_dialog.h"

#include "core/theme/theme.h"

namespace ludo {

// UNBUILT race
LeaderBoardTutorialDialog& LeaderBoardTutorialDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LeaderBoardTutorialDialog");
  return object.Add<LeaderBoardTutorialDialog>([&](auto& screen) { screen.container = theme::Fill(object, "Container"); });
}

}  // namespace ludo
