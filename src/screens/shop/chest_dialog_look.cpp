/*
 * Builds the full-screen chest dialog: a backdrop, the chest in its closed and open form, the grid
 * for the rewards, and the hint. The two chest pictures share one place, and the dialog's code
 * switches between them.
 */
#include "screens/shop/chest_dialog.h"

#include "core/theme/pop_in.h"
#include "platform/scene/particles.h"
#include "screens/shop/shop_parts.h"

namespace ludo {

ChestDialog& ChestDialog::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "ChestDialog");
  return object.Add<ChestDialog>([&](ChestDialog& dialog) {
    SceneObject& screen = *(dialog.container = Fill(object, "Container"));
    dialog.background = Backing(screen, "chests/backdrop");
    // Anchored to the full height at the middle of the width. Show then aligns the picture to the
    // screen.
    dialog.background->Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
    dialog.chestContainer = Box(screen, "Chest", {1100, 1100});
    shop::Halo(*dialog.chestContainer, 1100, Color::Hex(0xFFE9A0, 0.5F), {0, 550});
    dialog.closedChestImage = Icon(*dialog.chestContainer, "Closed", "chests/wooden_closed", 560);
    dialog.closedChestImage->Object().Add<PopIn>();
    dialog.openChestImage = Icon(*dialog.chestContainer, "Open", "chests/wooden_open", 560);
    // As a child of the open chest, the effect appears and disappears with it.
    BuildEffect(dialog.openChestImage->Object(), "shop/doubled");

    // A child of the screen and not of the chest's box, so the rewards stay when the open chest is
    // hidden.
    dialog.chestRewardsGrid = Box(screen, "Rewards", {960, 900});
    dialog.chestRewardsGrid->Add<PopIn>();
    GridLayoutGroup& grid = dialog.chestRewardsGrid->Add<GridLayoutGroup>();
    grid.SetCellSize(RewardItem::Size);
    grid.SetSpacing({28, 28});
    grid.SetChildAlignment(TextAnchor::MiddleCenter);

    dialog.userActionText = Heading(screen, "UserAction", "", 56);
    dialog.userActionText->Object().Rect().Place({0.5F, 0}, {900, 90}, {0, 260});
  });
}

}  // namespace ludo
